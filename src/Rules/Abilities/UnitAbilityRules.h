#pragma once

// Some units can be faster for a few seconds: infantry sprints, and harvesters flee home.
//
//     orders.Hooks.SpeedMultiplier = [&](const EntityKey& unit) { return abilities.SpeedMultiplier(unit); };

#include <map>
#include <vector>

#include "Match/Picture/Snapshots.h"
#include "Rules/Harvesting/HarvesterRules.h"

namespace Ordovan::Rules {

using namespace Match;

class UnitAbilityRules final : public ICommandHandler {
public:
    UnitAbilityRules(MatchAuthority& authority, HarvesterRules& harvesters);

    // When no ability is named, each unit does what it can. Those that are not ready are left out

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// What the unit's speed is multiplied by: 1 for who just walks.
    double SpeedMultiplier(const EntityKey& unit) const;
    void Tick();

    /// Units that use their ability or can't use it yet, by id.
    std::vector<UnitAbilitySnapshot> Snapshot() const;

private:
    bool IsReady(const EntityKey& unit) const;

    MatchAuthority& authority_;
    HarvesterRules& harvesters_;
    std::map<EntityKey, UnitAbilitySnapshot> used_;
};

}  // namespace Ordovan::Rules
