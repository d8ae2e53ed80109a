#pragma once

// "Use the ability of these units" reaches the rule that knows the ability.
//
//     abilities.Register("Reclaim", reclaiming);
//
// An order that names no ability means what each unit has by nature. The rules then find no name in it either.

#include <map>
#include <vector>

#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

class AbilityCommands final : public ICommandHandler {
public:
    /// `rule` must outlive this.
    void Register(Name ability, ICommandHandler& rule) { rules_[ability] = &rule; }

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    std::vector<ICommandHandler*> RulesFor(const CommandExecution& execution) const;

    std::map<Name, ICommandHandler*> rules_;
};

}  // namespace Ordovan::Rules
