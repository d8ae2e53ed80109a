#include "Engine/Ui/FocusKeeper.h"

#include <cmath>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

constexpr float FirstRepeat = 0.5f;
constexpr float NextRepeat = 0.15f;

Vector2 WayOf(Direction direction) {
    switch (direction) {
        case Direction::Left:
            return {-1, 0};
        case Direction::Right:
            return {1, 0};
        case Direction::Up:
            return {0, 1};
        default:
            return {0, -1};
    }
}

std::optional<Direction> DirectionOf(const GamepadState& pad) {
    const Vector2 stick = pad.LeftStick;
    const bool across = std::abs(stick.x) > std::abs(stick.y);
    if (pad.IsHeld(PadButton::Left) || (across && stick.x < -0.5f)) {
        return Direction::Left;
    }
    if (pad.IsHeld(PadButton::Right) || (across && stick.x > 0.5f)) {
        return Direction::Right;
    }
    if (pad.IsHeld(PadButton::Up) || (!across && stick.y > 0.5f)) {
        return Direction::Up;
    }
    if (pad.IsHeld(PadButton::Down) || (!across && stick.y < -0.5f)) {
        return Direction::Down;
    }
    return std::nullopt;
}

Vector2 MiddleOf(const Selectable& control) {
    const Rectangle bounds = control.ScreenBounds();
    return {bounds.X + bounds.Width / 2, bounds.Y + bounds.Height / 2};
}

}  // namespace

Selectable* FocusKeeper::Focused() const {
    Selectable* control = focused_.Get();
    return control && control->IsVisible() ? control : nullptr;
}

void FocusKeeper::Focus(Handle<Selectable> control) {
    if (focused_ == control) {
        return;
    }
    const Handle<Selectable> before = focused_;
    focused_ = control;
    if (before) {
        before->FocusChanged(false);
    }
    if (control) {
        control->FocusChanged(true);
    }
}

bool FocusKeeper::IsTyping() const {
    const Selectable* control = Focused();
    return typedThisFrame_ || (control && control->TakesTyping());
}

void FocusKeeper::Update(const InputDevices& input, float seconds) {
    if (!Focused() || !focused_->IsInteractable()) {
        Focus(nullptr);
    }
    typedThisFrame_ = false;
    typedThisFrame_ = IsTyping();
    for (const TextEvent& event : input.Typed) {
        if (Selectable* control = Focused()) {
            control->OnTyped(event);
        }
    }
    if (GamepadNavigation && input.Gamepad.Present && Focused()) {
        UseGamepad(input.Gamepad, seconds);
    }
}

void FocusKeeper::UseGamepad(const GamepadState& pad, float seconds) {
    const std::optional<Direction> direction = DirectionOf(pad);
    untilRepeat_ -= seconds;
    if (direction && (direction != held_ || untilRepeat_ <= 0)) {
        untilRepeat_ = direction == held_ ? NextRepeat : FirstRepeat;
        Navigate(*direction);
    }
    held_ = direction;
    if (pad.WentDown(PadButton::South)) {
        Submit();
    } else if (pad.WentDown(PadButton::East)) {
        Focus(nullptr);
    }
}

void FocusKeeper::Submit() {
    if (Selectable* control = Focused()) {
        control->Submit();
    }
}

void FocusKeeper::Navigate(Direction direction) {
    Selectable* control = Focused();
    if (!control || control->Move(direction)) {
        return;
    }
    const Handle<Selectable> neighbour = control->Neighbour(direction);
    if (Selectable* next = neighbour ? neighbour.Get() : Nearest(*control, direction)) {
        Focus(next);
    }
}

Selectable* FocusKeeper::Nearest(const Selectable& from, Direction direction) const {
    const Vector2 start = MiddleOf(from);
    Selectable* nearest = nullptr;
    float best = INFINITY;
    for (Selectable* control : ui_.Controls()) {
        if (control == &from || !control->IsVisible() || !control->IsInteractable()) {
            continue;
        }
        const Vector2 way = MiddleOf(*control) - start;
        const float ahead = glm::dot(way, WayOf(direction));
        // What lies aside counts as farther away than it is, and nothing counts that is hardly ahead.
        if (ahead <= 0.3f * glm::length(way)) {
            continue;
        }
        const float lengthSquared = glm::dot(way, way);
        const float distance = lengthSquared * lengthSquared / (ahead * ahead);
        if (distance < best) {
            best = distance;
            nearest = control;
        }
    }
    return nearest;
}

}  // namespace Ordovan::Engine
