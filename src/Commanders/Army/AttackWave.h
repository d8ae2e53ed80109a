#pragma once

// Some of a commander's units on their way to the enemy. They gather beside the straight road, attack together, and go
// home when they have no hope.
//
//     AttackWave wave(board, units, Approach::Left, AttackWave::Purpose::Attack);
//     while (wave.Tick(board)) { ... }    // a decision later

#include <cstdint>
#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

/// From which side the enemy is attacked, as seen on the way there.
enum class Approach { Straight, Left, Right };

class AttackWave {
public:
    enum class Purpose {
        Attack,
        /// Whoever is not stopped leaves again soon.
        Raid,
        /// Only to see what the enemy builds: nobody stops to fight.
        Look
    };

    AttackWave(const AiBlackboard& board, const std::vector<EntityState>& units, Approach approach, Purpose purpose);

    /// Leads them on. False when the wave is over: nobody is left, or the rest goes home.
    bool Tick(AiBlackboard& board);
    bool Has(const EntityState& unit) const;
    /// Than to the enemy.
    bool IsNearerTo(const AiBlackboard& board, const WorldPosition& place) const;

private:
    std::vector<EntityState> Living(const AiBlackboard& board) const;
    bool HasGathered(const std::vector<EntityState>& units, double now) const;
    bool ShouldGoHome(const AiBlackboard& board, const std::vector<EntityState>& units) const;

    std::vector<std::int64_t> units_;
    Purpose purpose_;
    WorldPosition gatheringPlace_;
    /// On the match clock; who has not arrived by then has to catch up.
    double attacksBy_;
    /// None while they gather.
    std::optional<double> attackedAt_;
    double nextOrderAt_ = 0;
};

}  // namespace Ordovan::Commanders
