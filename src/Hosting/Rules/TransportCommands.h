#pragma once

#include "Core/Match/Commands/Commands.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// Carries out "load" and "unload": for transports, and for supply trucks with their decoys.
class TransportCommands final : public Core::ICommandHandler {
public:
    explicit TransportCommands(MatchRules& rules) : rules_(rules) {}

    Core::SafeRefusal Validate(const Core::CommandExecution& execution) override;
    void Commit(const Core::CommandExecution& execution) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
