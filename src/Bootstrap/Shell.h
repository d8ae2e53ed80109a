#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>

#include "Bootstrap/Battle.h"
#include "Bootstrap/Diorama.h"
#include "Bootstrap/Online/OnlineLobby.h"
#include "Bootstrap/Online/UsageReport.h"
#include "Bootstrap/Preferences.h"
#include "Hosting/Start/MatchRequest.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Screens/MatchChoice.h"
#include "UI/Screens/ProfileWindow.h"
#include "UI/Screens/ResultScreen.h"
#include "UI/Screens/SettingsWindow.h"

namespace Ordovan::Bootstrap {

/// The whole game, frame by frame: it decides what is shown, and holds what outlives a battle.
///
///     auto& game = application.Scene.Root().AddChild("Game").Add<Shell>(Stage::Of(application, stored, folder));
///     game.ShowLobby();                               // or game.Play(request)
///     application.Run();
class Shell final : public Engine::Component {
public:
    /// Before the battle: what it replaces is not played on.
    static constexpr int Order = -30;

    Shell(Engine::Node& node, const Stage& stage);

    /// Plays this in place of whatever is shown, from the next frame on.
    void Play(const Hosting::MatchRequest& request);
    /// Gives a match as soon as there is one, and null until then; asked once a frame. Throws when there will be none.
    using MatchSource = std::function<std::unique_ptr<Core::PlayedMatch>()>;
    /// A match that somebody else prepares. It can't be played again.
    void Play(MatchSource match);

    /// Shows it from the next frame on, in place of whatever is shown.
    void ShowLobby() { lobbyWanted_ = true; }

    /// Null while none is shown.
    Battle* CurrentBattle() const { return loading_ ? nullptr : battle_.Get(); }

    void Update() override;
    void Destroyed() override { preferences_.Flush(); }

private:
    /// From a match that is on its way to a battle that can be shown.
    Gradual Load(MatchSource match);
    /// What the player has chosen in the lobby, on a map that nobody knows.
    void PlayChoice();
    /// The same terms, on another map.
    void PlayAgain();
    void Begin(MatchSource match);
    /// The last one that was made here, once more.
    void Repeat();
    void PlayOnline();
    OnlineLobby& Friends();
    /// Once the player has touched the screen.
    void UseTouch();
    /// Takes down whatever is shown.
    void Clear();
    void OpenLobby();
    void OpenSettings();
    void OpenProfile();
    void ContinueLoading();
    void HandleFailure();
    void HandleEnd();
    void ShowResult();
    /// Notes that the lesson was learnt as soon as it was.
    void KeepLesson();
    /// The player goes while the match is on: it is lost.
    void LeaveBattle();
    /// Counts a match that is over. None when it is of a kind that earns nothing.
    std::optional<UI::MatchReport::Reward> CollectReward();
    double Now() const { return GetScene().Time().UnscaledNow; }

    Stage stage_;
    UI::InterfaceKit kit_;
    UI::Look look_;
    Presentation::RenderQualityController& quality_;
    Presentation::AudioManager& audio_;

    Platform::LocalStore store_;
    Preferences preferences_;

    /// A match may outlive the game's last frame by a moment.
    std::shared_ptr<Networking::Online> online_ = std::make_shared<Networking::Online>();
    UsageReport usage_;
    /// Once the player has looked for others.
    std::optional<OnlineLobby> friends_;

    UI::MatchChoice choice_;
    bool lobbyWanted_ = false;
    Engine::Handle<Diorama> diorama_;
    std::optional<UI::SettingsWindow> settings_;
    std::optional<UI::ProfileWindow> profile_;
    /// Of the match that is shown, if it was made here.
    std::optional<Hosting::MatchRequest> request_;
    /// Asked for, perhaps by something that must go for it.
    MatchSource next_;
    std::unique_ptr<UI::Screen> screen_;
    std::optional<UI::Question> question_;
    Engine::Handle<Battle> battle_;
    std::optional<Gradual> loading_;
    std::array<Subscription, 3> listening_;
    Subscription clicks_;
    /// When the outcome is told; none while the match goes on.
    std::optional<double> resultAt_;
    /// Of the match that is over; none while it goes on.
    std::optional<std::optional<UI::MatchReport::Reward>> reward_;
};

}  // namespace Ordovan::Bootstrap
