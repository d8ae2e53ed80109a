#pragma once

// Tanks, harvesters and carriers crush the enemy infantry that they drive over.
//
//     crushing.Tick();    // after units have moved

#include <vector>

#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Navigation/SpatialIndex.h"

namespace Ordovan::Rules {

using namespace Match;

class CrushRules {
public:
    /// Nobody is crushed through the walls of a building.
    CrushRules(MatchAuthority& authority, CombatRules& combat, const GarrisonRules& garrisons);

    void Tick();

private:
    void Crush(const SpatialBody& vehicle);

    MatchAuthority& authority_;
    CombatRules& combat_;
    const GarrisonRules& garrisons_;
    std::vector<SpatialBody> vehicles_;
    SpatialIndex infantry_{16};
    /// Where each vehicle was when it last moved. Whoever only trembles crushes nobody.
    std::vector<SpatialBody> lastPlaces_;
};

}  // namespace Ordovan::Rules
