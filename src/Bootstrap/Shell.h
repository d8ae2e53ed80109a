#pragma once

#include <future>
#include <memory>
#include <optional>

#include "Bootstrap/Battle.h"
#include "Bootstrap/MatchRequest.h"
#include "UI/Look/Question.h"
#include "UI/Screens/Screen.h"

namespace Ordovan::Bootstrap {

/// The whole game, frame by frame: it decides what is shown, and holds what outlives a battle.
///
///     application.Scene.Root().AddChild("Game").Add<Shell>(Stage::Of(application, stored)).Play(request);
///     application.Run();
class Shell final : public Engine::Component {
public:
    /// Before the battle: what it replaces is not played on.
    static constexpr int Order = -30;

    Shell(Engine::Node& node, const Stage& stage);

    /// Plays this in place of whatever is shown, from the next frame on.
    void Play(const MatchRequest& request);
    /// A match that somebody else prepares.
    void Play(std::future<std::unique_ptr<Core::PlayedMatch>> match);

    /// Null while none is shown.
    Battle* CurrentBattle() const { return loading_ ? nullptr : battle_.Get(); }

    void Update() override;

private:
    using ComingMatch = std::future<std::unique_ptr<Core::PlayedMatch>>;

    /// From a match that is on its way to a battle that can be shown.
    Gradual Load(ComingMatch match);
    void Begin(ComingMatch match);
    void ContinueLoading();
    void HandleFailure();
    void HandleEnd();
    double Now() const { return GetScene().Time().UnscaledNow; }

    Stage stage_;
    UI::InterfaceKit kit_;
    UI::Look look_;
    Presentation::RenderQualityController& quality_;
    Presentation::AudioManager& audio_;

    std::optional<MatchRequest> request_;
    /// Asked for, perhaps by something that must go for it.
    std::optional<ComingMatch> next_;
    std::unique_ptr<UI::Screen> screen_;
    std::optional<UI::Question> question_;
    Engine::Handle<Battle> battle_;
    std::optional<Gradual> loading_;
    Subscription restarting_;
    /// When the outcome is told; none while the match goes on.
    std::optional<double> resultAt_;
};

}  // namespace Ordovan::Bootstrap
