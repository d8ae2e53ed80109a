#pragma once

// Plays like somebody who has just finished the lesson: a barracks, a few soldiers, then a factory and a dozen tanks
// that go for the enemy's base together. No defences, no second refinery.
//
//     Beginner beginner(match, owner);
//     beginner.Play();   // with every step of the match

#include "ScriptedPlayer.h"

namespace Ordovan::Tools {

class Beginner final : public ScriptedPlayer {
public:
    Beginner(Hosting::MatchSession& match, std::int64_t owner);

private:
    void Act() override;
    bool BuildsUp();
    void LeadTanks();
    /// The nearest enemy near one of the player's buildings.
    std::optional<Match::WorldPosition> FindIntruder() const;
    Match::WorldPosition FindTarget(const Match::WorldPosition& from) const;

    bool isAttacking_ = false;
};

}  // namespace Ordovan::Tools
