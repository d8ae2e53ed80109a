#include "UI/Battle/ScorePanel.h"

#include <algorithm>

#include "Base/Text.h"
#include "Presentation/Units/TeamColors.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr std::string_view Unknown = "—";
constexpr std::array<std::string_view, 5> Captions{"score_player", "score_team", "score_kills", "score_losses",
                                                   "credits"};
constexpr std::array<float, 5> Widths{156, 50, 80, 60, 78};
constexpr std::array<float, 5> TouchWidths{74, 40, 60, 60, 54};

std::string NameOf(const Match::MatchPlayer& player, bool isViewer) {
    if (!player.Name.empty()) {
        return player.Name;
    }
    if (!player.Difficulty.empty()) {
        return Text("score_computer_" + player.Difficulty);
    }
    return Text(isViewer ? "score_you" : player.IsComputer ? "score_computer" : "lobby_opponent");
}

/// Empty for whoever is there.
std::string StateOf(const Match::MatchPlayer& player, const Match::PlayerPicture& picture) {
    const auto missing = std::ranges::find(*picture.Missing, player.Seat.Owner, &Match::MissingPlayer::Owner);
    if (missing == picture.Missing->end()) {
        return {};
    }
    return " · " + Text(missing->Reason.empty() ? "score_away" : "score_left");
}

}  // namespace

ScorePanel::ScorePanel(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Score", Layer::Placement)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -206}, {480, 0}))),
      title_(desk.Look.AddPhrase(panel_, Type::Heading, "score_heading")) {
    if (desk.Look.Touch) {
        canvas_->KeepPlaced([this] { panel_.SetPlacement(desk_.LayoutOn(*canvas_).AboveMiddle()); });
    }
    desk.Look.AddDivider(panel_);
    Element& captions = desk.Look.AddRow(panel_);
    for (std::size_t i = 0; i < Captions.size(); ++i) {
        Label& caption = desk.Look.AddLabel(captions, Type::Caption);
        caption.SetText(Capitals(Text(Captions[i])));
        Fit(caption, i);
    }
    // News may stand below it.
    panel_.SetColor(Palette::Solid);
    panel_.SetActive(false);
}

void ScorePanel::Fit(Label& cell, std::size_t column) const {
    const float width = (desk_.Look.Touch ? TouchWidths : Widths)[column];
    cell.SetSizeHint({.MinWidth = width, .PreferredWidth = width, .FlexibleWidth = column == 0 ? 1.0f : 0.0f});
    cell.SetAlign(column == 0 ? Anchor::Left : Anchor::Right);
}

ScorePanel::Cells ScorePanel::AddCells() const {
    Element& row = desk_.Look.AddRow(panel_);
    Cells cells{};
    for (std::size_t i = 0; i < cells.size(); ++i) {
        cells[i] = &desk_.Look.AddLabel(row, Type::SmallFigure);
        Fit(*cells[i], i);
    }
    // Names may be long.
    TextStyle style = cells[0]->Style();
    style.Wrap = true;
    cells[0]->SetStyle(style);
    return cells;
}

void ScorePanel::Update() {
    const UserInterface& ui = desk_.Look.Ui;
    // Only beside the menu for fingers is room for both.
    const bool isShown =
        desk_.IsMenuOpen() ? desk_.Look.Touch : ui.FreeKeys().IsHeld(Key::Tab) || ui.FreePad().IsHeld(PadButton::Left);
    panel_.SetActive(isShown);
    if (isShown) {
        if (!desk_.Look.Touch) {
            title_.SetKey(desk_.Look.ForHands("scoreTitle"));
        }
        Fill(*desk_.Match.Picture());
    }
}

void ScorePanel::Fill(const Match::PlayerPicture& picture) {
    const std::string unknown(Unknown);
    std::size_t row = 0;
    for (const Match::MatchPlayer& player : *picture.Players) {
        const Match::PlayerSeat& seat = player.Seat;
        // The target of a lesson is nobody to compete with.
        if (picture.Kind == Match::MatchKind::Training && seat.Team != picture.Player.Team) {
            continue;
        }
        if (row == rows_.size()) {
            rows_.push_back(AddCells());
        }
        const bool isViewer = seat.Owner == picture.Player.Owner;
        const std::array<std::string, 5> texts{NameOf(player, isViewer) + StateOf(player, picture),
                                               "T" + ToText(seat.Team), unknown, unknown,
                                               isViewer ? CreditsText(picture.Economy.Credits) : unknown};
        for (std::size_t i = 0; i < texts.size(); ++i) {
            rows_[row][i]->SetText(texts[i]);
            rows_[row][i]->SetColor(Presentation::SignOfTeam(seat.Team, picture.Player.Team));
        }
        ++row;
    }
}

}  // namespace Ordovan::UI
