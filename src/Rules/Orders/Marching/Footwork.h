#pragma once

// Puts units where their steps have led them.

#include "Match/Ground/UnitGround.h"
#include "Rules/Orders/Marching/Crowd.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class Footwork {
public:
    Footwork(MatchAuthority& authority, const UnitGround& ground, Crowd& crowd)
        : authority_(authority), ground_(ground), crowd_(crowd) {}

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

}  // namespace Ordovan::Rules
