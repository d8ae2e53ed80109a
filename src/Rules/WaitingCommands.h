#pragma once

#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// What units do by other rules than those of marching and fighting, such as unloading: they can do that, too, after
/// the rest of what they were told.
class WaitingCommands final : public ICommandHandler {
public:
    /// `rule` carries the commands out, at once or when a unit's turn comes.
    WaitingCommands(MatchRules& rules, ICommandHandler& rule) : rules_(rules), rule_(rule) {}

    /// What is in the way now needn't be later: whoever is to wait is judged then.
    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    /// The player is told if it can't be done.
    void CarryOut(const ActorHandle& actor, const CommandRequest& request, const EntityKey& unit);

    MatchRules& rules_;
    ICommandHandler& rule_;
};

}  // namespace Ordovan::Rules
