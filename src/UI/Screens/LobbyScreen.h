#pragma once

#include <vector>

#include "UI/Screens/ChoicePanel.h"
#include "UI/Screens/HelpWindow.h"

namespace Ordovan::UI {

/// Where every match starts: what to play on the left, how on the right, and between them a view of a base at work.
/// Enter begins.
///
///     LobbyScreen screen(look, choice, {.Play = [this] { Play(); }, ...});
///     ...each frame: screen.Update();
class LobbyScreen {
public:
    struct Actions {
        std::function<void()> Play;
        /// For a match with them, as allies or against each other.
        std::function<void(bool asAllies)> MeetFriends;
        /// How it stands in the room where they meet; empty without one.
        std::function<std::string(bool asAllies)> RoomOfFriends;
        std::function<void()> OpenProfile;
        /// What a match on a server has brought the player.
        std::function<void()> OpenProgress;
        std::function<void()> OpenSettings;
        std::function<void()> Quit;
        /// The text on what the player must know about their profile; empty when all is well.
        std::function<std::string_view()> Trouble;
    };

    /// Writes what the player chooses into `choice`, which outlives the screen.
    LobbyScreen(const Look& look, MatchChoice& choice, Actions actions);
    LobbyScreen(const LobbyScreen&) = delete;

    /// Each frame.
    void Update();
    /// Each frame, too: until there is a view behind the lobby, the colour of its ground is there.
    void ShowView(bool isReady, float seconds);
    /// On a screen too low for all kinds of match, those with friends are in sight.
    void RevealFriends();
    /// The player has just left a match on a server, and finds there what it has brought.
    void TellLeftOnline();
    /// The level that the profile's button tells.
    void SetLevel(int level) {
        level_ = level;
        Refresh();
    }

private:
    struct Operation;

    Engine::Image& AddOperations();
    void Refresh();
    /// As much of both panels as the window has room for.
    void Place();

    const Look& look_;
    MatchChoice& choice_;
    Actions actions_;
    OwnedCanvas canvas_;
    Engine::Image& ground_;
    float groundShare_ = 1;
    /// The title, for which narrow screens have no room.
    Engine::Element* heading_ = nullptr;
    Engine::Element* list_ = nullptr;
    std::vector<ItemCard*> cards_;
    Phrase* warning_ = nullptr;
    PushButton* profile_ = nullptr;
    int level_ = 1;
    /// The profile's button leads to the one on the server.
    bool isProfileOnline_ = false;
    Engine::Image& operations_;
    ChoicePanel choices_;
    std::optional<HelpWindow> help_;
    Subscription listening_;
};

}  // namespace Ordovan::UI
