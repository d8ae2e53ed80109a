#pragma once

// Keeps those who can't fight behind the fighters whom they accompany, near who needs them and out of enemies' reach.
//
//     escorts.Follow(medic);

#include "Rules/Orders/Marching/Crowd.h"
#include "Rules/Orders/Marching/Walker.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

/// The unit is hurt, and the other one heals soldiers or repairs vehicles.
bool NeedsHelpOf(const EntityState& unit, const UnitDefinition& helper);

class Escorts {
public:
    Escorts(const MatchState& state, const UnitGround& ground, const Crowd& crowd, OrderBook& book,
            const OrderHooks& hooks)
        : state_(state), ground_(ground), crowd_(crowd), book_(book), hooks_(hooks) {}

    /// For a unit with an Escort task: tells it where to go now, or that it is done.
    void Follow(const Walker& walker) const;

private:
    /// Whom it stays behind; none when nobody of them fights any more.
    std::optional<EntityState> FindFighter(const Walker& walker) const;
    /// How far the unit is out of the reach of all enemies whom its side sees.
    double GapToEnemies(const EntityState& unit) const;

    const MatchState& state_;
    const UnitGround& ground_;
    const Crowd& crowd_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
