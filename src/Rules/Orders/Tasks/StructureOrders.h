#pragma once

// What units do at bridges, in the buildings of the landscape, and at wrecks. It makes a command into an order, and
// once the order has brought the unit there, lets it act. Buildings to take over and transports have rules of their
// own, which it asks.

#include <optional>
#include <span>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Battlefield/Spoils/ReclaimRules.h"
#include "Rules/Battlefield/Structures/BridgeRules.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Tasks/CaptureOrders.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"

namespace Ordovan::Rules {

using namespace Match;

class StructureOrders {
public:
    StructureOrders(const MatchState& state, const UnitGround& ground, OrderBook& book, CombatRules& combat,
                    BridgeRules& bridges, GarrisonRules& garrisons, WreckRules& wrecks, CarrierOrders& carriers,
                    CaptureOrders& captures)
        : state_(state),
          ground_(ground),
          book_(book),
          combat_(combat),
          bridges_(bridges),
          garrisons_(garrisons),
          wrecks_(wrecks),
          carriers_(carriers),
          captures_(captures) {}

    /// What this unit can do there; none when there is nothing for it, and it just goes.
    std::optional<UnitOrder> TryOrder(const CommandExecution& command, const EntityState& unit);
    /// It is told to enter a building whose places are all taken, or to bring somebody there.
    bool FindsNoRoom(const CommandExecution& command, const EntityState& unit);
    /// What it can do to the building, bridge or wreck there. `group` is who has been told to, together.
    std::optional<UnitOrder> TryEnter(const WorldPosition& place, std::span<const EntityKey> group,
                                      const EntityState& unit);
    /// Those who hold a building come out, with everybody who is in there.
    void Leave(std::span<const EntityKey> selection) { garrisons_.Exit(selection); }
    /// An engineer goes there and makes the wreck drive again.
    UnitOrder Reclaim(const WreckSnapshot& wreck, const EntityState& engineer) const {
        return {Task::Reclaim{wreck.Id}, ground_.Beside(wreck.Position, engineer.Position)};
    }
    /// Those come out whom the command sends elsewhere.
    void SendOut(const CommandExecution& command);
    /// Fire has driven a soldier out: he goes back in once nobody attacks around there, unless he has been told more.
    void AwaitEndOfFire(const EntityKey& soldier, GarrisonStructure& structure);
    /// Lets a unit act that is near enough. False when that has used it up.
    bool Follow(UnitRecord& record, const EntityState& unit);

    bool IsOnBridge(const WorldPosition& place) const { return bridges_.IsOnDeck(place); }
    bool IsGarrisoned(const EntityKey& unit) const { return garrisons_.IsGarrisoned(unit); }
    /// Engineers at wrecks, or on their way there.
    std::vector<Reclaimer> Reclaimers() const;

private:
    /// To hold a building of the landscape, or rebuild it first.
    std::optional<UnitOrder> TryUse(GarrisonStructure& structure, std::span<const EntityKey> group,
                                    const EntityState& unit) const;
    std::optional<UnitOrder> TryReclaim(const WorldPosition& place, const EntityState& unit) const;
    std::optional<UnitOrder> TryAttack(const CommandExecution& command, const EntityState& unit);
    WorldPosition MiddleOf(std::span<const EntityKey> group) const;

    /// Those of a team who march around by another bridge needn't once their engineer has rebuilt this one. An enemy's
    /// engineer turns nobody back.
    void LookForShorterWays(int team);

    /// Ends the order of a unit that has no purpose there any more, or has come as near as it gets.
    void GoOn(UnitRecord& record, bool hasPurpose);
    void FollowGarrison(Task::Garrison& order, UnitRecord& record, const EntityState& unit);
    /// An engineer of the unit's side is on his way to the ruin.
    bool IsBeingRebuilt(const GarrisonStructure& structure, const EntityState& unit) const;
    /// The nearest of those inside whom the unit can fight.
    std::optional<EntityKey> FindDefender(const GarrisonStructure& structure, const EntityState& unit) const;
    void FollowReclaim(const Task::Reclaim& order, UnitRecord& record, const EntityState& engineer);

    const MatchState& state_;
    const UnitGround& ground_;
    OrderBook& book_;
    CombatRules& combat_;
    BridgeRules& bridges_;
    GarrisonRules& garrisons_;
    WreckRules& wrecks_;
    CarrierOrders& carriers_;
    CaptureOrders& captures_;
};

}  // namespace Ordovan::Rules
