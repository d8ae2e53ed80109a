#pragma once

// A construction vehicle becomes a yard.
//
//     McvRules mcv(buildings, [&](const EntityKey& unit) { removals.ForgetUnit(unit); });
//     if (mcv.CheckSite(vehicle.Owner, vehicle.Position) == SafeRefusal::None) mcv.Unfold(vehicle);

#include <functional>

#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class McvRules {
public:
    /// `forget` is told which vehicle is gone.
    explicit McvRules(
        BuildingRules& buildings, std::function<void(const EntityKey& vehicle)> forget = [](const EntityKey&) {});

    /// Whether a vehicle of `owner` may unfold at this place.
    SafeRefusal CheckSite(std::int64_t owner, const WorldPosition& position) const;

    /// Only where it may.
    EntityKey Unfold(const EntityState& vehicle);

private:
    BuildingRules& buildings_;
    std::function<void(const EntityKey& vehicle)> forget_;
};

}  // namespace Ordovan::Rules
