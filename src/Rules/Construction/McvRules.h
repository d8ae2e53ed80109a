#pragma once

// A construction vehicle unfolds into a yard where it stands: the unit ability "DeployMcv".
//
//     McvRules mcv(buildings, [&](const EntityKey& unit) { return orders.HasMoveTarget(unit); });
//     if (mcv.Validate(execution) == SafeRefusal::None) mcv.Commit(execution);

#include <functional>
#include <optional>

#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class McvRules final : public ICommandHandler {
public:
    using MovingTest = std::function<bool(const EntityKey& unit)>;

    explicit McvRules(BuildingRules& buildings, MovingTest isMoving = {});

    /// Whether a vehicle of `owner` may unfold at this place.
    SafeRefusal CheckSite(std::int64_t owner, const WorldPosition& position) const;

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    /// The first of the selected construction vehicles.
    std::optional<EntityState> TryPick(const CommandExecution& execution) const;

    BuildingRules& buildings_;
    MovingTest isMoving_;
};

}  // namespace Ordovan::Rules
