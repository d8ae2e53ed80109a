#pragma once

// A construction vehicle unfolds into a yard where it stands: the unit ability "DeployMcv".
//
//     McvRules mcv(buildings, [&](const EntityKey& unit) { return orders.HasMoveTarget(unit); });
//     if (mcv.Validate(execution) == SafeRefusal::None) mcv.Commit(execution);

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>

#include "Base/Faults.h"
#include "Core/Economy/BuildingRules.h"

namespace Ordovan::Core {

class McvRules {
public:
    using MovingTest = std::function<bool(const EntityKey& unit)>;

    explicit McvRules(BuildingRules& buildings, MovingTest isMoving = {});

    static bool IsDeployAbility(std::string_view ability) { return ability == "DeployMcv"; }

    /// Whether a vehicle of `owner` may unfold at this place.
    SafeRefusal CheckSite(std::int64_t owner, const WorldPosition& position) const;

    SafeRefusal Validate(const CommandExecution& execution);
    /// The new yard; none when the order is refused. The vehicle is never lost without a yard: when none can be built,
    /// it stands again, under a new key.
    std::optional<EntityKey> Commit(const CommandExecution& execution);

    std::int64_t Deployed() const { return deployed_; }
    std::int64_t DeployFaults() const { return faults_.Count(); }

private:
    /// The first of the selected construction vehicles.
    std::optional<EntityState> TryPick(const CommandExecution& execution) const;
    /// A yard as healthy as the vehicle was.
    std::optional<EntityKey> TryUnfold(const EntityState& vehicle);

    BuildingRules& buildings_;
    MovingTest isMoving_;
    std::int64_t deployed_ = 0;
    Faults faults_{"OV Mcv"};
};

}  // namespace Ordovan::Core
