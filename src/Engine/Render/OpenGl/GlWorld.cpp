#include "Engine/Render/OpenGl/GlWorld.h"

#include <cstddef>
#include <string>

#include "Engine/Render/OpenGl/GlPicture.h"
#include "Engine/Render/OpenGl/GlState.h"
#include "Engine/Render/OpenGl/GroundShader.h"
#include "Engine/Render/OpenGl/HiddenAreas.h"
#include "Engine/Render/OpenGl/ShaderTraits.h"
#include "Engine/Render/OpenGl/WorldShader.h"

namespace Ordovan::Engine {

namespace {

/// Bones in each row of their texture, as PoseText has it.
constexpr std::size_t BonesInRow = 256;

void SetBlend(BlendMode blend) {
    if (blend == BlendMode::Opaque) {
        glDisable(GL_BLEND);
        return;
    }
    glEnable(GL_BLEND);
    glBlendFunc(blend == BlendMode::Premultiplied ? GL_ONE : GL_SRC_ALPHA,
                blend == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

void TakeTexelsAsTheyAre() {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

/// Where the camera looks at the ground, or `ahead` of it when it looks along.
Vector3 MiddleOf(const ViewFacts& view, float ahead) {
    const Vector3 forward(glm::inverse(view.View)[2]);
    const float away = forward.y < -0.05f ? std::min(view.Position.y / -forward.y, 1.5f * ahead) : ahead;
    return view.Position + forward * away;
}

bool IsGround(const DrawBatch& batch) {
    return batch.Surface->Role == MaterialRole::Ground;
}

/// It wins against the ground below it, however their triangles run.
bool LiesOnGround(const Material& material) {
    return material.Role == MaterialRole::Decal ||
           (material.Queue >= RenderQueue::Decal && material.Queue < RenderQueue::Decal + 8);
}

/// Stands in for the shore map of water that has none: nowhere near a shore.
const Texture& OpenWater() {
    static Texture& texture = *[] {
        auto* made = new Texture("Open water", {.Width = 1, .Height = 1, .Srgb = false});
        made->Upload(std::array<std::uint8_t, 4>{255, 128, 0, 255});
        return made;
    }();
    return texture;
}

const std::string WorldVertex = std::string(FrameBlockText) + PoseText + WorldVertexText;
const std::string WorldFragment = std::string(FrameBlockText) + GroundText + WorldFragmentText;
const std::string LaidGroundVertex = std::string(FrameBlockText) + PoseText + LaidGroundVertexText;
const std::string SkyVertex = std::string(FrameBlockText) + SkyVertexText;
const std::string SkyFragment = std::string(FrameBlockText) + SkyFragmentText;

}  // namespace

GlWorld::GlWorld(GlResources& resources)
    : resources_(resources),
      laidGround_("", LaidGroundVertex, LaidGroundFragmentText, {"picture", "bones", "swells"}),
      sky_("", SkyVertex, SkyFragment, {}),
      developedSky_("#define DIRECT\n", SkyVertex, SkyFragment, {}) {}

void GlWorld::Prepare(const RenderFrame& frame, const Look& look) {
    batches_.Write(frame);
    WriteBones(frame);
    WriteLamps(frame);
    WritePools(frame);
    const bool redraws = shadows_.Renew(frame);
    WriteFrameBlock(frame, look);
    if (const Texture* relief = frame.Settings.Swell.Relief.Get()) {
        BindTexture(SwellMap, resources_.Find(*relief));
    }
    if (redraws) {
        shadows_.Draw(frame);
    }
}

void GlWorld::WriteBones(const RenderFrame& frame) {
    if (frame.Bones.empty()) {
        return;
    }
    // The last row must be there to its end.
    const std::size_t rows = (frame.Bones.size() + BonesInRow - 1) / BonesInRow;
    std::vector<PoseRows> bones(frame.Bones);
    bones.resize(rows * BonesInRow, PoseRows(Matrix4(0)));
    BindTexture(BoneMap, bones_.Id());
    TakeTexelsAsTheyAre();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, 3 * BonesInRow, static_cast<GLsizei>(rows), 0, GL_RGBA, GL_FLOAT,
                 bones.data());
}

void GlWorld::WriteLamps(const RenderFrame& frame) {
    if (frame.Lamps.empty()) {
        return;
    }
    grid_.Fill(frame.Lamps, MiddleOf(frame.View, 200));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    BindTexture(LampCells, lampCells_.Id());
    TakeTexelsAsTheyAre();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8UI, LampGrid::Side * LampGrid::LampsPerCell, LampGrid::Side, 0, GL_RED_INTEGER,
                 GL_UNSIGNED_BYTE, grid_.Cells().data());
    std::vector<Vector4> facts;
    for (const LampFacts& lamp : frame.Lamps) {
        const float edge = 1 / std::max(lamp.InnerCosine - lamp.OuterCosine, 0.001f);
        facts.emplace_back(lamp.Position, 1 / lamp.Range);
        facts.emplace_back(lamp.Radiance, edge);
        facts.emplace_back(lamp.Direction, lamp.OuterCosine);
    }
    BindTexture(LampTable, lampFacts_.Id());
    TakeTexelsAsTheyAre();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, 3, static_cast<GLsizei>(frame.Lamps.size()), 0, GL_RGBA, GL_FLOAT,
                 facts.data());
}

void GlWorld::WritePools(const RenderFrame& frame) {
    poolTexel_ = 0;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    BindTexture(PoolsOfLight, poolMap_.Id());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (frame.Pools.empty()) {
        constexpr std::uint32_t Dark = 0;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &Dark);
        return;
    }
    // The higher the eye, the more land it sees.
    poolTexel_ = std::clamp(std::ceil(frame.View.Position.y / 37) / 2, 1.0f, 4.0f);
    pools_.Fill(frame.Pools, MiddleOf(frame.View, 0.4f * PoolMap::Side * poolTexel_), poolTexel_);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, PoolMap::Side, PoolMap::Side, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pools_.Texels().data());
}

void GlWorld::WriteFrameBlock(const RenderFrame& frame, const Look& look) {
    const RenderSettings& settings = frame.Settings;
    const SunFacts& sun = frame.Sun;
    const SunFacts& shadowed = shadows_.Sun();
    const FrameBlock block{
        .ToClip = frame.View.Projection * frame.View.View,
        .ToShadowMap = shadowed.ToShadowMap,
        .ToCookie = sun.ToCookie,
        .Eye = Vector4(frame.View.Position, frame.Time),
        .ToSun = Vector4(-sun.Direction, sun.ShadowStrength),
        .Sun = Vector4(sun.Radiance, shadows_.TexelWidth()),
        .Sky = Vector4(ToLinear(settings.Ambient.Sky), 1),
        .Equator = Vector4(ToLinear(settings.Ambient.Equator), settings.Ambient.ForTeams),
        .Ground = Vector4(ToLinear(settings.Ambient.Ground),
                          settings.Swell.HeightAt(frame.View.Position.x, frame.View.Position.z)),
        .Fog = Vector4(ToLinear(settings.Fog.Tint), settings.Fog.Enabled ? 1 : 0),
        .FogRange = Vector4(settings.Fog.Start, 1 / std::max(settings.Fog.End - settings.Fog.Start, 0.01f),
                            shadowed.ShadowTexels, settings.Fog.GroundMist),
        .Lamps = Vector4(grid_.Origin(), 1 / LampGrid::CellSize, frame.Lamps.empty() ? 0 : LampGrid::LampsPerCell),
        .Pools = Vector4(pools_.Origin(), poolTexel_ > 0 ? 1 / (PoolMap::Side * poolTexel_) : 0, 0),
        .Grading = Vector4(std::exp2(*look.Exposure), *look.Contrast, *look.Saturation, *look.Vignette),
        .Filter = Vector4(ToLinear(*look.Filter), *look.Bloom),
        .Shroud = Vector4(1.0f / glm::max(settings.Shroud.Size, Vector2(1)), settings.Shroud.Cover.Get() ? 1 : 0,
                          settings.Shroud.Paleness),
        .Swell = Vector4(1.0f / glm::max(settings.Swell.Size, Vector2(1)), settings.Swell.Reach() * 255 / 127,
                         settings.Swell.Relief ? settings.Swell.Relief->Width() : 1)};
    glBindBuffer(GL_UNIFORM_BUFFER, frameBlock_.Id());
    glBufferData(GL_UNIFORM_BUFFER, sizeof(block), &block, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameBlock_.Id());
}

void GlWorld::Begin(const RenderFrame& frame, const Vector2& size) {
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glFrontFace(GL_CW);
    glClear(GL_DEPTH_BUFFER_BIT);
    if (frame.Interface && frame.Settings.Quality == RenderQuality::Low) {
        LeaveOut(HiddenAreas(*frame.Interface), size / Vector2(frame.Width, frame.Height));
    }
    BindTexture(BoneMap, bones_.Id());
    BindTexture(ShadowMap, shadows_.Map());
    BindTexture(CookieMap, frame.Sun.Cookie ? resources_.Find(*frame.Sun.Cookie) : 0);
    BindTexture(LampCells, lampCells_.Id());
    BindTexture(LampTable, lampFacts_.Id());
    BindTexture(PoolsOfLight, poolMap_.Id());
    if (const Texture* cover = frame.Settings.Shroud.Cover.Get()) {
        BindTexture(ShroudMap, resources_.Find(*cover));
    }
}

void GlWorld::LeaveOut(const std::vector<Rectangle>& areas, const Vector2& scale) {
    constexpr float Near = 0;
    // For what little shines through.
    constexpr std::array Dusk{0.2f, 0.2f, 0.2f, 1.0f};
    glEnable(GL_SCISSOR_TEST);
    for (const Rectangle& area : areas) {
        const glm::ivec2 corner(glm::ceil(Vector2(area.X, area.Y) * scale));
        const glm::ivec2 end(glm::floor(Vector2(area.X + area.Width, area.Y + area.Height) * scale));
        glScissor(corner.x, corner.y, end.x - corner.x, end.y - corner.y);
        glClearBufferfv(GL_COLOR, 0, Dusk.data());
        glClearBufferfv(GL_DEPTH, 0, &Near);
    }
    glDisable(GL_SCISSOR_TEST);
}

void GlWorld::DrawGround(const RenderFrame& frame, const Vector2& size) {
    constexpr bool develops = true;
    Begin(frame, size);
    for (const DrawBatch& batch : frame.Opaque) {
        if (IsGround(batch)) {
            SetUp(frame, batch, develops);
            batches_.Draw(batch);
        }
    }
    // Where it ends, it must not run into black.
    DrawSky(frame, develops);
}

void GlWorld::LayGround(const RenderFrame& frame, const DrawBatch& batch, GLuint picture) {
    laidGround_.Use();
    laidGround_.Set("pixel", 1.0f / Vector2(SizeOfWorld(frame)));
    BindTexture(BaseMap, picture);
    SetBlend(BlendMode::Opaque);
    glDepthMask(GL_TRUE);
    SetEnabled(GL_CULL_FACE, !batch.Surface->TwoSided);
    batches_.Draw(batch, true);
}

void GlWorld::Draw(const RenderFrame& frame, bool develops, GLuint ground) {
    Begin(frame, SizeOfWorld(frame));
    DrawBatches(frame, frame.Opaque, develops, ground);
    if (!frame.Target) {
        DrawSky(frame, develops);
    }
    DrawBatches(frame, frame.Transparent, develops, ground);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
}

void GlWorld::DrawSky(const RenderFrame& frame, bool develops) {
    const GlProgram& program = develops ? developedSky_ : sky_;
    program.Use();
    program.Set("fromClip", glm::inverse(frame.View.Projection * frame.View.View));
    program.Set("zenith", ToLinear(frame.Settings.Background));
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glDepthMask(GL_FALSE);
    glBindVertexArray(emptyLayout_.Id());
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void GlWorld::DrawBatches(const RenderFrame& frame, const std::vector<DrawBatch>& batches, bool develops,
                          GLuint ground) {
    for (const DrawBatch& batch : batches) {
        if (ground && IsGround(batch)) {
            LayGround(frame, batch, ground);
            continue;
        }
        SetUp(frame, batch, develops);
        batches_.Draw(batch);
        if (LiesOnGround(*batch.Surface)) {
            glDisable(GL_POLYGON_OFFSET_FILL);
        }
    }
}

void GlWorld::SetUp(const RenderFrame& frame, const DrawBatch& batch, bool develops) {
    const Material& material = *batch.Surface;
    const GlProgram& program = ProgramFor(TraitsOf(frame, batch, develops));
    program.Use();
    SetSurface(program, material, frame.Settings.Quality != RenderQuality::Low);
    SetBlend(material.Blend);
    glDepthMask(material.WritesDepth ? GL_TRUE : GL_FALSE);
    SetEnabled(GL_CULL_FACE, !material.TwoSided);
    if (LiesOnGround(material)) {
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(-1, -4);
    }
}

void GlWorld::SetSurface(const GlProgram& program, const Material& material, bool detailed) {
    if (const Texture* picture = material.BaseMap.Get()) {
        BindTexture(BaseMap, resources_.Find(*picture));
        program.Set("basePlace", Vector4(material.Tiling, material.Offset));
    }
    const bool isWater = material.Role == MaterialRole::Water;
    const Texture* detail = (isWater ? material.ShoreMap : material.DetailMap).Get();
    if (detail && (isWater || detailed)) {
        BindTexture(DetailMap, resources_.Find(*detail));
        program.Set("detailTiling", material.DetailTiling);
    } else if (isWater) {
        BindTexture(DetailMap, resources_.Find(OpenWater()));
    }
    if (isWater) {
        program.Set("deepColor", Vector4(ToLinear(material.DeepColor), material.DeepColor.A));
        program.Set("shallowColor", Vector4(ToLinear(material.ShallowColor), material.ShallowColor.A));
    }
    if (material.Role == MaterialRole::Ground) {
        SetSoils(program, material);
    }
    program.Set("tint", Vector4(ToLinear(material.BaseColor), material.BaseColor.A));
    program.Set("glow", ToLinear(material.Emission));
    program.Set("finish", Vector4(material.Smoothness, material.Metallic, 0, material.AlphaCutoff));
}

void GlWorld::SetSoils(const GlProgram& program, const Material& material) {
    constexpr std::pair<const char*, const char*> Names[] = {
        {"deep0", "bright0"}, {"deep1", "bright1"}, {"deep2", "bright2"}};
    for (std::size_t i = 0; i < material.Soils.size(); ++i) {
        const Soil& soil = material.Soils[i];
        if (const Texture* grain = soil.Grain.Get()) {
            BindTexture(static_cast<GLenum>(FirstSoil + i), resources_.Find(*grain));
        }
        program.Set(Names[i].first, ToLinear(soil.Deep));
        program.Set(Names[i].second, ToLinear(soil.Bright));
    }
    program.Set("darkTone", material.DarkTone);
    program.Set("lightTone", material.LightTone);
    program.Set("burnt", ToLinear(material.Burnt));
}

const GlProgram& GlWorld::ProgramFor(std::uint32_t traits) {
    const auto known = programs_.find(traits);
    if (known != programs_.end()) {
        return known->second;
    }
    return programs_
        .try_emplace(traits, DefinesFor(traits), WorldVertex, WorldFragment,
                     std::initializer_list<const char*>{"baseMap", "bones", "swells", "detailMap", "shadowMap",
                                                        "cookie", "lampCells", "lampFacts", "poolMap", "shroud",
                                                        "soil0", "soil1", "soil2"})
        .first->second;
}

}  // namespace Ordovan::Engine
