#pragma once

// Where the army fights. Those at home meet whoever comes near a building. Once there are enough of them, they set out
// in a wave, each time from another side; before that, a few raid the enemy now and then.

#include <vector>

#include "Commanders/Army/AttackWave.h"
#include "Commanders/Army/ChargeWatch.h"
#include "Commanders/Army/Demolition.h"
#include "Commanders/Army/Posts.h"
#include "Commanders/Army/Search.h"
#include "Commanders/Army/TruckDisposal.h"

namespace Ordovan::Commanders {

class ArmyNode {
public:
    /// Whether a wave has set out to attack.
    bool Tick(AiBlackboard& board);

private:
    /// Those at home do what the base needs. Whoever has nothing to do is left in `units`. False while nobody may
    /// leave.
    bool GuardHome(AiBlackboard& board, std::vector<EntityState>& units);
    /// Scouts, raiders or a wave, as it is time for. Whether a wave has set out to attack.
    bool SendOut(AiBlackboard& board, std::vector<EntityState>& units);
    std::vector<EntityState> ThoseAtHome(const AiBlackboard& board) const;
    /// The waves turn back when those at home are too weak, unless they are nearer to the enemy.
    void CallHome(const AiBlackboard& board);
    /// Takes those who stay because of aircraft out of `units`.
    static void LeaveAirGuard(const AiBlackboard& board, std::vector<EntityState>& units);
    /// Those who meet the intruder are taken out of `units`. False when the others have to stay. `defence` is what they
    /// and the reserve are worth in a fight.
    bool Defend(AiBlackboard& board, std::vector<EntityState>& units, double defence);
    /// Those who shoot down what an enemy builds on the way to the base are taken out of `units`. Else towers and
    /// barracks would soon stand before it.
    void RazeOutpost(AiBlackboard& board, std::vector<EntityState>& units);
    /// Whoever only builds, or saves for a strike, and has hardly anybody to guard it, doesn't get the time for it.
    bool TryOverrun(AiBlackboard& board, std::vector<EntityState> units);
    /// Sends one scout after the other.
    void Scout(const AiBlackboard& board, std::vector<EntityState>& units);
    /// Sends the fastest.
    void Raid(const AiBlackboard& board, std::vector<EntityState> units);
    void SetOut(const AiBlackboard& board, const std::vector<EntityState>& units, AttackWave::Purpose purpose);

    std::vector<AttackWave> waves_;
    Posts posts_;
    Search search_;
    ChargeWatch charge_;
    Demolition demolition_;
    TruckDisposal trucks_;
    std::size_t departures_ = 0;
    std::size_t scouts_ = 0;
    /// On the match clock.
    double nextDepartureAt_ = 0;
    double nextScoutAt_ = 0;
    double nextDefenceAt_ = 0;
    double nextRazeAt_ = 0;
};

}  // namespace Ordovan::Commanders
