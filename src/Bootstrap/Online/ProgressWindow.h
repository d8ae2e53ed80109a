#pragma once

#include <array>
#include <optional>

#include "Networking/Services/Online.h"
#include "UI/Look/Pieces/ChoiceRow.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::Bootstrap {

/// What the player has reached online, and the board of the best. It opens at once.
class ProgressWindow {
public:
    /// `ended` is the match that the player comes from, if any: what it brought is told too. Page 0 is the profile, 1
    /// and 2 are the board.
    ProgressWindow(const UI::Look& look, Networking::Online& online, std::optional<Match::MatchStamp> ended, int page);
    ProgressWindow(const ProgressWindow&) = delete;
    ProgressWindow& operator=(const ProgressWindow&) = delete;

    void Update();
    bool IsOpen() const { return window_.IsOpen(); }

private:
    void Ask(int page);
    /// Or no table.
    void ShowBoard(const std::optional<Networking::LeaderboardPage>& board);

    const UI::Look& look_;
    Networking::Online& online_;
    std::optional<Match::MatchStamp> ended_;
    UI::Window window_;
    UI::ChoiceRow* pages_ = nullptr;
    Engine::Label* text_ = nullptr;
    Engine::Element* table_ = nullptr;
    /// Which page of the board it is, and how many are on both.
    Engine::Label* summary_ = nullptr;
    /// What the table shows.
    std::optional<Networking::LeaderboardPage> shown_;
    UI::Phrase* state_ = nullptr;
    int page_ = 0;
};

}  // namespace Ordovan::Bootstrap
