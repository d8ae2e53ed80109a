#pragma once

// Carries out what players tell their units. A command for many units skips those that can't obey and serves the rest.

#include <optional>
#include <span>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Orders/Briefing.h"
#include "Rules/Orders/Muster.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class OrderCommands final : public ICommandHandler {
public:
    OrderCommands(const MatchState& state, const UnitGround& ground, const CombatRules& combat, OrderBook& book,
                  const OrderHooks& hooks)
        : state_(state),
          ground_(ground),
          combat_(combat),
          book_(book),
          hooks_(hooks),
          muster_(state, ground, hooks),
          briefing_(state, ground, combat, book, hooks) {}

    /// Refuses only what nobody of them could do.
    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// Sends one unit alone, such as a new one to its place at the rally point. It fights on its way if it can; an
    /// engineer takes over what stands at the rally point itself, and soldiers hold it.
    void SendTo(const EntityKey& unit, const WorldPosition& place,
                const std::optional<WorldPosition>& rallyPoint = std::nullopt);

private:
    /// As many as one order can send were sent somewhere a moment ago: there may be more of them.
    struct March {
        std::int64_t Owner = 0;
        CommandKind Kind{};
        bool IsAfterRest = false;
        WorldPosition Place{};
        double SentAt = 0;
        std::shared_ptr<Rules::Company> Company{};
    };

    /// An army too large for one selection is sent by several orders, one soon after the other, and yet is one.
    std::shared_ptr<Company> FormCompany(const std::vector<Member>& group, const CommandExecution& execution);
    bool CanObey(const Member& member, const CommandExecution& execution) const;
    bool FindsNoRoom(const Member& member, const CommandExecution& execution) const;
    /// They are sent to where their side has a building: whoever is there first helps, and waits for nobody.
    bool IsForDefence(const CommandExecution& execution) const;

    void Leave(std::span<const EntityKey> selection);
    void SetStance(const CommandExecution& execution);
    /// Soldiers come out of their buildings, and trucks pack up, when they are to go somewhere.
    void GetReady(const CommandExecution& execution);

    const MatchState& state_;
    const UnitGround& ground_;
    const CombatRules& combat_;
    OrderBook& book_;
    const OrderHooks& hooks_;
    Muster muster_;
    Briefing briefing_;
    std::vector<March> marches_;
};

}  // namespace Ordovan::Rules
