#pragma once

#include "Core/Match/Commands/Commands.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// Hands each "use the ability of these units" to the rule that knows the ability.
class AbilityCommands final : public Core::ICommandHandler {
public:
    explicit AbilityCommands(MatchRules& rules) : rules_(rules) {}

    Core::SafeRefusal Validate(const Core::CommandExecution& execution) override;
    void Commit(const Core::CommandExecution& execution) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
