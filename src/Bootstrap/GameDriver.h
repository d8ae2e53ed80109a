#pragma once

#include <memory>
#include <optional>

#include "Bootstrap/AlertMonitor.h"
#include "Bootstrap/BattleOverlay.h"
#include "Bootstrap/BattleScene.h"
#include "Bootstrap/MatchRequest.h"
#include "Bootstrap/Stage.h"
#include "Input/DesktopActions.h"

namespace Ordovan::Bootstrap {

/// Runs the game, frame by frame: the controls act before it, everything that is shown follows it.
///
///     application.Scene.Root().AddChild("Game").Add<GameDriver>(Stage::Of(application, stored), request);
///     application.Run();
class GameDriver final : public Engine::Component {
public:
    static constexpr int Order = -10;

    /// Throws InvalidOperationError when no map can be found for the request.
    GameDriver(Engine::Node& node, const Stage& stage, MatchRequest request);

    /// The match stands still; the player can look around and give orders.
    void SetPaused(bool paused);
    bool IsPaused() const { return paused_; }

    /// Another one after each match.
    Core::PlayedMatch& Match() { return *match_; }
    const BattleScene& Battle() const { return battle_; }
    const Input::SelectionState& Selection() const { return actions_.Selection; }

    void Update() override;
    void DrawOverlay() override;
    void Destroyed() override { SetPaused(false); }

private:
    void WireInput();
    void BeginMatch();
    void LookAtBase();
    void Present();
    void HandleMatchEnded();
    bool Handle(const Input::DesktopIntent& intent);

    std::optional<Presentation::PlayerSelection> Selected() const;
    /// What lies under the pointer.
    std::optional<Core::EntityKey> Hovered() const;
    /// The clock that never pauses.
    double Now() const { return GetScene().Time().UnscaledNow; }

    Stage stage_;
    MatchRequest request_;
    Input::DesktopActions& actions_;
    BattleScene battle_;
    BattleOverlay overlay_;
    AlertMonitor alerts_;
    std::unique_ptr<Core::PlayedMatch> match_;
    std::shared_ptr<const Core::PlayerPicture> shown_;
    double nextCrystal_ = 0;
    /// When the outcome is told; none while the match goes on.
    std::optional<double> resultAt_;
    bool paused_ = false;
};

}  // namespace Ordovan::Bootstrap
