#pragma once

// How what is reported of a button changes its state in this frame.

#include "Engine/Input/InputDevices.h"

namespace Ordovan::Engine {

template <typename Button>
void Press(ButtonStates<Button>& states, Button button, bool down) {
    const auto index = static_cast<std::size_t>(button);
    if (states.Held[index] != down) {
        states.Held[index] = down;
        (down ? states.Pressed : states.Released)[index] = true;
    }
}

template <typename Button>
void ReleaseHeld(ButtonStates<Button>& states) {
    states.Released |= states.Held;
    states.Held.reset();
}

template <typename Button>
void ForgetChanges(ButtonStates<Button>& states) {
    states.Pressed.reset();
    states.Released.reset();
}

}  // namespace Ordovan::Engine
