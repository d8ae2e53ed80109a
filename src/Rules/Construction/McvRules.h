#pragma once

// A construction vehicle unfolds into a yard where it is, also on its way: the unit ability "DeployMcv". Where there is
// no room, it first drives a few steps.
//
//     McvRules mcv(buildings, [&](const EntityKey& unit) { removals.ForgetUnit(unit); });
//     mcv.CanReach = [&](const WorldPosition& from, const WorldPosition& to) { ... };
//     mcv.UnfoldAt = [&](const CommandExecution& order, const EntityKey& vehicle, const WorldPosition& place) { ... };
//     if (mcv.Validate(execution) == SafeRefusal::None) mcv.Commit(execution);

#include <functional>
#include <optional>

#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class McvRules final : public ICommandHandler {
public:
    /// `forget` is told which vehicle is gone.
    explicit McvRules(
        BuildingRules& buildings, std::function<void(const EntityKey& vehicle)> forget = [](const EntityKey&) {});

    std::function<bool(const WorldPosition& from, const WorldPosition& to)> CanReach = [](const auto&, const auto&) {
        return false;
    };
    /// Sends the vehicle there, to carry out the order then.
    std::function<void(const CommandExecution& order, const EntityKey& vehicle, const WorldPosition& place)> UnfoldAt;

    /// Whether a vehicle of `owner` may unfold at this place.
    SafeRefusal CheckSite(std::int64_t owner, const WorldPosition& position) const;

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

private:
    /// The first of the selected construction vehicles.
    std::optional<EntityState> TryPick(const CommandExecution& execution) const;
    /// Where the vehicle is, or the nearest place with room for a yard.
    std::optional<WorldPosition> FindSite(const EntityState& vehicle) const;

    BuildingRules& buildings_;
    std::function<void(const EntityKey& vehicle)> forget_;
};

}  // namespace Ordovan::Rules
