#pragma once

// Moves every unit where its order sends it: asks for a way, follows it, keeps apart from others, and gives up when
// there is no getting through. Also for other rules that move units.

#include "Core/Economy/HarvesterRules.h"
#include "Core/Match/MatchAuthority.h"
#include "Core/Navigation/SpatialIndex.h"
#include "Hosting/Orders/OrderBook.h"
#include "Hosting/Orders/OrderHooks.h"

namespace Ordovan::Hosting {

class UnitMovement final : public IHarvesterMotion {
public:
    UnitMovement(MatchAuthority& authority, const OccupancyGrid& grid, Core::Navigation& navigation, OrderBook& book,
                 const OrderHooks& hooks);

    void Tick(double dt);

    /// Aircraft stand still while it is set.
    bool AirGrounded = false;

    // For harvesters, and whoever else moves by itself
    bool HasMoveTarget(const EntityKey& unit) const override;
    void RequestMove(const EntityKey& unit, const WorldPosition& target) override;
    void Stop(const EntityKey& unit) override;
    double StuckSeconds(const EntityKey& unit) const override;
    std::optional<bool> IsReachable(const WorldPosition& from, const WorldPosition& to) const override;

private:
    MatchAuthority& authority_;
    const OccupancyGrid& grid_;
    Core::Navigation& navigation_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Hosting
