#include "UI/Battle/Base/EconomyBar.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "Engine/Scene/Scene.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Match;
using namespace Engine;

namespace {

constexpr double IncomeSeconds = 60;
/// It takes the number of credits so long to cover most of its way.
constexpr double RollSeconds = 0.12;

}  // namespace

EconomyBar::EconomyBar(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Economy", Layer::Hud)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      row_(desk.Look.AddRow(panel_)),
      credits_(desk.Look.AddFigure(row_, Glyph::Credits, "creditsHint")),
      storage_(desk.Look.AddLabel(row_, Type::Caption)),
      income_(desk.Look.AddLabel(row_, Type::SmallFigure)),
      powerRow_(desk.Look.AddRow(panel_)),
      power_(desk.Look.AddFigure(powerRow_, Glyph::Bolt, "powerHint")),
      lowPower_(desk.Look.AddPhrase(powerRow_, Type::Heading, "lowPower")),
      alpha_(desk.Look.AddPhrase(powerRow_, Type::Caption, "alphaBadge")) {
    panel_.SetFit(true, false);
    income_.SetHint("incomeHint");
    storage_.SetHint("storageHint");
    lowPower_.SetHint("powerHint");
    canvas_->KeepPlaced([this] {
        const HudLayout layout = desk_.LayoutOn(*canvas_);
        hasRoom_ = layout.Size.x >= 1500;
        ShowWarning();
        // Longer words take two lines.
        lowPower_.SetSizeHint({.PreferredWidth = hasRoom_ ? std::nullopt : std::optional(102.0f)});
        panel_.SetPlacement(layout.Economy());
        // The narrowest phones have just room for thousands of credits.
        const float margin = layout.IsUpright() ? 3 : 12;
        panel_.SetLayout(StackLayout{.Direction = layout.IsUpright() ? Axis::Vertical : Axis::Horizontal,
                                     .Spacing = layout.IsUpright() ? 2.0f : 8.0f,
                                     .Padding = {margin, margin, 0, 0},
                                     .Align = Anchor::Left});
    });
    shownCredits_ = desk.Match.Picture()->Economy.Credits;
    ShowCredits();
    ShowEconomy(desk.Match.Picture()->Economy);
}

void EconomyBar::Present(const PlayerPicture& picture) {
    ShowIncome(picture);
    if (picture.Economy != economy_) {
        ShowEconomy(picture.Economy);
    }
}

void EconomyBar::ShowEconomy(const PlayerEconomySnapshot& economy) {
    economy_ = economy;
    storage_.SetText("/ " + CreditsText(economy_.MaxStorage));
    storage_.SetColor(economy_.Credits >= economy_.MaxStorage ? Palette::Warning : Palette::Muted);
    // A match counts it for the first time when it is a second old.
    const bool isCounted = economy_.EnergyConsumed + economy_.EnergyProduced > 0;
    power_.SetText(isCounted ? ToText(std::floor(economy_.EnergyProduced)) + " / " +
                                   ToText(std::floor(economy_.EnergyConsumed))
                             : "—");
    isPowerLow_ = economy_.EnergyConsumed > economy_.EnergyProduced;
    power_.SetColor(Palette::Bright);
    ShowWarning();
}

void EconomyBar::ShowWarning() {
    lowPower_.SetActive(isPowerLow_);
    for (Label* other : std::initializer_list<Label*>{&storage_, &alpha_}) {
        other->SetActive(hasRoom_ || !isPowerLow_);
    }
}

void EconomyBar::ShowIncome(const PlayerPicture& picture) {
    const PanelMemory::Earnings now{picture.ElapsedSeconds, picture.Economy.Earned};
    auto& earned = desk_.Memory.Earned;
    if (!income_.GetText().empty() && now.Time < earned.back().Time + 1) {
        return;
    }
    earned.push_back(now);
    while (earned.front().Time < now.Time - IncomeSeconds) {
        earned.pop_front();
    }
    const double income = now.SoFar - earned.front().SoFar;
    income_.SetText(Text("incomeRate", {CreditsText(income)}));
    income_.SetColor(income > 0 ? Palette::Good : Palette::Muted);
}

void EconomyBar::KeepClearOfMenu() {
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    if (layout.IsNarrow()) {
        // It stands below the menu's button.
        return;
    }
    const Placement menu = layout.Menu();
    constexpr float Gap = 6;
    const float end = layout.Size.x + menu.Position.x - menu.Size.x - Gap;
    const float over = (layout.Size.x + panel_.Size().x) / 2 - end;
    panel_.SetPosition({std::min(0.0f, -over), layout.Economy().Position.y});
}

void EconomyBar::Update() {
    const Clock& time = desk_.Controls.GetScene().Time();
    if (shownCredits_ != economy_.Credits) {
        const double way = economy_.Credits - shownCredits_;
        shownCredits_ += way * (1 - std::exp(-time.UnscaledDelta / RollSeconds));
        if (std::abs(economy_.Credits - shownCredits_) < 1) {
            shownCredits_ = economy_.Credits;
        }
        ShowCredits();
    }
    if (!desk_.Look.Touch) {
        KeepClearOfMenu();
    }
    if (isPowerLow_) {
        const auto pulse = static_cast<float>(0.5 + 0.5 * std::sin(7 * time.UnscaledNow));
        const Color alarm = Mix(Palette::Bad, Palette::Warning, pulse);
        power_.SetColor(alarm);
        lowPower_.SetColor(alarm);
    }
}

void EconomyBar::ShowCredits() {
    credits_.SetText(CreditsText(shownCredits_));
}

}  // namespace Ordovan::UI
