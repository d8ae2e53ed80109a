#pragma once

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// Which control keys and the gamepad's buttons go to.
class FocusKeeper {
public:
    explicit FocusKeeper(UserInterface& ui) : ui_(ui) {}

    /// None while it is hidden.
    Selectable* Focused() const;
    void Focus(Handle<Selectable> control);
    /// Keys have brought it there, and go on from there.
    void Walk(Selectable& control);
    Selectable* Walked() const { return walked_ == focused_ ? Focused() : nullptr; }
    bool IsTyping() const;

    void Update(const InputDevices& input);
    void GoOn(bool back);
    void Navigate(Direction direction);
    void Submit();
    void SubmitOther();

private:
    Selectable* Nearest(const Selectable& from, Direction direction) const;

    UserInterface& ui_;
    Handle<Selectable> focused_;
    Handle<Selectable> walked_;
    // Keys that ended the typing are not for the game either, until the next frame.
    bool typedThisFrame_ = false;
};

}  // namespace Ordovan::Engine
