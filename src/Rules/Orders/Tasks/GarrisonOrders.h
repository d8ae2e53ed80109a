#pragma once

// How soldiers hold the buildings of the landscape: they go in, wait for an engineer where only a ruin is left, fight
// whoever is in there, and come out when they are sent elsewhere.

#include <optional>
#include <span>

#include "Match/Ground/UnitGround.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"

namespace Ordovan::Rules {

using namespace Match;

class GarrisonOrders {
public:
    GarrisonOrders(const MatchState& state, const UnitGround& ground, OrderBook& book, CombatRules& combat,
                   GarrisonRules& garrisons, CarrierOrders& carriers)
        : state_(state), ground_(ground), book_(book), combat_(combat), garrisons_(garrisons), carriers_(carriers) {}

    bool IsGarrisoned(const EntityKey& unit) const { return garrisons_.IsGarrisoned(unit); }

    /// The building there, if soldiers can hold it, else null.
    GarrisonStructure* Find(const WorldPosition& place) const;
    /// The order to hold it, or rebuild it first; none for who can't. `group` is who has been told to, together.
    std::optional<UnitOrder> TryUse(GarrisonStructure& structure, std::span<const EntityKey> group,
                                    const EntityState& unit) const;
    /// The unit is told to enter a building whose places are all taken, or to bring somebody there.
    bool FindsNoRoom(const CommandExecution& command, const EntityState& unit) const;
    /// Lets a soldier act who is near enough.
    void Follow(Task::Garrison& order, UnitRecord& record, const EntityState& unit);
    /// The same for an engineer. False when that has used him up.
    bool Follow(const Task::RepairStructure& order, UnitRecord& record, const EntityState& engineer);

    /// Those who hold a building come out, with everybody who is in there.
    void Leave(std::span<const EntityKey> selection) { garrisons_.Exit(selection); }
    /// Those come out whom the command sends elsewhere.
    void SendOut(const CommandExecution& command);
    /// Fire has driven a soldier out: he goes back in once nobody attacks around there, unless he has been told more.
    void AwaitEndOfFire(const EntityKey& soldier, GarrisonStructure& structure);

private:
    /// An engineer of the unit's side is on his way to the ruin.
    bool IsBeingRebuilt(const GarrisonStructure& structure, const EntityState& unit) const;
    /// The nearest of those inside whom the unit can fight.
    std::optional<EntityKey> FindDefender(const GarrisonStructure& structure, const EntityState& unit) const;

    const MatchState& state_;
    const UnitGround& ground_;
    OrderBook& book_;
    CombatRules& combat_;
    GarrisonRules& garrisons_;
    CarrierOrders& carriers_;
};

}  // namespace Ordovan::Rules
