#pragma once

// Carries out what players tell their units. A command for many units skips those that can't obey and serves the rest.

#include <optional>
#include <span>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class OrderCommands final : public ICommandHandler {
public:
    OrderCommands(MatchAuthority& authority, const UnitGround& ground, const CombatRules& combat, OrderBook& book,
                  const OrderHooks& hooks)
        : authority_(authority), ground_(ground), combat_(combat), book_(book), hooks_(hooks) {}

    /// Refused only when none of the units can ever obey.
    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// Sends one unit alone, such as a new one to its rally point.
    void SendTo(const EntityKey& unit, const WorldPosition& place);

private:
    /// A unit that obeys.
    struct Member {
        EntityState Unit;
        const UnitDefinition& Definition;
        Hull Body;
        /// The unit's own place in the group, and where its player is shown that it goes.
        WorldPosition Goal{};
        WorldPosition Shown{};
    };

    /// Why the unit can't obey, if so.
    SafeRefusal Check(const Member& member, const CommandExecution& execution) const;
    /// Whoever finds nothing to do there still goes to the place. To a building in the fog, only who can attack or take
    /// one.
    bool GoesAnyway(const Member& member, const CommandExecution& execution) const;
    /// Whom the command is to attack; the default key for nobody.
    EntityKey PreyOf(const CommandExecution& execution) const;
    std::optional<Member> TryMember(const EntityKey& unit) const;
    std::vector<Member> MembersOf(std::span<const EntityKey> selection) const;
    /// Gives each its place around `center`, and answers where they meet; on the ground, only what hangs together with
    /// that will do.
    WorldPosition Gather(std::span<Member> group, const WorldPosition& center) const;

    void Leave(std::span<const EntityKey> selection);
    /// False when there is nothing for it to do at a structure.
    bool TrySendToStructure(const Member& member, const CommandExecution& execution);
    void Move(const Member& member, const CommandExecution& execution, const WorldPosition& groupGoal,
              const EntityKey& prey);
    void QueueMove(const Member& member, const WorldPosition& groupGoal);
    /// Each unit has a direction of its own.
    void Scatter(Member member);
    void Attack(const Member& member, const EntityKey& target);
    /// Ends its attack on somebody, also while it is still on its way there.
    void Spare(const Member& member, const EntityKey& target);
    void Stop(const Member& member);
    /// Gives the unit an order, in place of what it was doing.
    void Send(const Member& member, UnitOrder order);

    MatchAuthority& authority_;
    const UnitGround& ground_;
    const CombatRules& combat_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
