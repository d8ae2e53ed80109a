#include "UI/Battle/GroupBar.h"

#include "Base/Text.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

GroupBar::GroupBar(const BattleDesk& desk)
    : desk_(desk), canvas_(desk.Look.AddCanvas("Groups", Layer::Hud)), cells_(&canvas_->SafeArea().Add("Cells")) {
    cells_->SetLayout(Engine::GridLayout{.Cell = {44, 44}, .Spacing = {4, 4}});
    for (int slot = 1; slot <= Count; ++slot) {
        PushButton& button = desk.Look.AddButton(
            *cells_, "", [&controls = desk.Controls, slot] { controls.Selecting.RecallGroup(slot); });
        button.SetCaption(ToText(slot));
        button.SetActive(false);
        buttons_[slot - 1] = &button;
    }
    canvas_->OnResize = [this] { Place(shown_); };
}

void GroupBar::Update() {
    int shown = 0;
    for (int slot = 1; slot <= Count; ++slot) {
        const bool has = desk_.Controls.Selection.HasGroup(slot);
        buttons_[slot - 1]->SetActive(has);
        shown += has;
    }
    if (shown != shown_) {
        Place(shown);
    }
}

void GroupBar::Place(int shown) {
    shown_ = shown;
    cells_->SetPlacement(HudLayout(canvas_->SafeArea().Size(), desk_.Look.Touch).Groups(shown).Place);
}

}  // namespace Ordovan::UI
