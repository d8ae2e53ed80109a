#include "UI/Battle/HudSwitch.h"

namespace Ordovan::UI {

using namespace Engine;

HudSwitch::HudSwitch(const BattleDesk& desk) : desk_(desk), canvas_(desk.Look.AddCanvas("Hud switch", Layer::Notices)) {
    canvas_->OnKey = [this](Key key) { return Hear(key); };
}

bool HudSwitch::Hear(Key key) {
    if (key == Key::U) {
        Show(!isShown_);
        return true;
    }
    if (!isShown_ && (key == Key::B || (key >= Key::F1 && key <= Key::F5))) {
        Show(true);
    }
    return false;
}

void HudSwitch::Show(bool shown) {
    isShown_ = shown;
    for (Canvas* canvas : desk_.Look.Ui.Canvases()) {
        if (canvas->Order() == static_cast<int>(Layer::Hud)) {
            canvas->SafeArea().SetActive(shown);
        }
    }
}

}  // namespace Ordovan::UI
