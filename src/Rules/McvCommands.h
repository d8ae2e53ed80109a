#pragma once

#include <optional>

#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// Carries out the unit ability "DeployMcv": a construction vehicle unfolds into a yard where it is, also on its way.
/// Where there is no room, it first drives a few steps.
class McvCommands final : public ICommandHandler {
public:
    explicit McvCommands(MatchRules& rules) : rules_(rules) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    /// The first of the selected construction vehicles.
    std::optional<EntityState> TryPick(const CommandExecution& execution) const;
    /// Where the vehicle is, or the nearest place with room for a yard.
    std::optional<WorldPosition> FindSite(const EntityState& vehicle) const;

    MatchRules& rules_;
};

}  // namespace Ordovan::Rules
