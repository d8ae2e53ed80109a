/*
 * Turns pointer and direction input into a value from 0 to 1 and places the handle and the fill to
 * match. Both kinds of input go through Choose, which calls OnChange only when the clamped value
 * differs from the one before. PlaceParts works from the stored value and lengths, so each setter
 * stores first and then calls it.
 */
#include "Engine/Ui/Controls/Slider.h"

#include <algorithm>

namespace Ordovan::Engine {

Slider::Slider(Color track, Direction grows)
    : Selectable(track), grows_(grows), fill_(Add<Image>("Fill")), handle_(Add<Image>("Handle")) {
    fill_.SetPointerTarget(false);
    handle_.SetPointerTarget(false);
    SetTintTarget(handle_);
    PlaceParts();
}

void Slider::SetValue(float value) {
    value_ = std::clamp(value, 0.0f, 1.0f);
    PlaceParts();
}

void Slider::SetHandleLength(float length) {
    handleLength_ = length;
    PlaceParts();
}

void Slider::SetThickness(float thickness) {
    thickness_ = thickness;
    PlaceParts();
}

void Slider::PlaceParts() {
    // The handle stays within the track; the fill ends in its middle.
    const float share = GrowsBackwards() ? 1 - value_ : value_;
    // Pushes the handle inwards by up to half its length: at 16 units that is 8 at share 0,
    // nothing at 0.5 and -8 at 1.
    const float shift = (0.5f - share) * handleLength_;
    const auto along = [this](float length, float across) {
        return IsVertical() ? Vector2(across, length) : Vector2(length, across);
    };
    handle_.SetPlacement({along(share, 0), along(share, 1), Anchor::Center, along(shift, 0), along(handleLength_, 0)});
    const float side = thickness_ > 0 ? 0.5f : 0;
    const float half = thickness_ / 2;
    fill_.SetPlacement(
        GrowsBackwards()
            ? Placement::Between(along(share, side), along(1, 1 - side), along(shift, -half), along(0, half))
            : Placement::Between(along(0, side), along(share, 1 - side), along(0, -half), along(shift, half)));
}

void Slider::Choose(float value) {
    const float before = value_;
    SetValue(value);
    // Works on a copy, so that the handler may replace OnChange while it runs.
    if (const auto call = value_ != before ? OnChange : nullptr) {
        call(value_);
    }
}

bool Slider::Move(Direction direction) {
    const bool vertical = direction == Direction::Up || direction == Direction::Down;
    if (vertical != IsVertical() || !IsInteractable()) {
        return false;
    }
    // The direction opposite to growth takes a tenth away. At an end the clamp keeps the value,
    // but the move still counts as used.
    Choose(value_ + (direction == grows_ ? 0.1f : -0.1f));
    return true;
}

void Slider::HearPointer(PointerPhase phase, const PointerEvent& event) {
    Selectable::HearPointer(phase, event);
    if (event.Button != MouseButton::Left || IsExpired() || !IsInteractable()) {
        return;
    }
    const std::size_t axis = IsVertical() ? 1 : 0;
    const float point = FromScreen(event.Position)[axis];
    const float room = Size()[axis] - handleLength_;
    if (phase == PointerPhase::Down) {
        const float middle = handleLength_ / 2 + room * (GrowsBackwards() ? 1 - value_ : value_);
        // A press on the handle keeps its distance from the middle, so the handle doesn't jump. On
        // a track of 100 with a handle of 16 and a value of 0.5 the middle is at 50; a press at 54
        // gives a grip of 4, and the value stays 0.5. Elsewhere the middle comes to the pointer.
        grip_ = std::abs(point - middle) <= handleLength_ / 2 ? point - middle : 0;
    }
    // A finger that comes down may still scroll.
    const PointerPhase begin = event.Touch < 0 ? PointerPhase::Down : PointerPhase::Click;
    // For a touch, Down has only set the grip; the value waits for Drag or Click.
    if (phase != begin && phase != PointerPhase::Drag) {
        return;
    }
    // A handle as long as the track leaves no room, and nothing to divide by.
    const float share = room > 0 ? std::clamp((point - grip_ - handleLength_ / 2) / room, 0.0f, 1.0f) : 0;
    Choose(GrowsBackwards() ? 1 - share : share);
}

}  // namespace Ordovan::Engine
