#pragma once

// Repairs of buildings that players pay for. Each gives back what was missing then, within a fixed time.
//
//     PaidRepairs repairs(economy, buildings);
//     router.RegisterHandler(CommandKind::RepairBuilding, repairs);
//     repairs.Tick();

#include <map>
#include <vector>

#include "Match/Picture/SupportSnapshot.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class PaidRepairs final : public ICommandHandler {
public:
    PaidRepairs(EconomyRules& economy, const BuildingRules& buildings)
        : authority_(economy.Authority()), economy_(economy), buildings_(buildings) {}

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    void Tick();

    /// All that are under way, by building.
    std::vector<SupportSnapshot> Snapshot() const;

private:
    struct Repair {
        std::int64_t Owner = 0;
        /// Hit points still owed.
        double Remaining = 0;
        /// Hit points a second.
        double Rate = 0;
        double AdvancedAt = 0;
    };

    double PriceFor(const EntityState& building) const;
    /// Goes on with a repair. False when it has come to its end.
    bool Advance(const EntityKey& building, Repair& repair, double now);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const BuildingRules& buildings_;
    std::map<EntityKey, Repair> repairs_;
};

}  // namespace Ordovan::Rules
