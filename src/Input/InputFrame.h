#pragma once

#include <algorithm>
#include <optional>

#include "Engine/Input/InputDevices.h"
#include "Input/PlayerIntent.h"

namespace Ordovan::Input {

/// A button in one frame: what it did, and how it is.
struct Press {
    bool Down = false;
    bool Held = false;
    bool Up = false;
};

/// What one frame of play is made of, whichever device it came from: mouse and keyboard fill it themselves, touch and
/// gamepad build the same record.
struct InputFrame {
    Engine::Vector2 Pointer{0};
    /// The pointer can push the view at the screen's edges.
    bool AtScreen = false;
    /// Positive is away from the hand.
    float Wheel = 0;
    Press Left{};
    Press Right{};
    /// Held keys.
    Engine::Vector2 Pan{0};
    float Turn = 0;
    /// Nearer, or farther below 0: how far the triggers are pulled.
    float Approach = 0;
    bool AttackMove = false;
    bool Reverse = false;
    bool Shift = false;
    /// An order comes after the rest.
    bool Queue = false;
    bool Control = false;
    /// Keys that went down in this frame. Of those that order the selection, one counts.
    std::optional<PlayerIntent> Order{};
    bool Home = false;
    bool Alert = false;
    /// Lets go of the tool, or else of the selection.
    bool Cancel = false;
    /// 1 to 9, or 0.
    int Digit = 0;
    /// The control group after the last one.
    bool NextGroup = false;
    /// Fingers take longer to double-click, and order with the right button only.
    bool FromTouch = false;

    static InputFrame FromDevices(const Engine::InputDevices& devices, const Engine::KeyboardState& keys);
    /// The left stick moves the view and the right one the pointer, in place of the mouse.
    void AddGamepad(const Engine::GamepadState& pad, const Engine::Vector2& screen, float seconds);
};

/// What counts of a frame for gestures: a slow picture doesn't make a tap a long press, or two taps two clicks.
inline float HandSeconds(float frame) {
    constexpr float Most = 0.1f;
    return std::min(frame, Most);
}

}  // namespace Ordovan::Input
