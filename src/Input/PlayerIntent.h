#pragma once

#include <cstdint>

#include "Match/Commands/Commands.h"

namespace Ordovan::Input {

/// What a key, a button of the action bar or a gamepad asks for, beyond pointing and clicking.
enum class PlayerIntentKind : std::int32_t { Stop, Scatter, SetStance, Unload, Ability, FocusHome, FocusLastAlert };

struct PlayerIntent {
    PlayerIntentKind Kind{};
    /// Only for SetStance.
    Match::UnitStance Stance = Match::UnitStance::Aggressive;

    bool operator==(const PlayerIntent&) const = default;
};

}  // namespace Ordovan::Input
