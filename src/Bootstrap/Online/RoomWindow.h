#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Bootstrap/Online/RoomEntrance.h"
#include "Bootstrap/Online/RoomPage.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::Bootstrap {

/// Where friends meet before a match: one opens a room and sends the invitation, the others join, and once all are
/// ready the host starts. Closing the window keeps the room. It opens at once, and only for who is signed in.
class RoomWindow {
public:
    struct Actions {
        /// The room's match runs: the player wants to be in it.
        std::function<void()> Play;
        std::function<void()> OpenAccount;
        /// At a page of ProgressWindow.
        std::function<void(int page)> OpenProgress;
    };

    RoomWindow(const UI::Look& look, Networking::Online& online, Networking::RoomMode wanted, Faction& side,
               Actions actions);
    RoomWindow(const RoomWindow&) = delete;
    RoomWindow& operator=(const RoomWindow&) = delete;

    void Update();
    bool IsOpen() const { return window_.IsOpen(); }

private:
    void AskToLeave();
    void NoteDepartures(const std::optional<Networking::Room>& room);
    /// What there is to say about the room; empty before anybody has done anything.
    std::string StateOf(const Networking::PrivateRoom& room) const;

    const UI::Look& look_;
    Networking::Online& online_;
    Actions actions_;
    UI::Window window_;
    RoomEntrance entrance_;
    RoomPage page_;
    UI::PushButton* leave_ = nullptr;
    Engine::Label* state_ = nullptr;
    UI::PushButton* refresh_ = nullptr;
    /// What the player was last brought to.
    const Engine::Element* due_ = nullptr;
    std::optional<UI::Question> question_;
    /// Who was in the room when it was last shown.
    std::vector<std::string> present_;
    /// Who has left it since, until somebody else comes or goes.
    std::vector<std::string> departed_;
};

}  // namespace Ordovan::Bootstrap
