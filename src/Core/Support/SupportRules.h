#pragma once

// Who makes units and buildings whole again: medics, repair vehicles and service depots by themselves, and players who
// pay for the repair of a building. Also watches over mines.
//
//     SupportRules support(economy, combat);
//     router.RegisterHandler(CommandKind::RepairBuilding, support);
//     support.Tick(0.5);

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Base/Faults.h"
#include "Core/Economy/EconomyRules.h"
#include "Core/Support/IMineTrigger.h"
#include "Core/Support/SupportSnapshot.h"

namespace Ordovan::Core {

class SupportRules final : public ICommandHandler {
public:
    SupportRules(EconomyRules& economy, IMineTrigger& mines);

    /// Units that it accepts don't help others: practice targets.
    std::function<bool(const EntityKey& provider)> IsPassive;
    /// The unit that the player of a medic wants healed first, if any.
    std::function<std::optional<EntityKey>(const EntityKey& healer)> PreferredHealTarget;

    /// What the repair of a building costs whose definition costs `cost`; 0 when nothing is broken.
    static double RepairPrice(double cost, const EntityState& building);

    SafeRefusal Validate(const CommandExecution& execution) override;
    /// Throws InvalidOperationError when something changed since Validate.
    void Commit(const CommandExecution& execution) override;

    void Tick(double dt);

    /// By recipient.
    std::vector<SupportSnapshot> SnapshotSupport() const;

    void Invalidate();

private:
    MatchBinding match_;
    EconomyRules& economy_;
    IMineTrigger& mines_;
    Faults faults_{"OV Support"};
};

}  // namespace Ordovan::Core
