#pragma once

// Where other rules have a say in what units do. Set them when the match is built. It always has the rules that are
// named here; without the functions, all units are free:
//
//     orders.Hooks.Carriers = &carriers;
//     orders.Hooks.IsImmobile = [&](const EntityKey& unit) { return supply.IsImmobile(unit); };

#include <functional>
#include <optional>

#include "Match/Entities/Entity.h"
#include "Match/Picture/DamageCause.h"

namespace Ordovan::Rules {

using namespace Match;

class BridgeOrders;
class CaptureOrders;
class CarrierOrders;
class GarrisonOrders;
class HarvesterRules;
class StructureOrders;

struct OrderHooks {
    HarvesterRules* Harvesters = nullptr;
    StructureOrders* Structures = nullptr;
    BridgeOrders* Bridges = nullptr;
    GarrisonOrders* Garrisons = nullptr;
    CarrierOrders* Carriers = nullptr;
    CaptureOrders* Captures = nullptr;

    /// Units that take no orders and never fight by themselves: somebody steers them, or they are practice targets.
    std::function<bool(const EntityKey& unit)> IsPassive = [](const EntityKey&) { return false; };
    /// Units that can't move now. Their orders end.
    std::function<bool(const EntityKey& unit)> IsImmobile = [](const EntityKey&) { return false; };
    /// Told when a unit is to go somewhere: one that can't move yet gets ready for it.
    std::function<void(const EntityKey& unit)> PackUp = [](const EntityKey&) {};
    /// The opposite, for one that was driven away and is back.
    std::function<void(const EntityKey& unit)> SettleDown = [](const EntityKey&) {};
    /// What a unit's speed is multiplied by; 0 while it gets ready.
    std::function<double(const EntityKey& unit)> SpeedMultiplier = [](const EntityKey&) { return 1; };
    /// Whether a unit is being repaired or healed where it is, or will be.
    std::function<bool(const EntityState& unit)> IsInCare = [](const EntityState&) { return false; };
    /// Whether somebody is making a unit whole again at this moment.
    std::function<bool(const EntityKey& unit)> IsHelped = [](const EntityKey&) { return false; };
    /// Whether a unit is healing or repairing somebody.
    std::function<bool(const EntityKey& unit)> IsHelping = [](const EntityKey&) { return false; };
    /// Whether a team has somebody at the control point there; none when it has nothing to take.
    std::function<std::optional<bool>(const WorldPosition& place, int team)> IsTakingPoint =
        [](const WorldPosition&, int) { return std::nullopt; };
    /// Where a team saw an enemy's unit that has slipped out of its sight a moment ago.
    std::function<std::optional<WorldPosition>(int team, const EntityKey& enemy)> LastSeen = [](int, const EntityKey&) {
        return std::nullopt;
    };
    /// Whether a team sees that place now.
    std::function<bool(int team, const WorldPosition& place)> IsInSight = [](int, const WorldPosition&) {
        return true;
    };
    /// Where a unit can stay that wants to be there, if crystal would poison it.
    std::function<WorldPosition(const EntityState& unit, const WorldPosition& place)> FindCleanGround =
        [](const EntityState&, const WorldPosition& place) { return place; };
    /// Whether such a shot there sets off crystal that harms everybody around.
    std::function<bool(const WorldPosition& place, DamageCause shot, double splash)> SetsOffCrystal =
        [](const WorldPosition&, DamageCause, double) { return false; };

    bool IsGarrisoned(const EntityKey& unit) const;
    bool IsOnBridge(const WorldPosition& place) const;
    /// The transport that the unit is in.
    std::optional<EntityKey> CarrierOf(const EntityKey& unit) const;
    /// Neither passive nor in a building, where units stay until they are sent elsewhere.
    bool TakesOrders(const EntityKey& unit) const { return !IsPassive(unit) && !IsGarrisoned(unit); }
};

}  // namespace Ordovan::Rules
