#include "UI/Battle/AlertBanner.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace Ordovan::UI {

using Presentation::BaseAlert;

AlertBanner::AlertBanner(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Alerts", Layer::Alarms)),
      banner_(desk.Look.AddPanel(canvas_->SafeArea(), Engine::Placement::Fill())),
      text_(desk.Look.AddLabel(banner_, Type::Heading)) {
    banner_.SetLayout(Engine::StackLayout{.Padding = {12, 12, 2, 2}, .Align = Engine::Anchor::Center});
    banner_.SetShape({.Radius = 6, .Line = Palette::Bad, .Shadow = 10});
    text_.SetAlign(Engine::Anchor::Center);
    text_.SetColor(Palette::Bright);
    banner_.OnPointer().Click = [this](const Engine::PointerEvent& event) {
        // A slow finger means the same.
        if (event.Button == Engine::MouseButton::Left || event.Touch >= 0) {
            desk_.Scene.Camera.SetTarget(shown_.Place);
        } else if (event.Button == Engine::MouseButton::Right && !desk_.Look.Touch) {
            desk_.Controls.Orders.OrderAt(event.Position);
        }
    };
    banner_.SetActive(false);
    canvas_->KeepPlaced([this] { banner_.SetPlacement(desk_.LayoutOn(*canvas_).Alert(isBesideMenu_)); });
    listening_ = desk.Scene.Alerted.Subscribe([this](const BaseAlert& alert) { Warn(alert); });
}

void AlertBanner::Warn(const BaseAlert& alert) {
    if (IsInSight(alert.Place)) {
        return;
    }
    if (banner_.IsSelfActive() && alert.Of == shown_.Of) {
        Show(alert);
    } else {
        next_[alert.Of] = alert;
    }
}

void AlertBanner::Show(const BaseAlert& alert) {
    constexpr double Seconds = 4;
    constexpr double KeySeconds = 10;
    std::string warning = Text("baseUnderAttack");
    if (alert.Of == BaseAlert::Victim::Harvester) {
        warning =
            Text(desk_.Look.Side == Faction::Syndicate ? "harvesterUnderAttack_syndicate" : "harvesterUnderAttack");
    }
    // Whoever steers a unit can't look there before they step out.
    if (!desk_.FirstPerson.Seat()) {
        warning += " — " + Text(desk_.Look.ForHands("alertJump"));
    }
    text_.SetText(warning);
    shown_ = alert;
    hideAt_ = desk_.Now() + Seconds;
    desk_.Memory.Alert = alert.Place;
    desk_.Memory.AlertUntil = desk_.Now() + KeySeconds;
}

bool AlertBanner::IsInSight(const Match::WorldPosition& place) const {
    const Engine::UserInterface& ui = desk_.Look.Ui;
    const auto pixel = desk_.Scene.Camera.TryWorldToScreen(place);
    return pixel && !desk_.FirstPerson.Seat() && ui.SafeArea().Contains(*pixel) &&
           std::ranges::all_of(ui.HitsAt(*pixel), [this](const auto* panel) { return panel->IsWithin(banner_); });
}

void AlertBanner::Update() {
    constexpr double ReadSeconds = 2;
    if (!next_.empty() && (!banner_.IsSelfActive() || desk_.Now() >= readUntil_)) {
        // The last matters most.
        const BaseAlert next = next_.extract(std::prev(next_.end())).mapped();
        if (!IsInSight(next.Place)) {
            Show(next);
            readUntil_ = desk_.Now() + ReadSeconds;
        }
    }
    banner_.SetActive(desk_.Now() < hideAt_ && !IsInSight(shown_.Place));
    if (!banner_.IsSelfActive()) {
        return;
    }
    if (std::exchange(isBesideMenu_, desk_.IsMenuOpen()) != isBesideMenu_) {
        banner_.SetPlacement(desk_.LayoutOn(*canvas_).Alert(isBesideMenu_));
    }
    // Whoever steers a unit can't look there, and their thumb means the stick below.
    banner_.SetPointerTarget(!desk_.Controls.Tool() && !desk_.Controls.Orders.IsNextSpecial() &&
                             !desk_.FirstPerson.Seat());
    // A phone has no room for it beside the menu or what is placed, and nobody has for it beside a window or the
    // result.
    const bool isOver = desk_.Match.Picture()->Phase == Match::MatchPhase::Ended;
    canvas_->SetActive(!isOver && !desk_.Look.Ui.HasModal() && !desk_.IsFingerPlacing() &&
                       !(desk_.Look.Touch && desk_.IsMenuOpen()));
    const double beat = std::sin(desk_.Now() * 6) * 0.2 + 0.2;
    banner_.SetColor(Mix(Palette::Glass, Palette::Bad.WithAlpha(0.9f), static_cast<float>(beat)));
}

}  // namespace Ordovan::UI
