#include "UI/Battle/HudSwitch.h"

#include <utility>

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double WayBackSeconds = 6;

}  // namespace

HudSwitch::HudSwitch(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Hud switch", Layer::Notices)),
      wayBack_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -12}, {260, 0}))),
      isWanted_(desk.Memory.ShowsHud) {
    desk.Look.AddPhrase(wayBack_, Type::Body, "hudHidden").SetAlign(Anchor::Center);
    wayBack_.SetActive(false);
    canvas_->OnKey = [this](Key key) { return Hear(key); };
}

bool HudSwitch::Hear(Key key) {
    if (key == Key::U) {
        isWanted_ = !isWanted_;
        toldUntil_ = desk_.Now() + WayBackSeconds;
        return true;
    }
    isWanted_ |= key == Key::B || (key >= Key::F1 && key <= Key::F5);
    return false;
}

void HudSwitch::Update() {
    wayBack_.SetActive(!isWanted_ && desk_.Now() < toldUntil_);
    const bool hasRoom = !(desk_.Look.Touch && desk_.IsMenuOpen());
    const bool isShown = isWanted_ && hasRoom && !desk_.FirstPerson.Seat();
    if (std::exchange(isShown_, isShown) == isShown) {
        return;
    }
    for (Canvas* canvas : desk_.Look.Ui.Canvases()) {
        // Whether the canvas itself is shown is for its panel to say, also meanwhile.
        if (canvas->Order() == static_cast<int>(Layer::Hud) || canvas->Order() == static_cast<int>(Layer::Lesson)) {
            canvas->SafeArea().SetActive(isShown);
        }
    }
}

}  // namespace Ordovan::UI
