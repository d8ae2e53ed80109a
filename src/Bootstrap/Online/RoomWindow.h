#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Networking/Services/Online.h"
#include "UI/Look/Pieces/ChoiceRow.h"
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
        std::function<void()> OpenProgress;
    };

    RoomWindow(const UI::Look& look, Networking::Online& online, Networking::RoomMode wanted, Faction& side,
               Actions actions);
    RoomWindow(const RoomWindow&) = delete;
    RoomWindow& operator=(const RoomWindow&) = delete;

    void Update();
    bool IsOpen() const { return window_.IsOpen(); }

private:
    struct Row {
        Engine::Element* Line = nullptr;
        Engine::Image* Sign = nullptr;
        Engine::Label* Name = nullptr;
        Engine::Label* State = nullptr;
    };
    /// A player's side, or what else a row is.
    using Sign = std::variant<Faction, UI::Glyph>;

    void AddEntrance(Networking::RoomMode wanted);
    void AddRoom();
    void AskToLeave();
    void Show(const Networking::Room& room);
    void ShowRow(Row& row, Sign sign, std::string_view name, std::string_view state, Engine::Color tone);
    void NoteDepartures(const std::optional<Networking::Room>& room);
    /// What there is to say about the room; empty before anybody has done anything.
    std::string StateOf(const Networking::PrivateRoom& room) const;

    const UI::Look& look_;
    Networking::Online& online_;
    /// The player's choice.
    Faction& chosen_;
    Actions actions_;
    UI::Window window_;
    /// Without a room.
    Engine::Element* entrance_ = nullptr;
    /// With those of the last match.
    UI::PushButton* again_ = nullptr;
    /// The mode that the player came for.
    UI::PushButton* open_ = nullptr;
    Engine::Element* inside_ = nullptr;
    Engine::InputField* typedCode_ = nullptr;
    Engine::Element* invitation_ = nullptr;
    Engine::Label* code_ = nullptr;
    UI::Phrase* kind_ = nullptr;
    std::array<Row, Networking::Room::MaxPlayers + 1> rows_;
    /// Who could not come, and why.
    Engine::Label* turnedAway_ = nullptr;
    UI::ChoiceRow* side_ = nullptr;
    UI::PushButton* ready_ = nullptr;
    UI::PushButton* start_ = nullptr;
    UI::PushButton* play_ = nullptr;
    UI::PushButton* leave_ = nullptr;
    Engine::Label* state_ = nullptr;
    /// For what has failed.
    UI::PushButton* refresh_ = nullptr;
    std::optional<UI::Question> question_;
    /// Who was in the room when it was last shown.
    std::vector<std::string> present_;
    /// Who has left it since, until somebody else comes or goes.
    std::vector<std::string> departed_;
    /// How many were in the room when the player copied its invitation: the next one has come with it.
    std::size_t copiedAmong_ = 0;
    /// The player waits to hear whether their invitation is good.
    bool isJoining_ = false;
    /// Of their last match, whose result would have told the rest.
    bool hasMissedEnd_ = false;
};

}  // namespace Ordovan::Bootstrap
