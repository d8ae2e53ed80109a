#pragma once

#include <optional>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// What a unit or a building does in this frame.
struct Activity {
    double Now = 0;
    float Seconds = 0;
    /// Units forward since the last frame; backwards is negative.
    float Travel = 0;
    /// Degrees turned since then.
    float Turn = 0;
    float Speed = 0;
    /// Above the ground plane.
    float Height = 0;
    /// What it aims at, in the world.
    std::optional<Engine::Vector3> Aim{};
    bool Harvests = false;
};

}  // namespace Ordovan::Presentation
