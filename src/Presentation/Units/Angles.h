#pragma once

// Headings in degrees, as models have them: 0 looks along -z.

#include <cmath>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// Looking along (x, z).
inline float HeadingAlong(float x, float z) {
    return glm::degrees(std::atan2(-x, -z));
}

/// The shorter way round, from -180 to 180.
inline float TurnBetween(float from, float to) {
    return std::remainder(to - from, 360.0f);
}

/// Of what is left of a turn, so many times each second.
constexpr float UsualTurnPace = 14;

/// Turns toward `target` by at most `rate` degrees a second, softly where it is nearly there.
inline float TurnToward(float angle, float target, float rate, float seconds, float pace = UsualTurnPace) {
    if (angle == target) {
        return angle;
    }
    const float turn = TurnBetween(angle, target);
    const float most = rate * seconds;
    return angle + std::clamp(turn * (1 - std::exp(-pace * seconds)), -most, most);
}

}  // namespace Ordovan::Presentation
