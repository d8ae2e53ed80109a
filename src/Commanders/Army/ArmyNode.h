#pragma once

// Where the army fights. Those at home meet whoever comes near a building. Once there are enough of them, they set out
// in a wave, each time from another side; before that, a few raid the enemy now and then.

#include <vector>

#include "Commanders/Army/AttackWave.h"

namespace Ordovan::Commanders {

class ArmyNode {
public:
    /// Whether a wave has set out to attack.
    bool Tick(AiBlackboard& board);

private:
    std::vector<EntityState> ThoseAtHome(const AiBlackboard& board) const;
    void Defend(AiBlackboard& board, const std::vector<EntityState>& units);
    /// Sends the fastest.
    void Raid(const AiBlackboard& board, std::vector<EntityState> units);
    void SetOut(const AiBlackboard& board, const std::vector<EntityState>& units, AttackWave::Purpose purpose);

    std::vector<AttackWave> waves_;
    std::size_t departures_ = 0;
    /// On the match clock.
    double nextDepartureAt_ = 0;
    double nextDefenceAt_ = 0;
};

}  // namespace Ordovan::Commanders
