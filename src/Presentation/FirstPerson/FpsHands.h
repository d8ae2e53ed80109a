#pragma once

#include "Engine/Input/InputDevices.h"

namespace Ordovan::Presentation {

/// What the player's hands do in one frame.
struct FpsInput {
    /// Degrees to the right and up.
    Engine::Vector2 Look{0};
    /// Where the player wants to go: to the right and forward, from -1 to 1.
    Engine::Vector2 Move{0};
    bool Fires = false;
    bool Zooms = false;
    /// Went down in this frame.
    bool ChangesView = false;
    bool SwitchesTorch = false;
    bool UsesAbility = false;

    /// The next frame of hands that hold on to what they hold.
    FpsInput Held() const { return {.Move = Move, .Fires = Fires, .Zooms = Zooms}; }
    /// Two pairs of hands.
    FpsInput operator+(const FpsInput& other) const;
};

/// Reads mouse, keyboard and gamepad for whoever steers a unit. A pointer that has got away pauses the play of whoever
/// uses it: the click that catches it again doesn't fire.
///
///     const FpsInput input = hands.Read(devices, seconds);
///     if (hands.WantsPointer()) ...
class FpsHands {
public:
    static constexpr float StickDeadZone = 0.18f;

    FpsInput Read(const Engine::InputDevices& devices, float seconds);
    /// The pointer is free, and nothing is steered.
    bool IsPaused() const { return isPaused_; }
    /// A click asks for it in this frame.
    bool WantsPointer() const { return wantsPointer_; }

    /// Without the dead zone around its middle.
    static Engine::Vector2 StickOf(const Engine::Vector2& raw);

private:
    void WatchPointer(const Engine::InputDevices& devices);
    Engine::Vector2 LookOf(const Engine::InputDevices& devices, float seconds);

    bool isPaused_ = false;
    bool wantsPointer_ = false;
    /// Still the click that caught the pointer.
    bool isCatching_ = false;
    float stickHeld_ = 0;
};

}  // namespace Ordovan::Presentation
