#pragma once

// Carries out what players tell their units. A command for many units skips those that can't obey and serves the rest.

#include "Core/Combat/CombatRules.h"
#include "Hosting/Orders/OrderBook.h"
#include "Hosting/Orders/OrderHooks.h"

namespace Ordovan::Hosting {

class UnitMovement;

/// For Move, AttackMove, AttackTarget, Stop, Scatter, QueueMove, SetStance and ReverseMove.
class OrderCommands final : public ICommandHandler {
public:
    /// Between two units of a group that has arrived.
    static constexpr double FormationSpacing = 6;
    static constexpr double ScatterDistance = 12;

    OrderCommands(MatchAuthority& authority, const CombatRules& combat, UnitMovement& movement, OrderBook& book,
                  const OrderHooks& hooks)
        : authority_(authority), combat_(combat), movement_(movement), book_(book), hooks_(hooks) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// One unit alone, such as a new one to its rally point.
    void SendTo(const EntityKey& unit, const WorldPosition& place);

private:
    MatchAuthority& authority_;
    const CombatRules& combat_;
    UnitMovement& movement_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Hosting
