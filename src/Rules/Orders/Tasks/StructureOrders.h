#pragma once

// What units do at bridges, in the buildings of the landscape, to buildings that engineers take over, and at
// transports. It makes a command into an order, and once the order has brought the unit there, lets it act.

#include <optional>
#include <span>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Battlefield/Structures/BridgeRules.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Battlefield/Structures/NeutralRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Transport/TransportRules.h"

namespace Ordovan::Rules {

using namespace Match;

class StructureOrders {
public:
    StructureOrders(const MatchState& state, const UnitGround& ground, OrderBook& book, CombatRules& combat,
                    BridgeRules& bridges, GarrisonRules& garrisons, NeutralRules& neutral, TransportRules& transports)
        : state_(state),
          ground_(ground),
          book_(book),
          combat_(combat),
          bridges_(bridges),
          garrisons_(garrisons),
          neutral_(neutral),
          transports_(transports) {}

    /// What this unit can do there; none when there is nothing for it, and it just goes.
    std::optional<UnitOrder> TryOrder(const CommandExecution& command, const EntityState& unit);
    /// It is told to enter a building whose places are all taken.
    bool FindsNoRoom(const CommandExecution& command, const EntityState& unit);
    /// Those who hold a building come out, with everybody who is in there.
    void Leave(std::span<const EntityKey> selection) { garrisons_.Exit(selection); }
    /// Lets a unit act that is near enough. False when that has used it up.
    bool Follow(UnitRecord& record, const EntityState& unit, double now);

    bool IsOnBridge(const WorldPosition& place) const { return bridges_.IsOnDeck(place); }
    /// What stands there, seen or not; the default key for nothing.
    EntityKey BuildingAt(const WorldPosition& place) const;
    bool IsGarrisoned(const EntityKey& unit) const { return garrisons_.IsGarrisoned(unit); }
    /// Engineers on their way to a building.
    std::vector<NeutralCaptureSnapshot> SnapshotCaptures() const;

private:
    std::optional<UnitOrder> TryEnter(const CommandExecution& command, const EntityState& unit);
    std::optional<UnitOrder> TryAttack(const WorldPosition& place, const EntityState& unit);
    std::optional<UnitOrder> TryBoard(const EntityKey& transport, const EntityState& unit) const;
    std::optional<UnitOrder> TryCapture(const EntityKey& building, const EntityState& unit) const;

    /// Ends the order of a unit that has no purpose there any more, or has come as near as it gets.
    bool GoOn(UnitRecord& record, bool hasPurpose);
    void FollowGarrison(Task::Garrison& order, UnitRecord& record, const EntityState& unit, double now);
    /// Makes the way to a place the capture of the building there, once the unit's side sees it.
    void LookForCapture(const WorldPosition& place, const EntityState& unit);
    bool FollowCapture(const Task::Capture& order, UnitRecord& record, const EntityState& unit, double now);
    bool FollowTransport(const EntityKey& transport, UnitRecord& record, const EntityState& unit, double now);
    /// The building is still whose it was when the order was given.
    bool IsCapturing(const Task::Capture& order, const EntityState& unit) const;
    /// Where a unit goes that wants to be near a place which may be built on.
    WorldPosition Beside(const WorldPosition& place, const EntityState& unit) const {
        return ground_.Sanitize(place, {.IsVehicle = true}, unit.Position);
    }
    /// From there, an engineer can take the building over.
    WorldPosition Beside(const EntityState& building, const EntityState& unit) const {
        return ground_.Sanitize(building.Position, {.IsVehicle = true}, unit.Position,
                                [&](const WorldPosition& place) { return neutral_.IsInReach(building.Key, place); });
    }
    /// From there, it can get into the building.
    WorldPosition Beside(const GarrisonStructure& structure, const EntityState& unit) const {
        return ground_.Sanitize(structure.Center(), {.IsVehicle = true}, unit.Position,
                                [&](const WorldPosition& place) { return structure.IsInReach(place); });
    }

    const MatchState& state_;
    const UnitGround& ground_;
    OrderBook& book_;
    CombatRules& combat_;
    BridgeRules& bridges_;
    GarrisonRules& garrisons_;
    NeutralRules& neutral_;
    TransportRules& transports_;
};

}  // namespace Ordovan::Rules
