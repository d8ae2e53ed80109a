#pragma once

// Players take down a building of their own and get half of its price back. Whoever keeps something for a building,
// such as its production queue, drops it when the building is gone.

#include "Definitions/BuildingDefinitions.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class SellRules final : public ICommandHandler {
public:
    SellRules(EconomyRules& economy, BuildingRules& buildings) : economy_(economy), buildings_(buildings) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    /// What is sold, as its owner's faction builds it; null for what can't be sold.
    const BuildingDefinition* TryGetSold(const CommandExecution& execution) const;

    EconomyRules& economy_;
    BuildingRules& buildings_;
};

}  // namespace Ordovan::Rules
