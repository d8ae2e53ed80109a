#include "UI/Battle/AlertBanner.h"

#include <cmath>

namespace Ordovan::UI {

using Engine::Placement;
namespace Anchor = Engine::Anchor;

namespace {

constexpr double ShowSeconds = 4;

}  // namespace

AlertBanner::AlertBanner(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Alerts", Layer::Notices)),
      banner_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -136}, {380, 44}))),
      text_(desk.Look.AddLabel(banner_, Type::Heading)) {
    banner_.SetShape({.Radius = 6, .Line = Palette::Bad, .Shadow = 10});
    text_.SetAlign(Anchor::Center);
    banner_.OnPointer().Click = [this](const Engine::PointerEvent&) { desk_.Scene.Camera.SetTarget(place_); };
    banner_.SetActive(false);
    listening_ = desk.Scene.Alerted.Subscribe([this](const Presentation::BaseAlert& alert) { Show(alert); });
}

void AlertBanner::Show(const Presentation::BaseAlert& alert) {
    text_.SetText(Text(alert.IsHarvester ? "harvesterUnderAttack" : "baseUnderAttack") + " — " + Text("alertJump"));
    place_ = alert.Place;
    hideAt_ = Now() + ShowSeconds;
    banner_.SetActive(true);
}

void AlertBanner::Update() {
    if (!banner_.IsSelfActive()) {
        return;
    }
    const double beat = std::sin(Now() * 6) * 0.25 + 0.25;
    banner_.SetColor(Mix(Palette::Glass, Palette::Bad.WithAlpha(0.9f), static_cast<float>(beat)));
    banner_.SetActive(Now() < hideAt_);
}

}  // namespace Ordovan::UI
