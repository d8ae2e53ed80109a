#pragma once

#include <vector>

#include "Engine/Ui/Controls/ScrollView.h"

namespace Ordovan::Engine {

/// A press and its release.
struct Tap {
    Vector2 Down{0};
    Vector2 Up{0};
};

/// Brings the mouse and every finger to the elements below them. A finger that rests on one is its right click, and has
/// its hint shown; what has neither takes it for a slow tap.
/// Whoever presses again at once means what lay there the first time: their hands don't know yet what the first click
/// has opened or closed.
class PointerRouter {
public:
    explicit PointerRouter(UserInterface& ui) : ui_(ui) {}

    void Update(const InputDevices& input, float seconds);

    /// As a mouse that comes there for one click.
    void ClickAt(Vector2 position, MouseButton button);

    /// Where the mouse is; none without one.
    std::optional<Vector2> Hovering() const { return hovering_; }
    /// Whether a press there now would be meant for an element, even if that is gone.
    bool IsMeantForElement(Vector2 place) const;
    /// The player knows what lies there now.
    void ForgetLastPress() { lastPress_ = {}; }
    bool HasFingers() const { return !fingers_.empty(); }
    /// The player presses something, or did a moment ago.
    bool IsAtWork() const { return HasFingers() || mouse_.Button || lastPress_.Age < 1; }
    /// What the player may want explained: the topmost pointer target below the mouse, or below the finger that came
    /// first once it rests.
    Element* Hovered() const {
        return fingers_.empty() ? mouse_.Top.Get() : fingers_.front().IsSpent ? fingers_.front().Top.Get() : nullptr;
    }
    /// Clicks that the immediate layer may take in this frame.
    std::span<const Tap> Taps() const { return taps_; }

private:
    struct Pointer {
        std::int64_t Touch = -1;
        Vector2 Position{0};
        /// The topmost pointer target below it.
        Handle<Element> Top{};
        /// That one or those around it, as far as they hear pointers; the innermost first.
        std::vector<Handle<Element>> Over{};

        std::optional<MouseButton> Button{};
        Vector2 DownAt{0};
        Handle<Element> Pressed{};
        Handle<ScrollView> Scroller{};
        bool Scrolling = false;
        /// Since it went down; none once it has left that place.
        std::optional<float> RestedSeconds{};
        /// It has rested and clicked right, and means nothing more.
        bool IsSpent = false;
    };

    void UseMouse(const MouseState& mouse);
    void UseTouch(const Touch& touch, float seconds);
    void Rest(Pointer& finger, float seconds);

    void MoveTo(Pointer& pointer, Vector2 position);
    void Press(Pointer& pointer, MouseButton button);
    void Release(Pointer& pointer, bool clicks);
    void Leave(Pointer& pointer);
    void SetOver(Pointer& pointer, Element* top);
    void Drag(Pointer& pointer, const PointerEvent& event);
    /// What would hear a press there; empty for the ground. By name, since many a list is made anew after each click.
    std::string NameAt(Vector2 place) const;
    /// Somebody has just pressed there, and something else has come since.
    bool HasChanged(Vector2 place) const;

    UserInterface& ui_;
    Pointer mouse_;
    std::vector<Pointer> fingers_;
    struct PastPress {
        Vector2 Place{0};
        std::string Name{};
        /// Seconds since the hand was there.
        float Age = 1;
    } lastPress_;
    std::optional<Vector2> hovering_;
    std::vector<Tap> taps_;
};

}  // namespace Ordovan::Engine
