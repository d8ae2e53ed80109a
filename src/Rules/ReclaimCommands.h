#pragma once

#include <optional>
#include <vector>

#include "Match/Picture/Snapshots.h"
#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// Carries out the unit ability "Reclaim": each of the selected engineers goes to the nearest wreck that nobody else is
/// sent to, or all stop if all of them had begun.
class ReclaimCommands final : public ICommandHandler {
public:
    explicit ReclaimCommands(MatchRules& rules) : rules_(rules) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;
    /// The vehicle goes where its engineer was to go after his work. What else he was to do takes an engineer, and a
    /// harvester has its own work.
    void PassOrdersOn(const EntityKey& engineer, const EntityKey& vehicle);

private:
    std::vector<EntityState> EngineersOf(const CommandExecution& execution) const;
    /// Those of them who aren't at it yet.
    std::vector<EntityState> FreeEngineersOf(const CommandExecution& execution) const;
    std::optional<WreckSnapshot> FindWreck(const EntityState& engineer) const;

    MatchRules& rules_;
};

}  // namespace Ordovan::Rules
