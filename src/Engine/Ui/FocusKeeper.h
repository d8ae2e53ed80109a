#pragma once

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// Which control keys and the gamepad go to.
class FocusKeeper {
public:
    explicit FocusKeeper(const UserInterface& ui) : ui_(ui) {}

    /// None while it is hidden.
    Selectable* Focused() const;
    void Focus(Handle<Selectable> control);
    bool IsTyping() const;

    void Update(const InputDevices& input, float seconds);
    void Navigate(Direction direction);
    void Submit();

    bool GamepadNavigation = true;

private:
    void UseGamepad(const GamepadState& pad, float seconds);
    Selectable* Nearest(const Selectable& from, Direction direction) const;

    const UserInterface& ui_;
    Handle<Selectable> focused_;
    // Keys that ended the typing are not for the game either, until the next frame.
    bool typedThisFrame_ = false;
    std::optional<Direction> held_;
    float untilRepeat_ = 0;
};

}  // namespace Ordovan::Engine
