#pragma once

// Moves every unit where its order sends it, keeps units apart, and lets those give up who don't get through.
// Harvesters and others that move by themselves ask here too.
//
//     movement.Tick(0.1);

#include "Base/Event.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Orders/Marching/WayFinder.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class UnitMovement final : public IHarvesterMotion {
public:
    UnitMovement(MatchAuthority& authority, const UnitGround& ground, Rules::Navigation& navigation, Crowd& crowd,
                 Footwork& footwork, OrderBook& book, const OrderHooks& hooks);

    void Tick(double dt);
    /// Aircraft stand still as long as it is set.
    bool AirGrounded = false;
    /// A unit gives up what somebody has told it, since no way leads to where it could do so.
    Event<const EntityState&> ShutOut;

    // For harvesters, and whoever else moves by itself
    bool HasMoveTarget(const EntityKey& unit) const override;
    void RequestMove(const EntityKey& unit, const WorldPosition& target) override;
    void Stop(const EntityKey& unit) override { book_.End(unit); }
    double StuckSeconds(const EntityKey& unit) const override;
    std::optional<bool> IsReachable(const WorldPosition& from, const WorldPosition& to) const override;

private:
    /// A unit at its turn.
    struct Walker {
        UnitRecord& Record;
        EntityState Unit;
        const UnitDefinition& Definition;
        Hull Body;
    };

    void TakeTurn(UnitRecord& record, double dt, double now);
    void Move(Walker& walker, double dt, double now);
    void StepToward(Walker& walker, const WorldPosition& corner, double dt);
    void Arrive(Walker& walker);
    /// Looks after a unit that may be stuck.
    void WatchProgress(Walker& walker, double dt, double now);
    void GiveUp(const Walker& walker, double now);

    void SpreadIdleUnits(double dt);
    bool LeadsOntoBridge(const WorldPosition& from, const WorldPosition& to) const;
    bool IsIdle(const EntityState& unit) const;

    MatchAuthority& authority_;
    const UnitGround& ground_;
    Crowd& crowd_;
    OrderBook& book_;
    const OrderHooks& hooks_;
    Footwork& footwork_;
    Rules::Navigation& navigation_;
    WayFinder ways_;
};

}  // namespace Ordovan::Rules
