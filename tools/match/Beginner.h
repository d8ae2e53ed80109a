#pragma once

// Plays like somebody who has just finished the lesson: a barracks, a few soldiers, then a factory and a dozen tanks
// that go for the enemy's base together. No defences, no second refinery. Looks at nothing but their own picture, every
// few seconds, and does one thing at a time.
//
//     Beginner beginner(match, owner);
//     beginner.Play();   // with every step of the match

#include <string_view>
#include <vector>

#include "Hosting/Players/HumanSeat.h"

namespace Ordovan::Tools {

class Beginner {
public:
    Beginner(Hosting::MatchSession& match, std::int64_t owner) : match_(match), seat_(match, owner) {}

    void Play();

private:
    bool TryBuild();
    bool TryTrain();
    void LeadTanks();
    /// The nearest enemy near one of the player's buildings.
    std::optional<Match::WorldPosition> FindIntruder() const;
    std::optional<Match::WorldPosition> FindTarget(const Match::WorldPosition& from) const;
    void Send(const std::vector<Match::EntityKey>& units, const Match::WorldPosition& place);

    bool Owns(std::string_view type) const;
    std::vector<Match::EntityKey> Own(std::string_view unitType) const;

    Hosting::MatchSession& match_;
    Hosting::HumanSeat seat_;
    std::shared_ptr<const Match::PlayerPicture> picture_;
    /// On the match clock.
    double nextLookAt_ = 15;
    bool isAttacking_ = false;
};

}  // namespace Ordovan::Tools
