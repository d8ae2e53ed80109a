/*
 * Flips between on and off at each Submit while interactable; the active flag of the mark is the
 * only record of it.
 */
#include "Engine/Ui/Controls/Toggle.h"

namespace Ordovan::Engine {

Toggle::Toggle(const Sprite& sprite, Color color)
    : Button(sprite, color), mark_(Add<Image>("Mark", Placement::Fill(5))) {
    mark_.SetPointerTarget(false);
    SetOn(false);
}

void Toggle::Submit() {
    if (IsInteractable()) {
        const bool on = !IsOn();
        SetOn(on);
        if (const auto call = OnChange) {
            call(on);
        }
    }
}

}  // namespace Ordovan::Engine
