#pragma once

#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// Carries out "load" and "unload": for transports, and for supply trucks with their decoys.
class TransportCommands final : public ICommandHandler {
public:
    explicit TransportCommands(MatchRules& rules) : rules_(rules) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Rules
