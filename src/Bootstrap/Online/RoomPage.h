#pragma once

#include <array>
#include <functional>
#include <variant>

#include "Networking/Services/Online.h"
#include "UI/Look/Pieces/ChoiceRow.h"

namespace Ordovan::Bootstrap {

/// The room that a player is in: who else is, with what invitation others join, and what each can do before and during
/// its match.
///
///     RoomPage page(look, window.Body(), online, side, [this] { Play(); });
///     ...each frame: page.Update(window.IsNarrow());
class RoomPage {
public:
    /// `side` is the player's choice. `play` is called when the player wants to be in the room's match.
    RoomPage(const UI::Look& look, Engine::Element& parent, Networking::Online& online, Faction& side,
             std::function<void()> play);
    RoomPage(const RoomPage&) = delete;
    RoomPage& operator=(const RoomPage&) = delete;

    /// An upright phone is `narrow`, and has room for names only.
    void Update(bool narrow);
    /// The player has copied the invitation, and nobody has come with it yet.
    bool IsInvitationCopied() const;
    /// Where the player goes on; null without a room.
    const Engine::Element* Next() const;

private:
    struct Row {
        Engine::Element* Line = nullptr;
        Engine::Image* Sign = nullptr;
        Engine::Label* Name = nullptr;
        Engine::Label* State = nullptr;
    };
    /// A player's side, or what else a row is.
    using Sign = std::variant<Faction, UI::Glyph>;

    void AddInvitation();
    void AddRows();
    void AddChoices(std::function<void()> play);
    void Show(const Networking::Room& room, bool narrow);
    void ShowPlayers(const Networking::Room& room, bool narrow);
    static void ShowRow(Row& row, Sign sign, std::string_view name, std::string_view state, Engine::Color tone);

    const UI::Look& look_;
    Networking::Online& online_;
    Faction& chosen_;
    Engine::Element& column_;
    UI::Phrase* kind_ = nullptr;
    /// Who launches the match.
    UI::Phrase* host_ = nullptr;
    Engine::Element* invitation_ = nullptr;
    Engine::Label* code_ = nullptr;
    std::array<Row, Networking::Room::MaxPlayers + 1> rows_;
    /// Who could not come, and why.
    Engine::Label* turnedAway_ = nullptr;
    UI::ChoiceRow* side_ = nullptr;
    UI::PushButton* copy_ = nullptr;
    UI::PushButton* ready_ = nullptr;
    UI::PushButton* start_ = nullptr;
    UI::PushButton* play_ = nullptr;
    /// How many were in the room when the player copied its invitation: the next one has come with it.
    std::size_t copiedAmong_ = 0;
};

}  // namespace Ordovan::Bootstrap
