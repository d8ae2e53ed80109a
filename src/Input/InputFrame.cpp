#include "Input/InputFrame.h"

namespace Ordovan::Input {

using Engine::Key;

namespace {

Press PressOf(const Engine::MouseState& mouse, Engine::MouseButton button) {
    return {mouse.WentDown(button), mouse.IsHeld(button), mouse.WentUp(button)};
}

int DigitOf(const Engine::KeyboardState& keys) {
    for (int digit = 1; digit <= 9; ++digit) {
        if (keys.WentDown(static_cast<Key>(static_cast<int>(Key::Digit0) + digit)) ||
            keys.WentDown(static_cast<Key>(static_cast<int>(Key::Pad0) + digit))) {
            return digit;
        }
    }
    return 0;
}

}  // namespace

InputFrame InputFrame::FromDevices(const Engine::InputDevices& devices, const Engine::KeyboardState& keys) {
    const Engine::MouseState& mouse = devices.Mouse;
    const auto held = [&](Key key) { return keys.IsHeld(key) ? 1.0f : 0.0f; };
    // Even if it was let go before the frame was over: quick fingers outrun slow frames.
    const auto with = [&](Key key) { return keys.IsHeld(key) || keys.WentUp(key); };
    const auto either = [&](Key a, Key b) { return keys.IsHeld(a) || keys.IsHeld(b); };

    InputFrame frame;
    frame.Pointer = mouse.Position;
    frame.AtScreen = mouse.Inside;
    frame.Wheel = mouse.Wheel.y;
    frame.Left = PressOf(mouse, Engine::MouseButton::Left);
    frame.Right = PressOf(mouse, Engine::MouseButton::Right);
    frame.Pan = {held(Key::D) - held(Key::A), held(Key::W) - held(Key::S)};
    frame.Turn = (either(Key::E, Key::Right) ? 1.0f : 0.0f) - (either(Key::Q, Key::Left) ? 1.0f : 0.0f);
    frame.AttackMove = with(Key::F);
    frame.Reverse = with(Key::G);
    frame.Shift = with(Key::LeftShift) || with(Key::RightShift);
    frame.Control = with(Key::LeftControl) || with(Key::RightControl);
    frame.Stop = keys.WentDown(Key::X);
    frame.Scatter = keys.WentDown(Key::C);
    frame.Unload = keys.WentDown(Key::V);
    frame.Stance = keys.WentDown(Key::Z);
    frame.Ability = keys.WentDown(Key::R);
    frame.Build = keys.WentDown(Key::B);
    frame.Home = keys.WentDown(Key::H) || keys.WentDown(Key::Home);
    frame.Alert = keys.WentDown(Key::Space);
    frame.ToggleUi = keys.WentDown(Key::U);
    frame.Escape = keys.WentDown(Key::Escape);
    frame.Digit = DigitOf(keys);
    return frame;
}

}  // namespace Ordovan::Input
