#pragma once

#include "Core/Match/Commands/Commands.h"

namespace Ordovan::Core {

struct MatchRules;

/// Hands each "use the ability of these units" to the rule that knows the ability.
class AbilityCommands final : public ICommandHandler {
public:
    explicit AbilityCommands(MatchRules& rules) : rules_(rules) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Core
