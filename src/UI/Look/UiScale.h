#pragma once

#include "Engine/Math.h"
#include "Engine/System/DeviceFacts.h"

namespace Ordovan::Engine {
class StoredSettings;
class UserInterface;
}  // namespace Ordovan::Engine

namespace Ordovan::UI {

/// How large the interface is: as the screen needs it, times what the player likes.
///
///     scale.StepBy(+1);                               // from the settings: 100% becomes 105%
class UiScale {
public:
    static constexpr float Smallest = 0.75f;
    static constexpr float Largest = 1.75f;
    static constexpr float Step = 0.05f;

    UiScale(Engine::UserInterface& ui, Engine::StoredSettings& stored, Engine::PlatformKind platform);

    /// The player's own part; 1 is as made.
    float User() const { return user_; }
    /// Takes the nearest step, and stores it.
    void SetUser(float factor);
    /// As much of it as the window has room for.
    float Fitting() const;
    void StepBy(int steps);
    /// Whether that would change anything.
    bool CanStepBy(int steps) const;

    /// For the window as it is now: its density (0 when unknown) and its size in pixels. A small window takes back what
    /// the player would like to have larger, since everything has to find room.
    void FitScreen(float density, Engine::Vector2 size, bool touch = false);
    /// Pixels per unit, before the player's own part.
    float OfScreen() const { return screen_; }

    /// Pixels per unit that a screen needs.
    static float ForScreen(Engine::PlatformKind platform, float density, float height);

private:
    void Apply();

    Engine::UserInterface& ui_;
    Engine::StoredSettings& stored_;
    Engine::PlatformKind platform_;
    float user_;
    float screen_ = 1;
    float most_ = 6;
};

}  // namespace Ordovan::UI
