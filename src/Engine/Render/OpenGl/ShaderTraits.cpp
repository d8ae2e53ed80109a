#include "Engine/Render/OpenGl/ShaderTraits.h"

#include <utility>

namespace Ordovan::Engine {

namespace {

enum Trait : std::uint32_t {
    Lit = 1 << 0,
    Unlit = 1 << 1,
    Particle = 1 << 2,
    Decal = 1 << 3,
    Water = 1 << 4,
    Textured = 1 << 5,
    Detailed = 1 << 6,
    Cutout = 1 << 7,
    TwoSided = 1 << 8,
    Highlights = 1 << 9,
    Additive = 1 << 10,
    Premultiplied = 1 << 11,
    Fogged = 1 << 12,
    QuickShadows = 1 << 13,
    SoftShadows = 1 << 14,
    Cookie = 1 << 15,
    Direct = 1 << 16,
    Shrouded = 1 << 17,
    Ground = 1 << 18,
    Smoke = 1 << 19,
    Lampless = 1 << 20,
    Poolless = 1 << 21,
    Carried = 1 << 22,
    Fading = 1 << 23
};

constexpr std::pair<std::uint32_t, const char*> TraitLines[] = {
    {Lit, "#define LIT\n"},
    {Unlit, "#define UNLIT\n"},
    {Particle, "#define PARTICLE\n"},
    {Decal, "#define DECAL\n"},
    {Water, "#define WATER\n"},
    {Textured, "#define TEXTURED\n"},
    {Detailed, "#define DETAILED\n"},
    {Cutout, "#define CUTOUT\n"},
    {TwoSided, "#define TWO_SIDED\n"},
    {Highlights, "#define HIGHLIGHTS\n"},
    {Additive, "#define ADDITIVE\n"},
    {Premultiplied, "#define PREMULTIPLIED\n"},
    {Fogged, "#define FOGGED\n"},
    {QuickShadows, "#define SHADOWS 1\n"},
    {SoftShadows, "#define SHADOWS 2\n"},
    {Cookie, "#define COOKIE\n"},
    {Direct, "#define DIRECT\n"},
    {Shrouded, "#define SHROUDED\n"},
    {Ground, "#define GROUND\n"},
    {Lampless, "#define LAMPLESS\n"},
    {Poolless, "#define POOLLESS\n"},
    {Smoke, "#define SMOKE\n"},
    {Carried, "#define CARRIED\n"},
    {Fading, "#define FADING\n"},
};

}  // namespace

std::uint32_t TraitsOf(const RenderFrame& frame, const DrawBatch& batch, bool develops) {
    const Material& material = *batch.Surface;
    const bool quick = frame.Settings.Quality == RenderQuality::Low;
    std::uint32_t traits = 0;
    bool takesLight = true;
    switch (material.Role) {
        case MaterialRole::Lit:
            traits = Lit;
            break;
        case MaterialRole::Unlit:
        case MaterialRole::Sprite:
            traits = Unlit;
            takesLight = false;
            break;
        case MaterialRole::Particle:
            traits = Particle;
            takesLight = material.Blend != BlendMode::Additive;
            break;
        case MaterialRole::Smoke:
            traits = quick ? Smoke : Smoke | Detailed;
            break;
        case MaterialRole::Water:
            traits = Water;
            break;
        case MaterialRole::Decal:
            traits = Decal;
            break;
        case MaterialRole::Ground:
            traits = Lit | Ground;
            break;
    }
    const auto add = [&](bool wanted, std::uint32_t trait) { traits |= wanted ? trait : 0; };
    add(material.BaseMap.Get(), Textured);
    add(material.DetailMap.Get() && material.Role != MaterialRole::Water && !quick, Detailed);
    add(material.AlphaCutoff > 0, Cutout);
    add(material.IsCarried, Carried);
    add(material.FadesNear, Fading);
    add(material.Blend == BlendMode::Additive, Additive);
    add(material.Blend == BlendMode::Premultiplied, Premultiplied);
    add(frame.Settings.Fog.Enabled && material.Role != MaterialRole::Sprite, Fogged);
    add(frame.Settings.Shroud.Cover.Get() && material.Role != MaterialRole::Sprite &&
            material.Queue <= RenderQueue::Transparent,
        Shrouded);
    add(develops, Direct);
    if (takesLight) {
        const bool solid = material.Role != MaterialRole::Particle && material.Role != MaterialRole::Smoke;
        const bool shadowed = solid && batch.ReceivesShadows && frame.Sun.ShadowStrength > 0;
        add(shadowed, quick ? QuickShadows : SoftShadows);
        add(material.Highlights && solid && (!quick || material.Smoothness > 0.5f), Highlights);
        add(material.TwoSided && solid, TwoSided);
        add(frame.Sun.Cookie, Cookie);
        const bool isGround = material.Role == MaterialRole::Ground;
        const bool isModel = material.Role == MaterialRole::Lit && !material.BaseMap.Get();
        add(quick && (isGround || isModel) && frame.Lamps.empty(), Lampless);
        add(quick && isGround && frame.Pools.empty(), Poolless);
    }
    return traits;
}

std::string DefinesFor(std::uint32_t traits) {
    std::string defines;
    for (const auto& [trait, line] : TraitLines) {
        defines += traits & trait ? line : "";
    }
    return defines;
}

}  // namespace Ordovan::Engine
