#pragma once

// Tanks, harvesters and carriers crush the enemy infantry that they drive over, one soldier after another.
//
//     crushing.Tick();    // after units have moved

#include <functional>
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

    /// Whether soldiers have nothing to fear from this vehicle now.
    std::function<bool(const EntityKey& vehicle)> SparesSoldiers = [](const EntityKey&) { return false; };

    void Tick();

private:
    struct Vehicle {
        /// Where it was when it last moved. Whoever only trembles crushes nobody.
        SpatialBody Body;
        double PausesUntil = 0;
    };

    /// The nearest soldier under it. False when there is none.
    bool Crush(const SpatialBody& vehicle);

    MatchAuthority& authority_;
    CombatRules& combat_;
    const GarrisonRules& garrisons_;
    std::vector<Vehicle> vehicles_;
    std::vector<Vehicle> lastVehicles_;
    SpatialIndex infantry_{16};
};

}  // namespace Ordovan::Rules
