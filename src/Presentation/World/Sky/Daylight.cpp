#include "Presentation/World/Sky/Daylight.h"

#include <algorithm>

namespace Ordovan::Presentation {

using Engine::Color;

namespace {

constexpr float SunIntensity = 1.15f;
constexpr float LowSunIntensity = 0.95f;
constexpr float MoonIntensity = 0.65f;
/// The darkness at which the sky is at its warmest.
constexpr float Sunset = 0.4f;

constexpr Color LowSun{1, 0.72f, 0.5f};
constexpr Color Moon{0.5f, 0.62f, 0.88f};
constexpr Color SunsetHaze = Color::Hex(0xC08A6C);
constexpr Color NightHaze = Color::Hex(0x1A2438);
constexpr Color NightSky = Color::Hex(0x46587E);
constexpr Color NightAir = Color::Hex(0x34425F);

/// An ion storm takes more of the warm light than of the blue.
constexpr Color StormFilter{0.68f, 0.7f, 0.95f};
constexpr Color StormHaze = Color::Hex(0x5A5C86);

Color Through(const Color& light, const Color& filter) {
    return {light.R * filter.R, light.G * filter.G, light.B * filter.B, light.A};
}

/// From day through sunset into night, without a step.
template <typename Value, typename Blend>
Value Along(float darkness, const Value& day, const Value& sunset, const Value& night, Blend blend) {
    return darkness < Sunset ? blend(day, sunset, darkness / Sunset)
                             : blend(sunset, night, (darkness - Sunset) / (1 - Sunset));
}

}  // namespace

Daylight DaylightOf(const BiomeLook& look, float darkness, float storm) {
    const auto number = [](float a, float b, float t) { return a + (b - a) * t; };
    const Color filter = Mix({1, 1, 1}, StormFilter, storm);
    const Color air = Mix(look.Ambient, NightAir, darkness);
    const Color haze = Along(darkness, look.Fog, Mix(look.Fog, SunsetHaze, 0.6f), NightHaze, Engine::Mix);
    return {.Tint = Through(Along(darkness, look.Sun, LowSun, Moon, Engine::Mix), filter),
            .Intensity = Along(darkness, SunIntensity, LowSunIntensity, MoonIntensity, number),
            .Ambient = {.Sky = Through(Mix(Mix(look.Ambient, look.Fog, 0.45f), NightSky, darkness), filter),
                        .Equator = Through(air, filter),
                        .Ground = Through(Mix(air, {0, 0, 0}, 0.45f), filter)},
            .Haze = Mix(haze, Mix(StormHaze, NightHaze, 0.7f * darkness), 0.75f * storm)};
}

}  // namespace Ordovan::Presentation
