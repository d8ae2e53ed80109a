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
        /// A short look: whoever is not stopped leaves again soon.
        Raid
    };

    AttackWave(const AiBlackboard& board, const std::vector<EntityState>& units, Approach approach, Purpose purpose);

    /// Leads them on. False when the wave is over: nobody is left, or the rest goes home.
    bool Tick(AiBlackboard& board);
    bool Has(const EntityState& unit) const;

private:
    std::optional<WorldPosition> Target(const AiBlackboard& board, const std::vector<EntityState>& units);
    /// Where the enemy was thought to be, and nothing is.
    std::optional<WorldPosition> deserted_;
    int looked_ = 0;
    double lookUntil_ = 0;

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
