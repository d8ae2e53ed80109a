#include "Engine/Ui/Controls/Button.h"

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

void Button::Submit() {
    // A copy: the call may destroy the button.
    if (const auto call = IsInteractable() ? OnClick : nullptr) {
        Ui().ButtonPressed.Raise();
        call();
    }
}

void Button::HearPointer(PointerPhase phase, const PointerEvent& event) {
    const Handle<Button> self(this);
    Selectable::HearPointer(phase, event);
    if (self && phase == PointerPhase::Click && event.Button == MouseButton::Left) {
        Submit();
    }
}

}  // namespace Ordovan::Engine
