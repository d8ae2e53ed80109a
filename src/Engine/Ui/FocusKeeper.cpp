/*
 * Holds the control that has the focus and finds the one that gets it next, either in turn among
 * the fields for typing or by direction on the screen. Changes pass through Focus, which tells the
 * old control and then the new one. The other methods ask Focused, for which a hidden control is
 * none, although focused_ holds it until Update lets go of it. walked_ marks a focus that keys
 * have brought, and counts only while it equals focused_.
 */
#include "Engine/Ui/FocusKeeper.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

// Limits the angle: a control may lie aside by three times the distance between the two middles
// along the way, not more.
constexpr float AsideAtMost = 3;
/// Of the smaller one: what lies beside more of it isn't ahead.
constexpr float OverlapAtMost = 0.25f;
// One unit aside costs as much as three ahead.
constexpr float Detour = 3;
constexpr float Slant = 0.1f;

/// A span along one axis, counted in the direction in which the focus goes.
struct Span {
    float From;
    float To;

    float Length() const { return To - From; }
    float Middle() const { return (From + To) / 2; }
    /// How far the other one lies from it; 0 when they overlap.
    float GapTo(const Span& other) const { return std::max({other.From - To, From - other.To, 0.0f}); }
};

struct Place {
    Span Along;
    Span Across;
};

Place PlaceOf(const Selectable& control, Direction direction) {
    const Rectangle bounds = control.ScreenBounds();
    const Span x{bounds.X, bounds.X + bounds.Width};
    const Span y{bounds.Y, bounds.Y + bounds.Height};
    switch (direction) {
        case Direction::Left:
            // Negated and swapped, so that ahead always means larger numbers. Going left from
            // 100..180 to 20..80 compares {-180, -100} with {-80, -20}, a gap of 20.
            return {{-x.To, -x.From}, y};
        case Direction::Right:
            return {x, y};
        case Direction::Up:
            return {y, x};
        default:
            return {{-y.To, -y.From}, x};
    }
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
    // Set before anybody is told, so that a control asking during FocusChanged already sees the
    // new state.
    focused_ = control;
    if (before) {
        before->FocusChanged(false);
    }
    // Tested only after the old control's call, which may have destroyed the new one.
    if (control) {
        if (control->TakesTyping()) {
            ui_.Show(*control);
        }
        control->FocusChanged(true);
    }
}

void FocusKeeper::Walk(Selectable& control) {
    Focus(control);
    // Set even if the control had the focus already: a clicked one becomes a walked one.
    walked_ = control;
}

bool FocusKeeper::IsTyping() const {
    const Selectable* control = Focused();
    return typedThisFrame_ || (control && control->TakesTyping());
}

void FocusKeeper::Update(const InputDevices& input) {
    // A hidden control loses the focus for good and doesn't get it back by reappearing. A disabled
    // one loses it only if it takes typing.
    if (!Focused() || (focused_->TakesTyping() && !focused_->IsInteractable())) {
        Focus(nullptr);
    }
    // Cleared first because IsTyping reads it too; otherwise it would stay true once set. It is
    // taken before the events below, which may end the typing.
    typedThisFrame_ = false;
    typedThisFrame_ = IsTyping();
    for (const TextEvent& event : input.Typed) {
        // Asked anew for each event, as the one before may have moved the focus.
        if (Selectable* control = Focused()) {
            control->OnTyped(event);
        }
    }
}

void FocusKeeper::Submit() {
    if (Selectable* control = Focused()) {
        control->Submit();
    }
}

void FocusKeeper::SubmitOther() {
    if (Selectable* control = Focused(); control && control->IsInteractable()) {
        control->HearPointer(PointerPhase::Click, {.Position = control->ScreenMiddle(), .Button = MouseButton::Right});
    }
}

void FocusKeeper::GoOn(bool back) {
    std::vector<Selectable*> fields = ui_.Controls();
    std::erase_if(fields, [](const Selectable* control) {
        return !control->TakesTyping() || !control->IsVisible() || !control->IsInteractable();
    });
    if (fields.empty()) {
        return;
    }
    if (back) {
        std::ranges::reverse(fields);
    }
    const auto current = std::ranges::find(fields, Focused());
    // With fields A, B and C, B leads to C, and C around to A. If none of them has the focus, it
    // begins with the first, which is the last one when going back.
    Focus(current == fields.end() || current + 1 == fields.end() ? *fields.front() : *current[1]);
}

void FocusKeeper::Navigate(Direction direction) {
    Selectable* control = Focused();
    // Move answers true when the control has used the direction itself; the focus then stays.
    if (!control || control->Move(direction)) {
        return;
    }
    Selectable* next = control->NeighborAt(direction).Get();
    if (!next || !next->IsInteractable() || !ui_.IsWithinReach(*next)) {
        next = Nearest(*control, direction);
    }
    if (next) {
        ui_.Show(*next);
        // A walked focus stays a walked one.
        Walked() ? Walk(*next) : Focus(next);
    }
}

Selectable* FocusKeeper::Nearest(const Selectable& from, Direction direction) const {
    const Place start = PlaceOf(from, direction);
    Selectable* nearest = nullptr;
    float best = INFINITY;
    for (Selectable* control : ui_.Controls()) {
        if (control == &from || !control->IsInteractable() || !ui_.IsWithinReach(*control)) {
            continue;
        }
        const Place place = PlaceOf(*control, direction);
        const float ahead = start.Along.GapTo(place.Along);
        const float aside = start.Across.GapTo(place.Across);
        // It begins ahead, and not hardly so.
        const float overlap = OverlapAtMost * std::min(start.Along.Length(), place.Along.Length());
        // From 0..100 to a control at 80..160, the overlap allowed is a quarter of 80, so 20:
        // beginning at 80 it just counts as ahead, at 79 it doesn't. One whose middle lies behind
        // fails the second test, since its limit is negative.
        if (place.Along.From < start.Along.To - overlap ||
            aside > AsideAtMost * (place.Along.Middle() - start.Along.Middle())) {
            continue;
        }
        // What lies aside counts as farther away than it is. Among equals, the chosen one, or else the one that is most
        // in line.
        const float slant = control->IsChosen() ? -1 : std::abs(place.Across.Middle() - start.Across.Middle());
        // Something 50 ahead in line, middles 10 apart, costs 51. Something 20 ahead but 12 aside,
        // middles 40 apart, costs 20 + 36 + 4 = 60 and loses.
        const float distance = ahead + Detour * aside + Slant * slant;
        // On a tie, the earlier one in Controls stays.
        if (distance < best) {
            best = distance;
            nearest = control;
        }
    }
    return nearest;
}

}  // namespace Ordovan::Engine
