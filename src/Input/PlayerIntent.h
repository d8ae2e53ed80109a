#pragma once

#include <cstdint>

namespace Ordovan::Input {

/// What a key, a button of the action bar or a gamepad asks for, beyond pointing and clicking.
enum class PlayerIntent : std::int32_t { Stop, Scatter, SetStance, Unload, Ability, FocusHome, FocusLastAlert };

}  // namespace Ordovan::Input
