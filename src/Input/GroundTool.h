#pragma once

#include <optional>

#include "Engine/Math.h"

namespace Ordovan::Input {

/// What the mouse does on the ground in place of selecting and ordering: it places a building, or chooses a target.
/// DesktopActions holds at most one.
class GroundTool {
public:
    virtual ~GroundTool() = default;

    /// Each frame. None while the pointer is over the interface.
    virtual void Hover(const std::optional<Engine::Vector2>& pointer) = 0;
    /// A click on the ground. `again` when the player wants to go on with it. False when its work is done.
    virtual bool Use(const Engine::Vector2& pointer, bool again) = 0;
    /// The mouse has other things to do now.
    virtual void Drop() = 0;
};

}  // namespace Ordovan::Input
