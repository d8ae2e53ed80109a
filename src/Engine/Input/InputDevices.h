#pragma once

// The state of every input device in this frame, sampled once before anything else runs. Positions are pixels of the
// drawable area from its lower left corner, y up. A missing device is a normal state: everything reads as released.
//
//     if (input.Keyboard.WentDown(Key::Escape)) ...

#include <array>
#include <bitset>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Math.h"

namespace Ordovan::Engine {

// clang-format off
/// Physical places on the keyboard, named by what a US keyboard prints there.
enum class Key : std::uint8_t {
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Pad0, Pad1, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Left, Right, Up, Down, Home, End, PageUp, PageDown, Insert, Delete,
    Space, Tab, Escape, Enter, PadEnter, Backspace, Minus, Equals,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
    Count
};
// clang-format on

/// Held, and what changed since the last frame.
template <typename Button>
struct ButtonStates {
    using Set = std::bitset<static_cast<std::size_t>(Button::Count)>;
    Set Held;
    Set Pressed;
    Set Released;

    bool IsHeld(Button button) const { return Held[static_cast<std::size_t>(button)]; }
    bool WentDown(Button button) const { return Pressed[static_cast<std::size_t>(button)]; }
    bool WentUp(Button button) const { return Released[static_cast<std::size_t>(button)]; }
};

enum class MouseButton : std::uint8_t { Left, Right, Middle, Count };
enum class PadButton : std::uint8_t {
    South,
    East,
    West,
    North,
    LeftShoulder,
    RightShoulder,
    LeftStick,
    RightStick,
    Start,
    Select,
    Up,
    Down,
    Left,
    Right,
    Count
};

struct KeyboardState : ButtonStates<Key> {
    bool Present = false;
};

struct MouseState : ButtonStates<MouseButton> {
    bool Present = false;
    /// The cursor is caught and hidden, and points at nothing.
    bool Locked = false;
    /// The cursor is over the window, and the player at work there.
    bool Inside = false;
    Vector2 Position{0};
    /// Pixels since the last frame; also while the cursor is locked.
    Vector2 Movement{0};
    /// Notches: y is positive away from the hand.
    Vector2 Wheel{0};
};

struct GamepadState : ButtonStates<PadButton> {
    bool Present = false;
    std::int32_t Id = -1;
    Vector2 LeftStick{0};
    Vector2 RightStick{0};
    float LeftTrigger = 0;
    float RightTrigger = 0;
};

enum class TouchPhase : std::uint8_t { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    std::int64_t Id = 0;
    Vector2 Position{0};
    TouchPhase Phase{};
};

/// Typing for a focused text field, in the order in which it came.
struct TextEvent {
    /// Typed text in UTF-8; empty for a key.
    std::string Text;
    /// An editing key (arrows, Backspace, Enter ...), also when it repeats.
    Key Pressed = Key::Count;
    bool Shift = false;
    bool Control = false;
    /// The keyboard of a phone edits by itself: Text is then all that the field holds now, with these bytes selected.
    struct Selection {
        std::size_t Start = 0;
        std::size_t End = 0;
    };
    std::optional<Selection> Whole{};
};

/// What a player has in their hands. Keys go with the mouse.
enum class Device : std::uint8_t { Mouse, Touchscreen, Gamepad };

struct InputDevices {
    /// The one used last: it alone points at things.
    Device InUse = Device::Mouse;
    KeyboardState Keyboard;
    MouseState Mouse;
    GamepadState Gamepad;
    bool TouchscreenPresent = false;
    std::vector<Touch> Touches;
    std::vector<TextEvent> Typed;
};

}  // namespace Ordovan::Engine
