#pragma once

#include <optional>

#include "Engine/Math.h"
#include "Engine/Object.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Input {

/// What the mouse does on the ground in place of selecting and ordering: it places a building, or chooses a target.
/// PlayerControls holds at most one, and none once it is gone: it belongs to a panel, which may go at any time.
class GroundTool : public Engine::Object {
public:
    /// Each frame. None while the pointer is over the interface, and for fingers where a tap is enough.
    virtual void Hover(const std::optional<Engine::Vector2>& pointer) = 0;
    /// A click on the ground. `again` when the player wants to go on with it. False when its work is done.
    virtual bool Use(const Engine::Vector2& pointer, bool again) = 0;
    /// A finger would hide what it places: taps only move the tool, and `PlayerControls::UseTool` uses it.
    virtual bool WaitsForConsent() const { return false; }
    /// It can't be taken back: not even a finger that rests uses it.
    virtual bool IsFinal() const { return false; }
    /// A finger there takes hold of what the tool places, and carries it.
    virtual bool IsHeldAt(const Engine::Vector2&) const { return false; }
    /// The mouse has other things to do now.
    virtual void Drop() = 0;
};

}  // namespace Ordovan::Input
