#pragma once

// Where fighters go to be able to fire: nearer to an enemy, away from one who is too near, or through what stands
// between.
//
//     if (!approach.BackOff(record, howitzer, enemy)) {
//         approach.SendTo(record, howitzer.Entity, enemy);
//     }

#include <optional>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {

using namespace Match;

class Approach {
public:
    Approach(const MatchState& state, const UnitGround& ground, const OrderBook& book)
        : state_(state), ground_(ground), book_(book) {}

    /// As near to the place as the unit gets.
    WorldPosition NearestTo(const WorldPosition& place, const EntityState& unit) const;
    /// Where an enemy will be at the next look: dogs would never catch whoever runs away from them.
    WorldPosition NextPlaceOf(const EntityState& enemy) const;
    /// The building that shuts off where the unit is sent.
    std::optional<EntityState> FindBarrier(const EntityState& unit, const UnitRecord& record) const;

    void SendTo(UnitRecord& record, const EntityState& unit, const WorldPosition& place) const;
    /// False when the target is far enough away for the weapon.
    bool BackOff(UnitRecord& record, const Shooter& shooter, const WorldPosition& target) const;

private:
    const MatchState& state_;
    const UnitGround& ground_;
    const OrderBook& book_;
};

}  // namespace Ordovan::Rules
