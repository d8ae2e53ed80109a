#pragma once

#include <cmath>

#include "Match/Entities/GroundVector.h"

namespace Ordovan::Match {

/// Where a step leads: all of it, or what `isClear` leaves of it along one axis, as along a wall; `from` when nothing
/// is left. For units on their way, and for those that a player steers.
template <typename IsClear>
WorldPosition TakeStep(const WorldPosition& from, const GroundVector& step, const IsClear& isClear) {
    const GroundVector alongX{step.X, 0};
    const GroundVector alongZ{0, step.Z};
    const bool isMostlyAlongZ = std::fabs(step.Z) > std::fabs(step.X);
    for (const GroundVector& way : {step, isMostlyAlongZ ? alongZ : alongX, isMostlyAlongZ ? alongX : alongZ}) {
        const WorldPosition next = way.From(from);
        if (next != from && isClear(from, next)) {
            return next;
        }
    }
    return from;
}

}  // namespace Ordovan::Match
