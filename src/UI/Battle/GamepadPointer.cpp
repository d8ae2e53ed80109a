#include "UI/Battle/GamepadPointer.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Size = 30;

}  // namespace

GamepadPointer::GamepadPointer(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Gamepad pointer", Layer::Placement)),
      cross_(canvas_->Add("Cross", Placement::At(Anchor::BottomLeft, {0, 0}, Vector2(Size)))) {
    // Four bars around an open middle; a dark edge keeps them in sight over snow.
    constexpr float Length = 10;
    for (const Vector2& side : {Anchor::Left, Anchor::Right, Anchor::Top, Anchor::Bottom}) {
        const Vector2 size = side.y == 0.5f ? Vector2(Length, 4) : Vector2(4, Length);
        auto& bar = cross_.Add<Image>("Bar", Placement::At(side, {0, 0}, size), Palette::Bright);
        bar.SetShape({.Radius = 1, .Line = Palette::Dark});
        bar.SetPointerTarget(false);
    }
    canvas_->SetActive(false);
}

void GamepadPointer::Update() {
    const bool isShown = desk_.Look.Ui.GamepadPlays() && desk_.Controls.IsInputReady();
    canvas_->SetActive(isShown);
    if (isShown) {
        cross_.SetPosition(canvas_->FromScreen(desk_.Controls.PointerPosition()) - Size / 2);
    }
}

}  // namespace Ordovan::UI
