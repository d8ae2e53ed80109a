#pragma once

#include <optional>
#include <vector>

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// Lets a gamepad work in the interface. Start takes it there from the game and back; a modal canvas keeps it until it
/// closes. As long as it is there, the right stick scrolls and some control that can be seen has the focus.
class GamepadFocus {
public:
    explicit GamepadFocus(UserInterface& ui) : ui_(ui) {}

    void Update(const InputDevices& input, float seconds);
    void Enter(Selectable& control);
    /// There it begins when the player brings it next.
    void Guide(const Selectable& control) { next_ = control.ScreenMiddle(); }
    /// Back to the game.
    void Leave();

    /// The focus is what the player looks at.
    bool IsInside() const { return isInside_; }
    bool IsInUse() const { return isInUse_; }
    /// It is in use, and belongs to the game.
    bool Plays() const { return isInUse_ && !isInside_; }
    /// The gamepad as the game may use it.
    const GamepadState& Free() const { return free_; }
    /// The key that its button stands for: Escape goes back, Enter begins what a window is there for, PageUp and
    /// PageDown go from panel to panel.
    std::optional<Key> AsKey() const { return key_; }

private:
    void Enter();
    /// Finds another control when the focused one is gone or covered.
    void Keep();
    /// It gets the focus again once what is above it has closed.
    void Remember(Selectable& control);
    /// The last such one that can be reached; null without one.
    Selectable* FindBelow() const;
    /// The first one that can be used, when the focus comes from nowhere.
    Selectable* FindNearPlace() const;
    void Walk(const GamepadState& pad, float seconds);
    /// The list around the focus, or else the one in the middle of the screen.
    void Scroll(float notches) const;

    UserInterface& ui_;
    GamepadState free_;
    bool isInUse_ = false;
    bool isInside_ = false;
    std::optional<Key> key_;
    /// Where the focus was last.
    std::optional<Vector2> place_;
    /// Where it begins next, if not there.
    std::optional<Vector2> next_;
    /// What had it before something opened above, the latest last.
    std::vector<Handle<Selectable>> below_;
    std::optional<Direction> held_;
    float untilRepeat_ = 0;
};

}  // namespace Ordovan::Engine
