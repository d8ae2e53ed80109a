#pragma once

// How engineers take buildings over: alone, behind an army that makes the way safe, or brought by a carrier, which lets
// them out beside it.

#include <functional>
#include <optional>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Battlefield/Structures/NeutralRules.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"

namespace Ordovan::Rules {

using namespace Match;

class CaptureOrders {
public:
    CaptureOrders(const MatchState& state, const UnitGround& ground, OrderBook& book, NeutralRules& neutral,
                  CarrierOrders& carriers)
        : state_(state), ground_(ground), book_(book), neutral_(neutral), carriers_(carriers) {}

    /// Whether the unit's side sees that no enemy would shoot at it there.
    std::function<bool(const EntityState& unit, const WorldPosition& place)> IsSafe =
        [](const EntityState&, const WorldPosition&) { return true; };
    /// A team is about to take a building, and needn't destroy it.
    std::function<void(const EntityKey& building, int team)> Claim = [](const EntityKey&, int) {};

    /// The unit is an engineer who can take the building over, or brings one.
    bool CanTake(const EntityState& unit, const EntityKey& building) const;
    /// The order to do so; none for who can't.
    std::optional<UnitOrder> TryOrder(const EntityKey& building, const EntityState& unit) const;
    /// Lets a unit act that is near enough, or sees the building that it is sent for. False when that has used it up.
    bool Follow(UnitRecord& record, const EntityState& unit);
    /// Engineers and carriers on their way to a building.
    std::vector<NeutralCaptureSnapshot> Snapshot() const;

private:
    /// For who goes there alone: he takes the building over as soon as his side sees it.
    void LookForBuilding(UnitRecord& record, const EntityState& unit);
    /// For who comes with an army: he stays with it until nobody would shoot at him on the last steps. False when there
    /// is nothing to take.
    bool AwaitSafeWay(const WorldPosition& place, const EntityState& unit);
    bool IsWaySafe(const EntityState& unit, const EntityState& building) const;

    bool Take(Task::Capture& order, UnitRecord& record, const EntityState& unit);
    /// The building is still whose it was when the order was given.
    bool IsTaking(const Task::Capture& order, const EntityState& unit) const;
    /// Lets an engineer out, and another one if he falls.
    void LetEngineerOut(Task::Capture& order, const EntityState& carrier);
    /// There is nothing to take any more. Nobody stays near the enemy for nothing, nor behind the army that he came
    /// with.
    void LeaveOff(UnitRecord& record, const UnitOrder& then, bool isGone);

    const MatchState& state_;
    const UnitGround& ground_;
    OrderBook& book_;
    NeutralRules& neutral_;
    CarrierOrders& carriers_;
};

}  // namespace Ordovan::Rules
