#pragma once

// Tanks, harvesters and carriers crush the enemy infantry that they drive over.
//
//     crushing.Tick();    // after units have moved

#include <unordered_map>

#include "Core/Battlefield/Structures/GarrisonRules.h"
#include "Core/Combat/CombatRules.h"

namespace Ordovan::Core {

class CrushRules {
public:
    /// Nobody is crushed through the walls of a building.
    CrushRules(MatchAuthority& authority, CombatRules& combat, const GarrisonRules& garrisons);

    void Tick();

private:
    struct Body {
        EntityState Unit;
        int Team;
    };

    void Crush(const Body& vehicle, const std::vector<Body>& infantry);

    MatchAuthority& authority_;
    CombatRules& combat_;
    const GarrisonRules& garrisons_;
    /// Where each vehicle was when it last moved. Whoever only trembles crushes nobody.
    std::unordered_map<EntityKey, WorldPosition> lastPlaces_;
};

}  // namespace Ordovan::Core
