#include "Presentation/World/Sky/Daylight.h"

#include <algorithm>

namespace Ordovan::Presentation {

using Engine::Color;

namespace {

/// The darkness at which the sky is at its warmest.
constexpr float Sunset = 0.4f;

constexpr float SunHeight = 42;
/// Long shadows.
constexpr float LowSunHeight = 25;
constexpr float MoonHeight = 46;

constexpr float SunIntensity = 1.6f;
constexpr float LowSunIntensity = 2.05f;
constexpr float MoonIntensity = 1.3f;

constexpr Color LowSun{1, 0.7f, 0.42f};

/// An open sky is blue, and so is what lies in the shade.
constexpr Color OpenSky{0.88f, 0.98f, 1.16f};
constexpr Color SunsetSky = Color::Hex(0x66689A);
constexpr Color SunsetAir = Color::Hex(0x4A4A66);
// Shares of the moon's colour
constexpr float NightSky = 0.42f;
constexpr float NightAir = 0.31f;

constexpr Color SunsetHaze = Color::Hex(0xC08A6C);
constexpr Color NightHaze = Color::Hex(0x1A2438);

/// An ion storm takes more of the warm light than of the blue.
constexpr Color ChargeFilter{0.68f, 0.7f, 0.95f};
constexpr Color ChargeHaze = Color::Hex(0x5A5C86);
/// Snow would have the colour of any light: there, a storm is dark instead.
constexpr Color ChargeOverSnow{0.6f, 0.63f, 0.65f};
constexpr Color HazeOverSnow = Color::Hex(0x5F6672);
/// Clouds take most of the sun, and little of the light from everywhere.
constexpr float SunBehindClouds = 0.5f;
constexpr Color GloomFilter{0.93f, 0.92f, 0.9f};

Color Through(const Color& light, const Color& filter) {
    return {light.R * filter.R, light.G * filter.G, light.B * filter.B, light.A};
}

/// How much of the land's colour is that of the light, from 0 to 1.
float Whiteness(const BiomeLook& look) {
    const Color& ground = look.Ground.Base;
    return std::clamp(4 * std::min({ground.R, ground.G, ground.B}) - 2, 0.0f, 1.0f);
}

/// From day through sunset into night, without a step.
template <typename Value, typename Blend>
Value Along(float darkness, const Value& day, const Value& sunset, const Value& night, Blend blend) {
    return darkness < Sunset ? blend(day, sunset, darkness / Sunset)
                             : blend(sunset, night, (darkness - Sunset) / (1 - Sunset));
}

}  // namespace

Daylight DaylightOf(const BiomeLook& look, const SkyState& state) {
    const auto number = [&](float day, float sunset, float night) {
        return Along(state.Darkness, day, sunset, night, [](float a, float b, float t) { return a + (b - a) * t; });
    };
    const auto color = [&](const Color& day, const Color& sunset, const Color& night) {
        return Along(state.Darkness, day, sunset, night, Engine::Mix);
    };
    const float white = Whiteness(look);
    const Color charge = Mix({1, 1, 1}, Mix(ChargeFilter, ChargeOverSnow, white), state.Charge);
    const Color filter = Through(charge, Mix({1, 1, 1}, GloomFilter, state.Gloom));
    const Color sky = Through(Mix(look.Ambient, look.Fog, 0.45f), Mix(OpenSky, {1, 1, 1}, state.Gloom));
    const Color air = color(look.Ambient, Mix(look.Ambient, SunsetAir, 0.7f), Mix({0, 0, 0}, look.Moon, NightAir));
    const Color clear = color(look.Fog, Mix(look.Fog, SunsetHaze, 0.6f), NightHaze);
    const Color haze = Mix(clear, Mix(look.Weather.Air, NightHaze, 0.85f * state.Darkness), 0.8f * state.Gloom);
    return {
        .Height = number(SunHeight, LowSunHeight, MoonHeight),
        .Tint = Through(color(look.Sun, LowSun, look.Moon), filter),
        .Intensity = number(SunIntensity, LowSunIntensity, MoonIntensity) * (1 - (1 - SunBehindClouds) * state.Gloom),
        .Ambient = {.Sky = Through(color(sky, Mix(sky, SunsetSky, 0.7f), Mix({0, 0, 0}, look.Moon, NightSky)), filter),
                    .Equator = Through(air, filter),
                    .Ground = Through(Mix(air, {0, 0, 0}, 0.45f), filter)},
        .Haze = Mix(haze, Mix(Mix(ChargeHaze, HazeOverSnow, white), NightHaze, 0.7f * state.Darkness),
                    0.75f * state.Charge)};
}

}  // namespace Ordovan::Presentation
