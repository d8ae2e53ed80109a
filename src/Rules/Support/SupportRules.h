#pragma once

// Who makes units and buildings whole again: medics, repair vehicles and service depots by themselves, and players who
// pay for the repair of a building. Also watches over mines.
//
//     SupportRules support(economy, buildings, combat);
//     router.RegisterHandler(CommandKind::RepairBuilding, support);
//     support.Tick(0.5);

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Match/Picture/SupportSnapshot.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class SupportRules final : public ICommandHandler {
public:
    SupportRules(EconomyRules& economy, const BuildingRules& buildings, CombatRules& combat);

    /// Units that it accepts don't help others: practice targets.
    std::function<bool(const EntityKey& provider)> IsPassive = [](const EntityKey&) { return false; };
    /// The unit that the player of a medic wants healed first, if any.
    std::function<std::optional<EntityKey>(const EntityKey& healer)> PreferredHealTarget = [](const EntityKey&) {
        return std::nullopt;
    };

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    void Tick(double dt);

    /// Everybody who is being healed or repaired, by recipient.
    std::vector<SupportSnapshot> SnapshotSupport() const;

private:
    /// Bought by a player: gives back what was missing then, within a fixed time.
    struct PaidRepair {
        std::int64_t Owner = 0;
        /// Hit points still owed.
        double Remaining = 0;
        /// Hit points a second.
        double Rate = 0;
        double AdvancedAt = 0;
    };
    /// Damaged entities by key, kept up to date while they are helped.
    using Patients = std::vector<EntityState>;
    struct Ward;

    double PriceFor(const EntityState& building) const;
    bool IsFinished(const EntityKey& building) const;

    void AdvancePaidRepairs();
    /// Goes on with a repair. False when it has come to its end.
    bool Advance(const EntityKey& building, PaidRepair& repair, double now);
    Ward FindPatients(const std::vector<EntityState>& entities) const;
    void HelpOthers(const std::vector<EntityState>& entities, double dt);
    void HelpAsUnit(const EntityState& provider, Ward& ward, double dt);
    void HelpAsBuilding(const EntityState& provider, Ward& ward, double dt);
    EntityState* PickInfantry(const EntityState& healer, Patients& infantry);
    /// `rate` is in hit points a second.
    void Help(const EntityState& provider, EntityState& patient, double rate, double dt);
    void TriggerMines(const std::vector<EntityState>& entities);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const BuildingRules& buildings_;
    CombatRules& combat_;
    /// Repairs that players have paid for, by building.
    std::map<EntityKey, PaidRepair> paidRepairs_;
    /// What providers did in the last step, by recipient.
    std::map<EntityKey, SupportSnapshot> help_;
};

}  // namespace Ordovan::Rules
