#include "Engine/Ui/PointerRouter.h"

#include <algorithm>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

// A press that moves farther, in units of the canvas, becomes a scroll. A mouse slips while it clicks, and has a wheel.
constexpr float ScrollThreshold(bool isFinger) {
    return isFinger ? 8 : 16;
}
constexpr float LongPressSeconds = 0.55f;
// A press so soon and so near, in units of the canvas, means what lay there before.
constexpr float AgainSeconds = 0.45f;
constexpr float AgainDistance = 24;
// A slow picture doesn't make a tap a long press, or two taps two clicks.
constexpr float MostOfAFrame = 0.1f;

template <typename Kind>
Kind* NearestOf(Element* element) {
    while (element) {
        if (auto* found = dynamic_cast<Kind*>(element)) {
            return found;
        }
        element = element->Parent();
    }
    return nullptr;
}

}  // namespace

void PointerRouter::Update(const InputDevices& input, float seconds) {
    taps_.clear();
    hovering_.reset();
    lastPress_.Age += std::min(seconds, MostOfAFrame);
    if (input.Mouse.Present && !input.Mouse.Locked) {
        UseMouse(input.Mouse);
        hovering_ = mouse_.Position;
    } else {
        Leave(mouse_);
    }
    for (const Touch& touch : input.Touches) {
        UseTouch(touch, seconds);
    }
}

void PointerRouter::ClickAt(Vector2 position, MouseButton button) {
    Pointer pointer;
    MoveTo(pointer, position);
    Press(pointer, button);
    Release(pointer, true);
    Leave(pointer);
}

void PointerRouter::UseMouse(const MouseState& mouse) {
    MoveTo(mouse_, mouse.Position);
    for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
        if (mouse_.Button == button && (mouse.WentUp(button) || !mouse.IsHeld(button))) {
            Release(mouse_, mouse.WentUp(button));
        }
        if (!mouse_.Button && mouse.WentDown(button)) {
            Press(mouse_, button);
            // Down and up between two frames.
            if (!mouse.IsHeld(button)) {
                Release(mouse_, mouse.WentUp(button));
            }
        }
    }
    if (mouse.Wheel != Vector2(0)) {
        if (auto* view = NearestOf<ScrollView>(mouse_.Top.Get())) {
            view->Wheel(mouse.Wheel);
            ForgetLastPress();
        }
    }
}

void PointerRouter::UseTouch(const Touch& touch, float seconds) {
    auto finger = std::ranges::find(fingers_, touch.Id, &Pointer::Touch);
    if (finger == fingers_.end()) {
        if (touch.Phase != TouchPhase::Began) {
            return;
        }
        fingers_.push_back({.Touch = touch.Id, .Position = touch.Position});
        finger = fingers_.end() - 1;
    }
    MoveTo(*finger, touch.Position);
    if (touch.Phase == TouchPhase::Began) {
        Press(*finger, MouseButton::Left);
    } else if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled) {
        Release(*finger, touch.Phase == TouchPhase::Ended);
        Leave(*finger);
        fingers_.erase(finger);
    } else {
        Rest(*finger, seconds);
    }
}

void PointerRouter::Rest(Pointer& finger, float seconds) {
    if (!finger.Top || !finger.RestedSeconds) {
        return;
    }
    if (glm::distance(finger.Position, finger.DownAt) > ScrollThreshold(true) * finger.Top->Root().Scale()) {
        finger.RestedSeconds.reset();
        return;
    }
    *finger.RestedSeconds += std::min(seconds, MostOfAFrame);
    if (*finger.RestedSeconds < LongPressSeconds) {
        return;
    }
    finger.RestedSeconds.reset();
    const Handle<Element> pressed = finger.Pressed;
    if (pressed && !pressed->pointerCalls_ && !finger.Top->Explained()) {
        // There is nothing to read, and only one thing to do: a slow tap is a tap.
        return;
    }
    finger.IsSpent = true;
    const PointerEvent event{.Position = finger.Position, .Button = MouseButton::Right, .Touch = finger.Touch};
    for (const PointerPhase phase : {PointerPhase::Down, PointerPhase::Up, PointerPhase::Click}) {
        if (pressed) {
            pressed->HearPointer(phase, event);
        }
    }
}

void PointerRouter::SetOver(Pointer& pointer, Element* top) {
    pointer.Top = top;
    std::vector<Handle<Element>> over;
    for (Element* element = top; element; element = element->Parent()) {
        if (element->HearsPointers()) {
            over.emplace_back(element);
        }
    }
    if (over == pointer.Over) {
        return;
    }
    const std::vector<Handle<Element>> before = std::exchange(pointer.Over, over);
    const PointerEvent event{.Position = pointer.Position, .Touch = pointer.Touch};
    for (const Handle<Element>& element : before) {
        if (element && std::ranges::find(over, element) == over.end()) {
            element->HearPointer(PointerPhase::Leave, event);
        }
    }
    for (const Handle<Element>& element : over) {
        if (element && std::ranges::find(before, element) == before.end()) {
            element->HearPointer(PointerPhase::Enter, event);
        }
    }
}

void PointerRouter::MoveTo(Pointer& pointer, Vector2 position) {
    const Vector2 movement = position - pointer.Position;
    pointer.Position = position;
    const std::vector<Element*> hits =
        ui_.Immediate().HasButtonAt(position) ? std::vector<Element*>{} : ui_.HitsAt(position);
    SetOver(pointer, hits.empty() ? nullptr : hits.front());
    if (pointer.Button && movement != Vector2(0)) {
        Drag(pointer, {position, movement, *pointer.Button, pointer.Touch});
    }
}

void PointerRouter::Drag(Pointer& pointer, const PointerEvent& event) {
    if (ScrollView* view = pointer.Scroller.Get()) {
        if (pointer.Scrolling) {
            view->Drag(event.Movement);
            return;
        }
        const Vector2 way = pointer.Position - pointer.DownAt;
        const bool isFinger = pointer.Touch >= 0;
        const bool isFar = glm::length(way) > ScrollThreshold(isFinger) * view->Root().Scale();
        Element* pressed = pointer.Pressed.Get();
        const bool isTaken = pressed && pressed->IsWithin(*view) && pressed->TakesDrag(way, isFinger);
        if (isFar && !isTaken) {
            pointer.Scrolling = true;
            if (pressed) {
                pressed->HearPointer(PointerPhase::Up, event);
            }
            pointer.Pressed = nullptr;
            return;
        }
        if (isFinger && !isFar) {
            return;
        }
        // However it goes on.
        pointer.Scroller = isTaken ? nullptr : pointer.Scroller;
    }
    if (pointer.Pressed) {
        pointer.Pressed->HearPointer(PointerPhase::Drag, event);
    }
}

std::string PointerRouter::NameAt(Vector2 place) const {
    const std::vector<Element*> hits = ui_.HitsAt(place);
    const Element* element = hits.empty() ? nullptr : hits.front();
    while (element && element->Parent() && !element->HearsPointers()) {
        element = element->Parent();
    }
    return element ? element->Root().Name() + "/" + element->Name() : "";
}

bool PointerRouter::HasChanged(Vector2 place) const {
    return lastPress_.Age < AgainSeconds && glm::distance(place, lastPress_.Place) < AgainDistance * ui_.Scale() &&
           NameAt(lastPress_.Place) != lastPress_.Name;
}

bool PointerRouter::IsMeantForElement(Vector2 place) const {
    return HasChanged(place) ? !lastPress_.Name.empty() : !ui_.HitsAt(place).empty();
}

void PointerRouter::Press(Pointer& pointer, MouseButton button) {
    const bool isLate = HasChanged(pointer.Position);
    if (!isLate) {
        lastPress_ = {.Place = pointer.Position, .Name = NameAt(pointer.Position)};
    }
    lastPress_.Age = 0;
    pointer.Button = button;
    pointer.DownAt = pointer.Position;
    pointer.Pressed = pointer.Over.empty() ? nullptr : pointer.Over.front();
    pointer.Scroller = button == MouseButton::Left && !isLate ? NearestOf<ScrollView>(pointer.Top.Get()) : nullptr;
    // Nor does whoever stops a list that glides mean what stands there.
    pointer.Scrolling = isLate || (pointer.Scroller && pointer.Scroller->Stop());
    pointer.RestedSeconds = 0;
    pointer.IsSpent = false;
    if (pointer.Scrolling) {
        pointer.Pressed = nullptr;
        return;
    }
    // A finger may still scroll.
    if (button == MouseButton::Left && pointer.Touch < 0) {
        Selectable* control = NearestOf<Selectable>(pointer.Top.Get());
        ui_.Focus(control && control->IsInteractable() ? control : nullptr);
    }
    if (pointer.Pressed) {
        pointer.Pressed->HearPointer(PointerPhase::Down, {pointer.Position, {0, 0}, button, pointer.Touch});
    }
}

void PointerRouter::Release(Pointer& pointer, bool clicks) {
    clicks = clicks && !pointer.IsSpent;
    const PointerEvent event{pointer.Position, {0, 0}, *std::exchange(pointer.Button, std::nullopt), pointer.Touch};
    lastPress_.Age = 0;
    if (glm::distance(pointer.Position, pointer.DownAt) > ScrollThreshold(pointer.Touch >= 0) * ui_.Scale()) {
        // Whoever scrolls on takes hold of what has come there.
        ForgetLastPress();
    }
    if (clicks && event.Button == MouseButton::Left && !pointer.Scrolling) {
        taps_.push_back({pointer.DownAt, pointer.Position});
        if (pointer.Touch >= 0) {
            Selectable* control = NearestOf<Selectable>(pointer.Top.Get());
            ui_.Focus(control && control->IsInteractable() ? control : nullptr);
        }
    }
    if (pointer.Scrolling && pointer.Scroller) {
        pointer.Scroller->EndDrag();
    }
    const Handle<Element> pressed = std::exchange(pointer.Pressed, nullptr);
    if (pressed) {
        pressed->HearPointer(PointerPhase::Up, event);
    }
    if (pressed && clicks && std::ranges::find(pointer.Over, pressed) != pointer.Over.end()) {
        pressed->HearPointer(PointerPhase::Click, event);
    }
}

void PointerRouter::Leave(Pointer& pointer) {
    if (pointer.Button) {
        Release(pointer, false);
    }
    SetOver(pointer, nullptr);
}

}  // namespace Ordovan::Engine
