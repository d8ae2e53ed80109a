#pragma once

// How the battlefield looks as a whole. The application owns one, hands it to those who set the hour, the weather and
// the quality, and to the renderer each frame.
//
//     settings.Fog = {.Enabled = true, .Start = 150, .End = 450, .Tint = Color::Hex(0xAFC3BE)};
//     settings.Ambient = {sky, equator, ground};
//     settings.Looks[10] = {.Bloom = 0.6f, .Vignette = 0.3f};

#include <cstdint>
#include <map>
#include <optional>

#include "Engine/Math.h"
#include "Engine/Render/GroundSwell.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Engine {

/// How much work a frame may be. Low is made for machines without a graphics card.
enum class RenderQuality : std::uint8_t { Low, Medium, High };
constexpr RenderQuality LastOf(RenderQuality) {
    return RenderQuality::High;
}

enum class AntiAliasing : std::uint8_t {
    None,
    /// Smooths edges in the finished picture.
    Fast,
    /// Several samples a pixel.
    Fine
};

/// Light that comes from everywhere.
struct AmbientLight {
    Color Sky = Color::Hex(0x8FA3B8);
    Color Equator = Color::Hex(0x5A5F62);
    Color Ground = Color::Hex(0x3A3731);
    /// More of it for whatever has the colour of a team, which then stands out from dark land: 0 is none.
    float ForTeams = 0;
    bool operator==(const AmbientLight&) const = default;
};

struct LinearFog {
    bool Enabled = false;
    /// Distances from the camera.
    float Start = 150;
    float End = 500;
    Color Tint = Color::Hex(0xAFC3BE);
    /// Mist that lies over low ground, from 0 to 1. What is tall rises out of it.
    float GroundMist = 0;
    bool operator==(const LinearFog&) const = default;
};

/// Hides parts of the ground and all that stands there, such as what nobody has explored yet. Beyond the edges it goes
/// on like its own reflection. Materials beyond the transparent queue, such as markers, shine through.
struct GroundShroud {
    /// Red: 0 is clear, half only dims, 1 hides. None hides nothing.
    Handle<Texture> Cover{};
    /// It lies over the ground from (0, 0) to here.
    Vector2 Size{1};
    /// From 0 to 1: how much it gives way to a pale haze that shows the shape of the land, for an eye down there.
    float Paleness = 0;
    bool operator==(const GroundShroud&) const = default;
};

/// What happens to the finished picture. A value that is left out stays as looks of lower priority have it.
struct Look {
    /// Glow around what is brighter than white; 0 is none.
    std::optional<float> Bloom{};
    /// Darker corners; 0 is none, 1 is black.
    std::optional<float> Vignette{};
    /// Brightness in stops: +1 is twice as bright.
    std::optional<float> Exposure{};
    /// 1 leaves the picture as it is.
    std::optional<float> Contrast{};
    std::optional<float> Saturation{};
    /// Multiplied over the picture.
    std::optional<Color> Filter{};
    bool operator==(const Look&) const = default;
};

struct RenderSettings {
    RenderQuality Quality = RenderQuality::Medium;
    AntiAliasing Smoothing = AntiAliasing::Fast;
    /// Keeps colours above white until the end, as bloom and soft highlights need.
    bool HighDynamicRange = true;
    /// Share of the window's pixels per side that the world is drawn with. The interface stays sharp.
    float Scale = 1;
    /// How far from the camera things still cast shadows.
    float ShadowDistance = 200;
    /// So many pictures in a row share their shadows. Without a graphics card, those are nearly half of the work.
    int PicturesPerShadow = 1;
    AmbientLight Ambient{};
    LinearFog Fog{};
    GroundShroud Shroud{};
    GroundSwell Swell{};
    /// What the camera sees where nothing is drawn, without fog.
    Color Background = Color::Hex(0xAFC3BE);
    /// By priority: the highest wins.
    std::map<int, Look> Looks{};

    /// All looks in one; what none of them sets has the engine's own value.
    Look ResolvedLook() const;
};

}  // namespace Ordovan::Engine
