#pragma once

#include "Engine/Input/InputDevices.h"

namespace Ordovan::Engine {

/// The key at a place of the keyboard, given as SDL's scancode; Count for one that the game doesn't use.
Key KeyAtPlace(int scancode);

/// The key whose cap shows this letter here, whatever the place: what text editing goes by. Others by place.
Key KeyWithCap(int keycode, int scancode);

}  // namespace Ordovan::Engine
