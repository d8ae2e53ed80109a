#include "Engine/Ui/FocusKeeper.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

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
        if (control->TakesTyping()) {
            ui_.Show(*control);
        }
        control->FocusChanged(true);
    }
}

bool FocusKeeper::IsTyping() const {
    const Selectable* control = Focused();
    return typedThisFrame_ || (control && control->TakesTyping());
}

void FocusKeeper::Update(const InputDevices& input) {
    if (!Focused() || (focused_->TakesTyping() && !focused_->IsInteractable())) {
        Focus(nullptr);
    }
    typedThisFrame_ = false;
    typedThisFrame_ = IsTyping();
    for (const TextEvent& event : input.Typed) {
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
    Focus(current == fields.end() || current + 1 == fields.end() ? *fields.front() : *current[1]);
}

void FocusKeeper::Navigate(Direction direction) {
    Selectable* control = Focused();
    if (!control || control->Move(direction)) {
        return;
    }
    if (Selectable* next = Nearest(*control, direction)) {
        ui_.Show(*next);
        Focus(next);
    }
}

Selectable* FocusKeeper::Nearest(const Selectable& from, Direction direction) const {
    const Vector2 start = from.ScreenMiddle();
    Selectable* nearest = nullptr;
    float best = INFINITY;
    for (Selectable* control : ui_.Controls()) {
        if (control == &from || !control->IsInteractable() || !ui_.IsWithinReach(*control)) {
            continue;
        }
        const Vector2 way = control->ScreenMiddle() - start;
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
