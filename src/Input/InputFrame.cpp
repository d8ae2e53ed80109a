#include "Input/InputFrame.h"

#include <algorithm>
#include <utility>

namespace Ordovan::Input {

using Engine::Key;
using Engine::PadButton;

namespace {

/// What these keys tell the selected units. The first one that went down counts.
constexpr std::pair<Key, PlayerIntent> OrderKeys[] = {
    {Key::X, PlayerIntent::Stop},      {Key::C, PlayerIntent::Scatter}, {Key::V, PlayerIntent::Unload},
    {Key::Z, PlayerIntent::SetStance}, {Key::R, PlayerIntent::Ability},
};

template <typename Button>
Press PressOf(const Engine::ButtonStates<Button>& device, Button button) {
    return {device.WentDown(button), device.IsHeld(button), device.WentUp(button)};
}

/// Past the dead zone around its middle; what is barely more is no push either.
Engine::Vector2 StickOf(const Engine::Vector2& raw) {
    constexpr float DeadZone = 0.2f;
    constexpr float LeastPush = 0.2f;
    const float length = glm::length(raw);
    const float share = std::min((length - DeadZone) / (1 - DeadZone), 1.0f);
    return share > LeastPush ? raw / length * share : Engine::Vector2(0);
}

std::optional<PlayerIntent> OrderOf(const Engine::KeyboardState& keys) {
    const auto* order = std::ranges::find_if(OrderKeys, [&](const auto& entry) { return keys.WentDown(entry.first); });
    return order != std::end(OrderKeys) ? std::optional(order->second) : std::nullopt;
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
    // Firefox keeps a right click with Shift for itself.
    frame.Queue = with(Key::N);
    frame.Control = with(Key::LeftControl) || with(Key::RightControl);
    frame.Order = OrderOf(keys);
    frame.Home = keys.WentDown(Key::H) || keys.WentDown(Key::Home);
    frame.Alert = keys.WentDown(Key::Space);
    frame.Digit = DigitOf(keys);
    return frame;
}

void InputFrame::AddGamepad(const Engine::GamepadState& pad, const Engine::Vector2& screen, float seconds) {
    /// Pixels each second.
    constexpr float PointerPace = 600;
    /// Pixels from which all of the pointer is seen.
    constexpr float Edge = 16;
    const auto held = [&](PadButton button) { return pad.IsHeld(button) ? 1.0f : 0.0f; };

    Pointer = glm::clamp(Pointer + StickOf(pad.RightStick) * (PointerPace * seconds), Engine::Vector2(Edge),
                         glm::max(screen - Edge, Edge));
    Pan += StickOf(pad.LeftStick);
    Turn += held(PadButton::RightShoulder) - held(PadButton::LeftShoulder);
    Approach = pad.RightTrigger - pad.LeftTrigger;
    Left = PressOf(pad, PadButton::South);
    Right = PressOf(pad, PadButton::West);
    if (pad.WentDown(PadButton::Down)) {
        Order = PlayerIntent::Stop;
    }
    Home |= pad.WentDown(PadButton::LeftStick);
    Alert |= pad.WentDown(PadButton::Up);
    NextGroup = pad.WentDown(PadButton::Right);
    Cancel = pad.WentDown(PadButton::East);
}

}  // namespace Ordovan::Input
