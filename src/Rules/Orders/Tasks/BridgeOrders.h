#pragma once

// How units shoot bridges down, and engineers rebuild them.

#include <optional>
#include <span>

#include "Match/Ground/UnitGround.h"
#include "Rules/Battlefield/Structures/BridgeRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {

using namespace Match;

class BridgeOrders {
public:
    BridgeOrders(const MatchState& state, const UnitGround& ground, OrderBook& book, CombatRules& combat,
                 BridgeRules& bridges)
        : state_(state), ground_(ground), book_(book), combat_(combat), bridges_(bridges) {}

    bool IsOnBridge(const WorldPosition& place) const { return bridges_.IsOnDeck(place); }

    /// What the unit does to shoot the bridge down; none where there is none, and for who can't.
    std::optional<UnitOrder> TryAttack(const CommandExecution& command, const EntityState& unit) const;
    /// The bridge there, if it has fallen, else null.
    Bridge* FindFallen(const WorldPosition& place) const;
    /// The order to rebuild it; none for who can't.
    std::optional<UnitOrder> TryRepair(Bridge& bridge, const EntityState& unit) const;
    /// Lets an engineer act who is near enough. False when that has used him up.
    bool Follow(const Task::RepairBridge& order, UnitRecord& record, const EntityState& engineer);

private:
    WorldPosition MiddleOf(std::span<const EntityKey> group) const;
    /// Those of a team who march around by another bridge needn't once their engineer has rebuilt this one. An enemy's
    /// engineer turns nobody back.
    void LookForShorterWays(int team);

    const MatchState& state_;
    const UnitGround& ground_;
    OrderBook& book_;
    CombatRules& combat_;
    BridgeRules& bridges_;
};

}  // namespace Ordovan::Rules
