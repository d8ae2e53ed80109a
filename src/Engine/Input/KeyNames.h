#pragma once

#include <string>

#include "Engine/Input/InputDevices.h"

namespace Ordovan::Engine {

/// The key at a place of the keyboard, given as SDL's scancode; Count for one that the game doesn't use.
Key KeyAtPlace(int scancode);

/// The key whose cap shows this letter here, whatever the place: what text editing goes by. Others by place.
Key KeyWithCap(int keycode, int scancode);

/// What this keyboard shows where an English one has the letter. Other names, such as "Shift", stay.
std::string CapOf(const std::string& key);

}  // namespace Ordovan::Engine
