#pragma once

// A human's seat that a program plays. It looks at nothing but its own picture, now and then, and gives the orders that
// a person would give.

#include <string_view>
#include <vector>

#include "Hosting/Players/HumanSeat.h"

namespace Ordovan::Tools {

class ScriptedPlayer {
public:
    virtual ~ScriptedPlayer() = default;
    ScriptedPlayer(const ScriptedPlayer&) = delete;
    ScriptedPlayer& operator=(const ScriptedPlayer&) = delete;

    /// With every step of the match.
    void Play();

protected:
    /// Looks first after so many seconds, and then again and again after `pause`.
    ScriptedPlayer(Hosting::MatchSession& match, std::int64_t owner, double firstLookAt, double pause);

    /// With each new picture.
    virtual void Act() = 0;

    const Match::PlayerPicture& Picture() const { return *picture_; }
    std::int64_t Owner() const { return seat_.Owner(); }
    int Team() const { return seat_.Team(); }

    int Count(std::string_view building) const;
    std::vector<Match::EntityKey> Own(std::string_view unitType) const;
    /// Whether an enemy's entity, as far as it can be seen or is remembered.
    bool IsEnemy(const Match::ViewEntity& entity) const;
    Match::WorldPosition OwnStart() const { return StartOf(true); }
    Match::WorldPosition EnemyStart() const { return StartOf(false); }

    bool IsShortOfPower() const;
    /// As near to the yard as there is room. False when nothing was placed.
    bool TryBuild(std::string_view building);
    /// Where the fewest are in training, at most `queue`.
    bool TryTrain(std::string_view unit, std::size_t queue);
    void Order(Match::CommandKind kind, Match::CommandPayload payload) { seat_.Submit(kind, std::move(payload)); }
    /// As many as one order takes.
    void Send(Match::CommandKind march, const std::vector<Match::EntityKey>& units, const Match::WorldPosition& place);

private:
    Match::WorldPosition StartOf(bool isOwn) const;

    Hosting::MatchSession& match_;
    Hosting::HumanSeat seat_;
    std::shared_ptr<const Match::PlayerPicture> picture_;
    /// On the match clock.
    double nextLookAt_;
    double pause_;
};

}  // namespace Ordovan::Tools
