#include "UI/Battle/ScorePanel.h"

#include "Base/Text.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr std::string_view Unknown = "—";
constexpr std::array<std::string_view, 5> Captions{"score_player", "score_team", "score_kills", "score_losses",
                                                   "credits"};
constexpr std::array<float, 5> Widths{156, 50, 80, 60, 78};
constexpr std::array<float, 5> TouchWidths{118, 46, 58, 60, 62};

Placement PlaceFor(const Look& look) {
    return look.Touch ? HudLayout::AboveMiddle() : Placement::At(Anchor::Top, {0, -192}, {480, 0});
}

template <typename Cells>
void Write(const Cells& cells, const std::array<std::string, 5>& texts) {
    for (std::size_t i = 0; i < texts.size(); ++i) {
        cells[i]->SetText(texts[i]);
    }
}

}  // namespace

ScorePanel::ScorePanel(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Score", Layer::Notices)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), PlaceFor(desk.Look))) {
    desk.Look.AddPhrase(panel_, Type::Heading, desk.Look.Touch ? "help_score" : "scoreTitle");
    desk.Look.AddDivider(panel_);
    Element& captions = desk.Look.AddRow(panel_);
    for (std::size_t i = 0; i < Captions.size(); ++i) {
        Fit(desk.Look.AddPhrase(captions, Type::Caption, Captions[i]), i);
    }
    own_ = AddCells(desk.Look.Accent);
    opponent_ = AddCells(Palette::Bad);
    panel_.SetColor(desk.Look.Touch ? Palette::Solid : Palette::Glass);
    panel_.SetActive(false);
}

void ScorePanel::Fit(Label& cell, std::size_t column) const {
    const float width = (desk_.Look.Touch ? TouchWidths : Widths)[column];
    cell.SetSizeHint({.MinWidth = width, .PreferredWidth = width});
    cell.SetAlign(column == 0 ? Anchor::Left : Anchor::Right);
}

ScorePanel::Cells ScorePanel::AddCells(const Color& color) {
    Element& row = desk_.Look.AddRow(panel_);
    Cells cells{};
    for (std::size_t i = 0; i < cells.size(); ++i) {
        cells[i] = &desk_.Look.AddLabel(row, Type::SmallFigure);
        cells[i]->SetColor(color);
        Fit(*cells[i], i);
    }
    return cells;
}

void ScorePanel::Update() {
    const UserInterface& ui = desk_.Look.Ui;
    const bool isShown = ui.FreeKeys().IsHeld(Key::Tab) || ui.FreePad().IsHeld(PadButton::Left) ||
                         (desk_.Look.Touch && desk_.IsPaused());
    panel_.SetActive(isShown);
    if (isShown) {
        Fill(*desk_.Match.Picture());
    }
}

void ScorePanel::Fill(const Core::PlayerPicture& picture) {
    const int team = picture.Player.Team;
    Write(own_, {Text("score_you"), ToText(team), ToText(picture.Score.Kills), ToText(picture.Score.Losses),
                 CreditsText(picture.Economy.Credits)});
    const bool hasOpponent = picture.Kind != Core::MatchKind::Training;
    opponent_[0]->Parent()->SetActive(hasOpponent);
    if (hasOpponent) {
        const std::string unknown(Unknown);
        Write(opponent_, {Text("lobby_opponent"), ToText(team == 1 ? 2 : 1), unknown, unknown, unknown});
    }
}

}  // namespace Ordovan::UI
