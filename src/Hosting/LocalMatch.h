#pragma once

// The match that is played at this machine. It runs from the moment it is made.
//
//     LocalMatch match({.Blueprint = map, .Roster = {{1001, 1, ActorNamespace::Human}, {2001, 2,
//     ActorNamespace::Ai}}}); match.Advance(secondsSinceLastFrame);

#include <memory>
#include <optional>
#include <vector>

#include "Core/Profile/LocalMatchResult.h"
#include "Core/View/PlayedMatch.h"
#include "Hosting/MatchSession.h"
#include "Hosting/Players/PlayerPictures.h"

namespace Ordovan::Hosting {

class LocalMatch final : public Core::PlayedMatch {
public:
    /// Without a HumanOwner, the setup's only human plays. Throws ArgumentError when map, players and options don't go
    /// together, and InvalidOperationError when the map has no room for a base: try another one then.
    explicit LocalMatch(Core::MatchSetup setup);

    std::shared_ptr<const Core::MapBlueprint> Map() const override { return setup_.Blueprint; }
    /// Plays only a part of a long frame: see MatchOptions.
    void Advance(double seconds) override;
    std::shared_ptr<const Core::PlayerPicture> Picture() const override { return pictures_.Last(); }

    Core::CommandResult Submit(Core::CommandKind kind, Core::CommandPayload payload) override;
    Core::SafeRefusal CheckPlacement(std::string_view buildingType, Core::CellCoordinate cell) const override;
    void Forfeit() override;

    void BeginSteering(const Core::EntityKey& unit) override;
    void EndSteering() override;
    void Steer(const Core::PossessionInput& input) override;
    void UseSteeredAbility() override;

    Core::TrainingLesson* Lesson() override { return session_.Lesson(); }
    Core::SandboxTools* Sandbox() override { return session_.Sandbox(); }

    /// None for lessons, sandboxes and matches that broke down or go on.
    std::optional<Core::LocalMatchResult> TryCreateAwardResult(std::int64_t utcDay) const override;
    /// For whoever runs the match; players see its pictures.
    const Core::MatchRules& Rules() const { return session_.Rules(); }

private:
    void RaiseEvents();

    Core::MatchSetup setup_;
    MatchSession session_;
    PlayerPictures pictures_;
    std::int64_t lastSequence_ = 0;
    std::vector<Core::PossessionRefusal> steeringRefusals_;
};

}  // namespace Ordovan::Hosting
