#pragma once

// Where other rules have a say in what units do. Set them when the match is built; until then, all units are free:
//
//     orders.Hooks.IsImmobile = [&](const EntityKey& unit) { return supply.IsImmobile(unit); };

#include <functional>
#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

class HarvesterRules;
class StructureOrders;

struct OrderHooks {
    /// Units that take no orders and never fight by themselves: somebody steers them, or they are practice targets.
    std::function<bool(const EntityKey& unit)> IsPassive = [](const EntityKey&) { return false; };
    /// Units that can't move now. Their orders end.
    std::function<bool(const EntityKey& unit)> IsImmobile = [](const EntityKey&) { return false; };
    /// What a unit's speed is multiplied by.
    std::function<double(const EntityKey& unit)> SpeedMultiplier = [](const EntityKey&) { return 1; };
    /// Where a unit will be that somebody steers.
    std::function<std::optional<WorldPosition>(const EntityKey& unit, double seconds)> SteeredPlaceIn =
        [](const EntityKey&, double) { return std::nullopt; };
    /// Where a team saw an enemy's unit that has slipped out of its sight a moment ago.
    std::function<std::optional<WorldPosition>(int team, const EntityKey& enemy)> LastSeen = [](int, const EntityKey&) {
        return std::nullopt;
    };
    /// Told when a player sends one of its harvesters somewhere.
    HarvesterRules* Harvesters = nullptr;
    /// Without it, units find nothing to do at bridges and in buildings.
    StructureOrders* Structures = nullptr;

    bool IsGarrisoned(const EntityKey& unit) const;
    /// Neither passive nor in a building, where units stay until they are told to come out.
    bool TakesOrders(const EntityKey& unit) const { return !IsPassive(unit) && !IsGarrisoned(unit); }
};

}  // namespace Ordovan::Rules
