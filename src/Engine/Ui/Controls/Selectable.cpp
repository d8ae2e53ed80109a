/*
 * Keeps the tint of a control in step with its state. Pointer events, focus and interactability
 * lead to FollowState, which starts a fade from the tint now shown; Tick then carries it towards
 * the tint of the state until the fade is over. SetTints and SetTintTarget skip the fade and put
 * the tint in place at once.
 */
#include "Engine/Ui/Controls/Selectable.h"

#include <algorithm>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

Selectable::Selectable(const Sprite& sprite, Color color, ImageMode mode)
    : Image(sprite, color, mode), tints_(Tints{}), tintTarget_(this) {
    Tint(TintOfState());
}

void Selectable::SetTints(const std::optional<Tints>& tints) {
    tints_ = tints;
    Tint(TintOfState());
}

void Selectable::SetTintTarget(Image& image) {
    // The image that is let go gets the default tint back, or it would keep the last one.
    if (tintTarget_) {
        tintTarget_->SetTint({});
    }
    tintTarget_ = image;
    Tint(TintOfState());
}

bool Selectable::IsFocused() const {
    return IsAttached() && Ui().Focused() == this;
}

Vector2 Selectable::ScreenMiddle() const {
    const Rectangle bounds = ScreenBounds();
    return {bounds.X + bounds.Width / 2, bounds.Y + bounds.Height / 2};
}

Color Selectable::TintOfState() const {
    if (!tints_) {
        return {};
    }
    // The first that holds wins: a control that is pressed, focused and hovered shows Pressed, and
    // a disabled one shows Disabled whatever else is true.
    return !IsInteractable() ? tints_->Disabled
           : pressed_        ? tints_->Pressed
           : IsFocused()     ? tints_->Selected
           : hovered_        ? tints_->Highlighted
                             : tints_->Normal;
}

void Selectable::Tint(Color tint) {
    shown_ = tint;
    faded_ = 1;
    if (tintTarget_) {
        tintTarget_->SetTint(tint);
    }
}

void Selectable::FollowState() {
    if (!seen_) {
        Tint(TintOfState());
        return;
    }
    // Starts from the tint on screen, not from that of the old state, so that a change in the
    // middle of a fade makes no jump.
    from_ = shown_;
    faded_ = 0;
    StartTicking();
}

void Selectable::Draw(Painter& painter) const {
    seen_ = true;
    Image::Draw(painter);
}

bool Selectable::Tick(float seconds) {
    // Asked again at each tick, since the state may change on the way.
    const Color aim = TintOfState();
    const float length = tints_ ? tints_->FadeSeconds : 0;
    // With 0.08 seconds a tick of 0.02 adds a quarter. A length of 0 ends the fade at once,
    // without a division.
    faded_ = length > 0 ? std::min(1.0f, faded_ + seconds / length) : 1;
    shown_ = Mix(from_, aim, faded_);
    if (tintTarget_) {
        tintTarget_->SetTint(shown_);
    }
    return faded_ < 1;
}

void Selectable::InteractableChanged() {
    FollowState();
    Image::InteractableChanged();
}

void Selectable::HearPointer(PointerPhase phase, const PointerEvent& event) {
    const bool wasHovered = hovered_;
    const bool wasPressed = pressed_;
    if (phase == PointerPhase::Enter || phase == PointerPhase::Leave) {
        hovered_ = phase == PointerPhase::Enter;
    } else if (event.Button == MouseButton::Left && phase != PointerPhase::Drag) {
        // A drag leaves the press as it is; the other phases of the left button, apart from Down,
        // end it.
        pressed_ = phase == PointerPhase::Down;
    }
    if (hovered_ != wasHovered || pressed_ != wasPressed) {
        FollowState();
    }
    Image::HearPointer(phase, event);
}

}  // namespace Ordovan::Engine
