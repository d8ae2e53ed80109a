#include "UI/Battle/ViewButtons.h"

namespace Ordovan::UI {

using Input::PlayerIntent;

ViewButtons::ViewButtons(const BattleDesk& desk) : desk_(desk), canvas_(desk.Look.AddCanvas("View", Layer::Hud)) {
    const Look& look = desk.Look;
    if (!look.Touch) {
        Engine::Element& menu =
            look.AddButton(canvas_->SafeArea(), "act_menu", [this] { desk_.OpenMenu(!desk_.IsMenuOpen()); });
        menu.SetHint("menuHint");
        canvas_->KeepPlaced([this, &menu] { menu.SetPlacement(desk_.LayoutOn(*canvas_).Menu()); });
        return;
    }
    Engine::Image& panel = look.AddPanel(canvas_->SafeArea(), desk.LayoutOn(*canvas_).View());
    panel.SetLayout(Engine::GridLayout{
        .Cell = Engine::Vector2(FingerSize), .Spacing = {4, 4}, .Columns = 2, .Padding = {4, 4, 4, 4}});
    const auto add = [&](Glyph glyph, std::string_view key, std::function<void()> act) -> PushButton& {
        PushButton& button = look.AddButton(panel, glyph, key, std::move(act));
        button.SetKey(key);
        button.SetKind(ButtonKind::Quiet);
        return button;
    };
    add(Glyph::Pause, "act_menu", [this] { desk_.OpenMenu(!desk_.IsMenuOpen()); });
    box_ = &add(Glyph::Box, "act_box", [&touch = desk.Controls.Touch] { touch.DrawsBox = !touch.DrawsBox; });
    add(Glyph::Home, "act_home", [&controls = desk.Controls] { controls.Execute(PlayerIntent::FocusHome); });
    add(Glyph::Alert, "act_alert", [&controls = desk.Controls] { controls.Execute(PlayerIntent::FocusLastAlert); });
}

void ViewButtons::Update() {
    if (box_) {
        box_->SetChosen(desk_.Controls.Touch.DrawsBox);
    }
}

}  // namespace Ordovan::UI
