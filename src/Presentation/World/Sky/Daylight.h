#pragma once

#include "Presentation/World/BiomeLook.h"

namespace Ordovan::Presentation {

/// How dark it is now, for whatever lights up at night: scene.Shared<Nightfall>().Darkness.
struct Nightfall {
    /// How dark it is, from 0 by day to 1 at full night.
    float Darkness = 0;
};

/// All light from the sky at one moment.
///
///     const Daylight light = DaylightOf(LookOf("arctic"), DayNightCycle::DarknessAtHour(19.5), 0);
struct Daylight {
    /// The sun's, or the moon's.
    Engine::Color Tint{};
    float Intensity = 1;
    Engine::AmbientLight Ambient{};
    Engine::Color Haze{};
};

/// `darkness` and `storm` go from 0 to 1.
Daylight DaylightOf(const BiomeLook& look, float darkness, float storm);

}  // namespace Ordovan::Presentation
