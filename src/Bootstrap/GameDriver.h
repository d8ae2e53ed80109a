#pragma once

#include <memory>
#include <optional>

#include "Bootstrap/BattleScene.h"
#include "Bootstrap/MatchRequest.h"
#include "Input/DesktopActions.h"

namespace Ordovan::Bootstrap {

/// Runs the game, frame by frame: the controls act before it, everything that is shown follows it.
///
///     application.Scene.Root().Add<GameDriver>(application, request);
///     application.Run();
class GameDriver final : public Engine::Component {
public:
    static constexpr int Order = -10;

    /// Throws InvalidOperationError when no map can be found for the request.
    GameDriver(Engine::Node& node, Engine::Application& application, MatchRequest request);

    void Update() override;
    void DrawOverlay() override;

private:
    void BeginMatch();
    void BindMatch();
    std::optional<Presentation::PlayerSelection> Selected() const;
    /// What lies under the pointer.
    std::optional<Core::EntityKey> Hovered() const;
    void DrawDragBox();
    void DrawOutcome();

    Engine::Application& application_;
    MatchRequest request_;
    Engine::StoredSettings stored_;
    Input::DesktopActions& actions_;
    BattleScene battle_;
    std::unique_ptr<Hosting::LocalMatchHost> host_;
    std::unique_ptr<Input::LocalInputCommandSink> commands_;
    std::int64_t boundGeneration_ = 0;
};

}  // namespace Ordovan::Bootstrap
