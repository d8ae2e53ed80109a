#include "UI/Battle/Selection/SelectionBox.h"

namespace Ordovan::UI {

using namespace Engine;

SelectionBox::SelectionBox(const BattleDesk& desk)
    : controls_(desk.Controls),
      canvas_(desk.Look.AddCanvas("Selection box", Layer::Placement)),
      box_(canvas_->Add<Image>("Box", {}, desk.Look.Accent.WithAlpha(0.12f))) {
    box_.SetShape({.Line = desk.Look.Accent.WithAlpha(0.95f), .LineWidth = 1.5f});
    // An orange line would be lost on sand.
    box_.SetOutline(Palette::Dark.WithAlpha(0.6f));
    box_.SetPointerTarget(false);
    box_.SetActive(false);
}

void SelectionBox::Update() {
    const Input::DragBoxState& drawn = controls_.DragBox();
    box_.SetActive(drawn.IsActive);
    if (drawn.IsActive) {
        const Vector2 low = canvas_->FromScreen(glm::min(drawn.Start, drawn.Current));
        const Vector2 high = canvas_->FromScreen(glm::max(drawn.Start, drawn.Current));
        box_.SetPlacement(Placement::Between({0, 0}, {0, 0}, low, high));
    }
}

}  // namespace Ordovan::UI
