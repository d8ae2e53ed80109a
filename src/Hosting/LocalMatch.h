#pragma once

// The match that is played at this machine. It runs from the moment it is made.
//
//     LocalMatch match({.Blueprint = map, .Roster = roster});
//     match.Advance(secondsSinceLastFrame);

#include <memory>
#include <optional>
#include <utility>

#include "Hosting/Players/HumanSeat.h"
#include "Match/PlayedMatch.h"
#include "Match/Progress/LocalMatchResult.h"

namespace Ordovan::Hosting {

class LocalMatch final : public Match::PlayedMatch {
public:
    /// Without a HumanOwner, the setup's only human plays. Throws ArgumentError when map, players and options don't go
    /// together, and InvalidOperationError when the map has no room for a base: try another one then.
    explicit LocalMatch(Rules::MatchSetup setup);

    std::shared_ptr<const Match::MapBlueprint> Map() const override { return Rules().Setup.Blueprint; }
    /// Plays only a part of a long frame: see MatchOptions.
    void Advance(double seconds) override;
    std::shared_ptr<const Match::PlayerPicture> Picture() const override { return player_.LastPicture(); }

    Match::CommandResult Submit(Match::CommandKind kind, Match::CommandPayload payload) override {
        return player_.Submit(kind, std::move(payload));
    }
    void Forfeit() override { session_.Referee().Forfeit(player_.Team()); }

    void BeginSteering(const Match::EntityKey& unit) override { player_.BeginSteering(unit); }
    void EndSteering() override { player_.EndSteering(); }
    void Steer(const Match::PossessionInput& input) override { player_.Steer(input); }
    void UseSteeredAbility() override { player_.UseSteeredAbility(); }

    Match::TrainingLesson* Lesson() override { return session_.Lesson(); }
    Match::SandboxTools* Sandbox() override { return session_.Sandbox(); }

    /// None for lessons, sandboxes and matches that go on.
    std::optional<Match::LocalMatchResult> TryCreateAwardResult(std::int64_t utcDay) const override;
    std::optional<Match::BlitzReplayMetadata> CaptureBlitzReplay() const override;
    /// For whoever runs the match; players see its pictures.
    const Rules::MatchRules& Rules() const { return session_.Rules(); }

private:
    void RaiseEvents();

    MatchSession session_;
    HumanSeat player_;
};

}  // namespace Ordovan::Hosting
