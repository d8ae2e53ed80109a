#pragma once

#include <algorithm>

#include "Presentation/World/BiomeLook.h"

namespace Ordovan::Presentation {

/// How dark it is now, for whatever lights up at night: scene.Shared<Nightfall>().Darkness.
struct Nightfall {
    /// How dark it is, from 0 by day to 1 at full night.
    float Darkness = 0;
    /// How much the player looks from above, as a commander does: 0 among soldiers.
    float Overview = 1;

    /// How brightly lamps burn at such a darkness. They go on at dusk.
    static float Lamplight(float darkness) {
        constexpr float First = 0.15f;
        constexpr float Full = 0.6f;
        return std::clamp((darkness - First) / (Full - First), 0.0f, 1.0f);
    }
};

/// All light from the sky at one moment.
///
///     const Daylight light = DaylightOf(LookOf("arctic"), {.Darkness = DayNightCycle::DarknessAtHour(19.5)});
struct Daylight {
    /// How high the sun or moon stands, in degrees.
    float Height = 40;
    /// The sun's, or the moon's.
    Engine::Color Tint{};
    float Intensity = 1;
    Engine::AmbientLight Ambient{};
    Engine::Color Haze{};
};

/// What dims the light. Each goes from 0 to 1.
struct SkyState {
    float Darkness = 0;
    /// An ion storm.
    float Charge = 0;
    /// Rain, snow or sand in the air.
    float Gloom = 0;
};

Daylight DaylightOf(const BiomeLook& look, const SkyState& state);

}  // namespace Ordovan::Presentation
