#pragma once

// One step of one unit: straight on where that is free, else along the wall. For units on their way, and for those that
// a player steers.

#include <cmath>

#include "Core/Match/GroundVector.h"
#include "Core/Match/MatchAuthority.h"
#include "Core/Orders/Marching/Crowd.h"
#include "Core/Orders/Marching/UnitGround.h"

namespace Ordovan::Core {

class Footwork {
public:
    Footwork(MatchAuthority& authority, const UnitGround& ground, Crowd& crowd)
        : authority_(authority), ground_(ground), crowd_(crowd) {}

    /// Where a step leads: all of it, or what `isClear` leaves of it along one axis; `from` when nothing is left.
    template <typename IsClear>
    static WorldPosition Step(const WorldPosition& from, const GroundVector& step, const IsClear& isClear) {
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

    /// Writes the unit's new place and heading down. False when the match refuses them.
    bool Place(EntityState& unit, const UnitDefinition& definition, const WorldPosition& place, double heading);
    /// Gets a unit on blocked ground to where it can walk again: something was built on it, or too near. Answers
    /// whether it was moved.
    bool Free(EntityState& unit, const UnitDefinition& definition);

private:
    MatchAuthority& authority_;
    const UnitGround& ground_;
    Crowd& crowd_;
};

}  // namespace Ordovan::Core
