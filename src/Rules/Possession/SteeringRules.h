#pragma once

#include <functional>

#include "Base/Faults.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Battlefield/Structures/NeutralRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Orders/UnitOrders.h"

namespace Ordovan::Rules {

/// The rules that act for players who steer a unit.
struct SteeringRules {
    const MatchState& State() const { return Authority.State(); }

    Ordovan::Faults& Faults;
    MatchAuthority& Authority;
    const OccupancyGrid& Grid;
    const BuildingRules& Buildings;
    CombatRules& Combat;
    UnitOrders& Orders;
    const GarrisonRules& Garrisons;
    NeutralRules& Neutral;
    /// A unit has gone into a building for good.
    std::function<void(const EntityKey& unit)> ForgetUnit;
};

}  // namespace Ordovan::Rules
