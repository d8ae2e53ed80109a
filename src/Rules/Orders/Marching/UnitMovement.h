#pragma once

// Moves every unit where its order sends it, keeps units apart, and lets those give up who don't get through.
// Harvesters and others that move by themselves ask here too.
//
//     movement.Tick(0.1);

#include "Base/Event.h"
#include "Rules/Harvesting/IHarvesterMotion.h"
#include "Rules/Orders/Marching/Escorts.h"
#include "Rules/Orders/Marching/Stopovers.h"
#include "Rules/Orders/Marching/WayFinder.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class UnitMovement final : public IHarvesterMotion {
public:
    UnitMovement(const MatchState& state, const UnitGround& ground, Rules::Navigation& navigation, Crowd& crowd,
                 Footwork& footwork, OrderBook& book, const OrderHooks& hooks);

    void Tick(double dt);
    /// Aircraft stand still as long as it is set.
    bool AirGrounded = false;
    /// A unit has come as near as it gets to where somebody has sent it: no way leads there.
    Event<const EntityState&> ShutOut;

    // For harvesters, and whoever else moves by itself
    bool HasMoveTarget(const EntityKey& unit) const override;
    void RequestMove(const EntityKey& unit, const WorldPosition& target) override;
    void Stop(const EntityKey& unit) override;
    std::optional<WorldPosition> NextPlace(const EntityKey& unit) const override;
    WorldPosition GoOn(const EntityKey& unit) override;
    double StuckSeconds(const EntityKey& unit) const override;
    std::optional<bool> IsReachable(const WorldPosition& from, const WorldPosition& to) const override;
    /// Takes a unit that only waits to `place`, where it goes on waiting for the same.
    void StepAside(const EntityKey& unit, const WorldPosition& place);

private:
    void TakeTurn(UnitRecord& record, double dt);
    void GoOnIfWayOpens(const Walker& walker);
    /// What some tasks ask of the unit wherever it is: to wait, to look for another depot, to keep behind others. False
    /// when that has used it up.
    bool FollowTask(const Walker& walker);
    /// False while it waits for those who are on their way to it.
    bool TryBegin(const Walker& walker);
    /// For a unit that is where it is to do something.
    void DoDeed(const EntityKey& unit);
    void Move(Walker& walker, double dt);
    /// The part of its speed at which the unit marches, so that a group arrives together.
    double PaceOf(const Walker& walker) const;
    void StepToward(Walker& walker, const WorldPosition& corner, double dt);
    /// Enemy soldiers with nothing else to do get out of the way of a harvester at work.
    void WarnSoldiers(const Walker& harvester, double dt);
    /// `place` is the goal, or as near to it as one gets.
    void Arrive(Walker& walker, WorldPosition place);
    /// Looks after a unit that may be stuck.
    void WatchProgress(Walker& walker, double dt);
    void GiveUp(const Walker& walker);
    /// The unit has come as near to its goal as it gets. False when nothing holds it here: neither work, nor the want
    /// of a way.
    bool TryStay(const Walker& walker);

    void SpreadIdleUnits(double dt);
    bool LeadsOntoBridge(const WorldPosition& from, const WorldPosition& to) const;
    /// The unit stands about, and others may push it away.
    bool GivesWay(const EntityKey& unit) const;

    const MatchState& state_;
    const UnitGround& ground_;
    Crowd& crowd_;
    OrderBook& book_;
    const OrderHooks& hooks_;
    Footwork& footwork_;
    Rules::Navigation& navigation_;
    WayFinder ways_;
    Stopovers stopovers_;
    Escorts escorts_;
};

}  // namespace Ordovan::Rules
