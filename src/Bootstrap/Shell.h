#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <variant>

#include "Bootstrap/Battle.h"
#include "Bootstrap/Diorama.h"
#include "Bootstrap/Online/OnlineLobby.h"
#include "Bootstrap/Online/UsageReport.h"
#include "Bootstrap/Preferences.h"
#include "Hosting/Start/MatchRequest.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Screens/LoadingScreen.h"
#include "UI/Screens/LobbyScreen.h"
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
    using MatchSource = std::function<std::unique_ptr<Match::PlayedMatch>()>;
    /// A match that somebody else prepares. It can't be played again.
    void Play(MatchSource match) { Play(std::move(match), std::nullopt); }

    /// Shows it from the next frame on, in place of whatever is shown.
    void ShowLobby();

    /// Null while none is shown.
    Battle* CurrentBattle() const;

    void Update() override;
    void Destroyed() override;

private:
    /// Takes the node of a component down with whoever holds this.
    template <typename Part>
    struct DestroyNode {
        using pointer = Engine::Handle<Part>;
        void operator()(pointer part) const { part->GetNode().Destroy(); }
    };
    template <typename Part>
    using Owned = std::unique_ptr<Part, DestroyNode<Part>>;
    /// What a match was made from, if that was here: then it can be played again.
    using Recipe = std::optional<Hosting::MatchRequest>;

    // What can be shown. Each is gone with all that belongs to it before the next one comes.

    struct Lobby {
        explicit Lobby(Shell& shell);

        /// Behind the screen; it goes by itself when it can't be made.
        Owned<Diorama> View;
        UI::LobbyScreen Screen;
        /// The match on a server that the player comes from.
        std::optional<Match::MatchStamp> Left;
        /// What to do after a battle that could not be started.
        std::optional<UI::Question> Failure;
    };
    /// A match that is on its way to a battle that can be shown.
    struct Loading {
        Loading(Shell& shell, MatchSource match, const Recipe& recipe);

        Recipe Again;
        UI::LoadingScreen Screen;
        /// None until the match is there.
        Owned<Bootstrap::Battle> Battle;
        Gradual Work;
    };
    struct Fight {
        /// Once the match is over.
        struct End {
            /// None for a kind of match that earns nothing.
            std::optional<UI::MatchReport::Reward> Earned;
            /// When the player is told.
            double ResultAt = 0;
            /// As the result says.
            bool IsSignedIn = false;
        };

        Fight(Shell& shell, Owned<Bootstrap::Battle> battle, const Recipe& recipe);

        Recipe Again;
        Owned<Bootstrap::Battle> Battle;
        std::array<Subscription, 4> Listening;
        /// The player has given up, and knows how it ends.
        bool IsGivenUp = false;
        std::optional<End> Over;
        std::optional<UI::ResultScreen> Result;
    };

    /// Once the player has touched the screen.
    void UseTouch();
    /// By a window, in which they may have typed something.
    bool IsLobbyCovered() const;
    /// To the machine, and to the player's friends.
    void TellWhatIsOn();
    /// Takes down whatever is shown.
    void Clear();
    void OpenLobby();
    UI::LobbyScreen::Actions LobbyActions();
    void OpenSettings();
    void OpenProfile();
    OnlineLobby& Friends();
    /// From a match that goes on without the player: there they can join it again.
    void ReturnToFriends(Networking::RoomMode mode);
    /// With those of the match that is over.
    void MeetFriendsAgain();
    bool IsSaved() const;
    /// The text on why progress can't be kept; empty when it is.
    std::string_view SaveTrouble() const;
    double Now() const { return GetScene().Time().UnscaledNow; }

    // Each frame, for the one that is shown.
    void Follow(std::monostate) {}
    void Follow(Lobby& lobby);
    void Follow(Loading& loading);
    void Follow(Fight& fight);

    // How a match comes about.

    void Play(MatchSource match, const Recipe& recipe);
    void PlayOnline();
    Gradual Load(Loading& loading, MatchSource match);
    /// `reason` is the text on why there is no battle.
    void HandleFailure(const Recipe& recipe, std::string_view reason);

    // How it ends.

    void HandleEnd(Fight& fight);
    /// Counts a match that is over. None when it is of a kind that earns nothing.
    std::optional<UI::MatchReport::Reward> CollectReward(Match::PlayedMatch& match);
    /// Notes that the lesson was learnt as soon as it was.
    void KeepLesson(const Match::TrainingLesson* lesson);
    void ShowResult(Fight& fight);
    /// The player goes while the match is on: it is lost.
    void Leave(Fight& fight);
    /// They learn in the lobby where to find what it has brought them.
    void LeaveServer(Match::PlayedMatch& match);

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
    UI::MatchChoice choice_;
    Subscription clicks_;
    /// Hears what a key does wherever the player is, below every window.
    UI::OwnedCanvas keys_;

    std::variant<std::monostate, Lobby, Loading, Fight> shown_;
    /// Shows something else. Often asked for by what must go for it, and so left to the next frame.
    std::function<void()> next_;

    // Windows over what is shown, which go with it.
    std::optional<UI::SettingsWindow> settings_;
    std::optional<UI::ProfileWindow> profile_;
    /// Once the player has looked for others.
    std::optional<OnlineLobby> friends_;
};

}  // namespace Ordovan::Bootstrap
