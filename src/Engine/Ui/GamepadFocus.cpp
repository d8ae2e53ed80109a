/*
 * Turns the gamepad's state of each frame into moves of the focus, into a key, or into input that
 * the game may use. Update first lets Keep make sure that some reachable control has the focus,
 * then enters, leaves or walks. A lost focus is found again from three memories: below_ for
 * controls that something covered, place_ for where it was last, next_ for where it is to begin.
 * The frame that goes in or out neither walks nor fills free_, so one press doesn't act on both
 * sides.
 */
#include "Engine/Ui/GamepadFocus.h"

#include <algorithm>
#include <cmath>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

constexpr float RepeatSeconds = 0.25f;
constexpr float StickThreshold = 0.2f;
constexpr float NotchesPerSecond = 12;

std::optional<Direction> DirectionOf(const GamepadState& pad) {
    const Vector2 stick = pad.LeftStick;
    // The stronger axis decides: (-0.7, 0.6) is left, (0.5, 0.9) is up. The tests run in a fixed
    // order, so Left held on the pad wins over a stick pushed up.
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

/// Null outside of all lists.
ScrollView* ListAround(Element* element) {
    while (element && !dynamic_cast<ScrollView*>(element)) {
        element = element->Parent();
    }
    // The loop ended either at null or at a proven ScrollView, so the plain cast is enough.
    return static_cast<ScrollView*>(element);
}

}  // namespace

void GamepadFocus::Update(const InputDevices& input, float seconds) {
    const GamepadState& pad = input.Gamepad;
    const bool wasInUse = std::exchange(isInUse_, pad.Present && input.InUse == Device::Gamepad);
    free_ = {};
    key_.reset();
    if (!isInUse_) {
        // The memories stay, so the gamepad can take up where it was.
        isInside_ = false;
        return;
    }
    // What a click left focused is not where the gamepad wants to go.
    if (!wasInUse && !ui_.IsTyping()) {
        ui_.Focus(nullptr);
    }
    // Taken before Keep, which may change isInside_ itself, as when a modal canvas has just
    // opened.
    const bool wasInside = isInside_;
    Keep();
    const bool isModal = ui_.HasModal();
    // At most one key a frame, the first that fits. East is Escape only in a modal canvas;
    // elsewhere it leaves the interface further down. Select works even while the gamepad belongs
    // to the game.
    if (pad.WentDown(PadButton::Select) || (isModal && pad.WentDown(PadButton::East))) {
        key_ = Key::Escape;
    } else if (isModal && pad.WentDown(PadButton::Start)) {
        key_ = Key::Enter;
    } else if (isInside_ && pad.WentDown(PadButton::LeftShoulder)) {
        key_ = Key::PageUp;
    } else if (isInside_ && pad.WentDown(PadButton::RightShoulder)) {
        key_ = Key::PageDown;
    }
    if (!isModal && (pad.WentDown(PadButton::Start) || (isInside_ && pad.WentDown(PadButton::East)))) {
        isInside_ ? Leave() : Enter();
    } else if (isInside_ && wasInside) {
        Walk(pad, seconds);
    }
    if (!isInside_ && !wasInside) {
        free_ = pad;
    }
}

void GamepadFocus::Enter() {
    isInside_ = true;
    if (next_) {
        // Used up here. Both the remembered controls and the present focus have to go, because
        // Keep would prefer either to a place.
        place_ = std::exchange(next_, std::nullopt);
        below_.clear();
        ui_.Focus(nullptr);
    }
    // Takes isInside_ back if there is nothing to focus.
    Keep();
}

void GamepadFocus::Enter(Selectable& control) {
    // Below a window, it waits until that closes.
    const bool isBelow = ui_.HasModal() && !std::ranges::count(ui_.Controls(), &control);
    if (!isInUse_ || isBelow) {
        // Not lost: Keep finds it in below_ once it is within reach and nothing else has the
        // focus.
        Remember(control);
        return;
    }
    // The player was elsewhere, and goes on there.
    next_ = next_ ? next_ : place_;
    isInside_ = true;
    ui_.Focus(control);
}

void GamepadFocus::Leave() {
    if (const Selectable* control = ui_.Focused()) {
        // The game's own pointer may have clicked it.
        place_ = control->ScreenMiddle();
    }
    isInside_ = false;
    ui_.Focus(nullptr);
}

void GamepadFocus::Keep() {
    isInside_ = isInside_ || ui_.HasModal();
    if (!isInside_) {
        return;
    }
    Selectable* now = ui_.Focused();
    if (now && ui_.IsWithinReach(*now)) {
        // Noted each frame, so that a place is known when the control vanishes.
        place_ = now->ScreenMiddle();
        return;
    }
    if (now) {
        // A window has opened above it.
        Remember(*now);
        // That place belongs to what is now covered, and would pull the focus to whatever happens
        // to lie nearest in the window.
        place_.reset();
    }
    // Only a focus that is gone returns to an earlier control; a covered one starts anew in what
    // lies above.
    Selectable* next = now ? nullptr : FindBelow();
    next = next ? next : FindNearPlace();
    if (next) {
        ui_.Show(*next);
    }
    ui_.Focus(next);
    // Without any control to focus, the gamepad goes back to the game, even below a modal canvas.
    isInside_ = next != nullptr;
}

void GamepadFocus::Remember(Selectable& control) {
    // Drops dead handles and an older entry of the same control, so that it moves to the end: A, B
    // becomes B, A when A is remembered again.
    std::erase_if(below_, [&](const Handle<Selectable>& known) { return !known || known == control; });
    below_.emplace_back(control);
}

Selectable* GamepadFocus::FindBelow() const {
    // Searched from the end, so the latest comes first. What is found stays in the list.
    const auto last = std::find_if(below_.rbegin(), below_.rend(), [this](const Handle<Selectable>& control) {
        return control && ui_.IsWithinReach(*control);
    });
    return last == below_.rend() ? nullptr : last->Get();
}

Selectable* GamepadFocus::FindNearPlace() const {
    std::vector<Selectable*> controls = ui_.Controls();
    std::erase_if(controls,
                  [this](Selectable* control) { return !control->IsInteractable() || !ui_.IsWithinReach(*control); });
    const auto nearest = std::ranges::min_element(controls, {}, [this](Selectable* control) {
        // What a window is there for is in its list, and the button that closes it is not.
        return place_ ? glm::distance(control->ScreenMiddle(), *place_) : ListAround(control) ? 0 : 1;
    });
    // With a known place, the nearest is the answer. Without one, controls in a list count 0 and
    // others 1, and the first of the lowest wins: a closing button before two rows yields the
    // first row.
    if (nearest == controls.end() || place_) {
        return nearest == controls.end() ? nullptr : *nearest;
    }
    // Of several that exclude each other, the one that counts: pressing it changes nothing.
    const auto chosen = std::ranges::find_if(controls, [row = (*nearest)->Parent()](const Selectable* control) {
        // Only beside the one found, so that a chosen control elsewhere doesn't draw the focus
        // away.
        return control->IsChosen() && control->Parent() == row;
    });
    return chosen == controls.end() ? *nearest : *chosen;
}

void GamepadFocus::Scroll(float notches) const {
    ScrollView* list = ListAround(ui_.Focused());
    // The list around the focus comes first; the middle of the screen counts only without one.
    if (const auto hits = ui_.HitsAt(ui_.ScreenSize() / 2.0f); !list && !hits.empty()) {
        list = ListAround(hits.front());
    }
    if (list) {
        list->Wheel({0, notches});
    }
}

void GamepadFocus::Walk(const GamepadState& pad, float seconds) {
    const std::optional<Direction> direction = DirectionOf(pad);
    // A slow picture doesn't make one step two.
    constexpr float MostOfAFrame = 0.1f;
    // The first step comes at once because held_ differs, further ones every 0.25 seconds. A frame
    // of 0.4 seconds takes off only 0.1.
    untilRepeat_ -= std::min(seconds, MostOfAFrame);
    if (direction && (direction != held_ || untilRepeat_ <= 0)) {
        untilRepeat_ = RepeatSeconds;
        ui_.Navigate(*direction);
    }
    // Also emptied on release, so pressing the same direction again steps without waiting.
    held_ = direction;
    if (std::abs(pad.RightStick.y) > StickThreshold) {
        // Scaled by time to keep the speed at any frame rate: full tilt over 0.02 seconds gives
        // 0.24 notches.
        Scroll(pad.RightStick.y * NotchesPerSecond * seconds);
    }
    if (pad.WentDown(PadButton::South)) {
        ui_.Submit();
    } else if (pad.WentDown(PadButton::West)) {
        ui_.SubmitOther();
    }
}

}  // namespace Ordovan::Engine
