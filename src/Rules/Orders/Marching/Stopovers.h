#pragma once

// What holds units up where they come through or are sent before the rest: they are repaired or healed, look after
// others, or take a control point. Then they go on.
//
//     stopovers.Follow(tank);              // at its every turn
//     if (!stopovers.TryStop(tank)) ...    // where it has arrived

#include "Rules/Navigation/Navigation.h"
#include "Rules/Orders/Marching/Walker.h"
#include "Rules/Orders/Tasks/OrderHooks.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

class Stopovers {
public:
    Stopovers(const MatchState& state, const UnitGround& ground, Rules::Navigation& navigation, OrderBook& book,
              const OrderHooks& hooks)
        : state_(state), ground_(ground), navigation_(navigation), book_(book), hooks_(hooks) {}

    /// Lets the unit go on that needn't stay any longer, and finds another depot or its patient for who is on the way
    /// there.
    void Follow(const Walker& walker) const;
    /// The unit has arrived, and stays if there is something for it here.
    bool TryStop(const Walker& walker) const;

private:
    /// The unit is to be repaired or healed, and nobody does so where it stands.
    void SeekCare(const Walker& walker, const Task::GetRepaired& repair) const;
    bool IsInCareAt(const WorldPosition& place, EntityState unit) const;
    /// The unit goes to the nearest depot. Where there is none, it goes on, unless it is so hurt that it should stay.
    void SeekDepot(const Walker& walker) const;
    /// A medic or repair vehicle that was sent to somebody goes after them.
    void FollowPatient(const Walker& walker) const;
    std::optional<UnitTask> TaskHere(const Walker& walker) const;

    const MatchState& state_;
    const UnitGround& ground_;
    Rules::Navigation& navigation_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
