#include "Presentation/FirstPerson/FpsHands.h"

#include <algorithm>

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float DegreesPerPixel = 0.25f;
constexpr float StickDegreesPerSecond = 220;
/// A stick reaches its full pace softly. Small pushes don't wait for that.
constexpr float StickRampSeconds = 0.35f;
constexpr float TriggerThreshold = 0.35f;

Vector2 MoveOf(const KeyboardState& keys, const GamepadState& gamepad) {
    const auto axis = [&](Key plus, Key arrowPlus, Key minus, Key arrowMinus) {
        return static_cast<float>((keys.IsHeld(plus) || keys.IsHeld(arrowPlus)) -
                                  (keys.IsHeld(minus) || keys.IsHeld(arrowMinus)));
    };
    const Vector2 held(axis(Key::D, Key::Right, Key::A, Key::Left), axis(Key::W, Key::Up, Key::S, Key::Down));
    return glm::clamp(held + FpsHands::StickOf(gamepad.LeftStick), Vector2(-1), Vector2(1));
}

}  // namespace

Vector2 FpsHands::StickOf(const Vector2& raw) {
    const float length = glm::length(raw);
    return length > StickDeadZone ? raw / length * std::min((length - StickDeadZone) / (1 - StickDeadZone), 1.0f)
                                  : Vector2(0);
}

FpsInput FpsInput::operator+(const FpsInput& other) const {
    return {.Look = Look + other.Look,
            .Move = glm::clamp(Move + other.Move, Vector2(-1), Vector2(1)),
            .Fires = Fires || other.Fires,
            .Zooms = Zooms || other.Zooms,
            .ChangesView = ChangesView != other.ChangesView,
            .SwitchesTorch = SwitchesTorch != other.SwitchesTorch,
            .UsesAbility = UsesAbility || other.UsesAbility};
}

void FpsHands::WatchPointer(const InputDevices& devices) {
    const MouseState& mouse = devices.Mouse;
    isPaused_ = !mouse.Locked && devices.InUse == Device::Mouse;
    wantsPointer_ = isPaused_ && mouse.WentDown(MouseButton::Left);
    isCatching_ = wantsPointer_ || (isCatching_ && mouse.IsHeld(MouseButton::Left));
}

Vector2 FpsHands::LookOf(const InputDevices& devices, float seconds) {
    const Vector2 stick = StickOf(devices.Gamepad.RightStick);
    stickHeld_ = stick == Vector2(0) ? 0 : stickHeld_ + seconds;
    // Slow near the middle, for a fine aim, and fast at the rim.
    const float push = glm::length(stick);
    const float share = std::min(push * push, glm::smoothstep(0.0f, StickRampSeconds, stickHeld_));
    const Vector2 turn = push > 0 ? stick / push * (share * StickDegreesPerSecond * seconds) : Vector2(0);
    return devices.Mouse.Movement * DegreesPerPixel + turn;
}

FpsInput FpsHands::Read(const InputDevices& devices, float seconds) {
    WatchPointer(devices);
    if (isPaused_) {
        return {};
    }
    const KeyboardState& keys = devices.Keyboard;
    const GamepadState& gamepad = devices.Gamepad;
    // A quick click or key may be over before a slow frame is.
    const bool pulls = devices.Mouse.IsHeld(MouseButton::Left) || devices.Mouse.WentDown(MouseButton::Left);
    return {.Look = LookOf(devices, seconds),
            .Move = MoveOf(keys, gamepad),
            .Fires = (pulls && !isCatching_) || gamepad.RightTrigger >= TriggerThreshold,
            .Zooms = devices.Mouse.IsHeld(MouseButton::Right) || gamepad.LeftTrigger >= TriggerThreshold,
            .ChangesView = keys.WentDown(Key::V) || gamepad.WentDown(PadButton::RightStick),
            .SwitchesTorch = keys.WentDown(Key::L) || keys.WentDown(Key::T),
            .UsesAbility =
                keys.WentDown(Key::R) || keys.WentDown(Key::LeftShift) || gamepad.WentDown(PadButton::LeftStick)};
}

}  // namespace Ordovan::Presentation
