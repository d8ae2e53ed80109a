#include "Input/Fingers.h"

#include <algorithm>
#include <cmath>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Input {

using Engine::Touch;
using Engine::TouchPhase;
using Engine::Vector2;

namespace {

/// A fingertip that rolls still taps.
constexpr float TapPixels = 6;
constexpr float TapInches = 0.06f;
constexpr float LongPressSeconds = 0.55f;
constexpr double DoubleTapSeconds = 0.45;
constexpr float LeastTurnDegrees = 8;
constexpr Press Click{.Down = true, .Up = true};

float AngleOf(const Vector2& way) {
    return glm::degrees(std::atan2(way.y, way.x));
}

}  // namespace

void Fingers::Fill(InputFrame& frame, const std::vector<Touch>& touches, const GroundTool* tool, float seconds) {
    clock_ += HandSeconds(seconds);
    Adds = Adds && !selection_.SelectedUnits().empty();
    frame.Shift |= Adds;
    frame.FromTouch = !held_.empty();
    const std::vector<Held> before = held_;
    for (const Touch& touch : touches) {
        const auto held = std::ranges::find(held_, touch.Id, &Held::Id);
        if (held != held_.end()) {
            held->Now = touch.Position;
        }
    }
    if (held_.size() == 2) {
        Pinch(before[0], before[1]);
    } else if (held_.size() == 1) {
        Drag(frame, tool, HandSeconds(seconds));
    }
    for (const Touch& touch : touches) {
        if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled) {
            End(frame, touch, tool);
        }
    }
    for (const Touch& touch : touches) {
        const bool isOnGround =
            !ui_.IsOverInterface(touch.Position) && player_.Camera.TryScreenToGround(touch.Position);
        if (touch.Phase == TouchPhase::Began && held_.size() < 2 && isOnGround) {
            Begin(frame, touch, tool);
        }
    }
    // One that the system has lost without a word.
    std::erase_if(held_,
                  [&](const Held& held) { return std::ranges::find(touches, held.Id, &Touch::Id) == touches.end(); });
}

void Fingers::Begin(InputFrame& frame, const Touch& touch, const GroundTool* tool) {
    held_.push_back({touch.Id, touch.Position, touch.Position});
    restedSeconds_ = 0;
    turned_ = 0;
    if (held_.size() > 1) {
        gesture_ = Gesture::Move;
    } else if (DrawsBox && !tool) {
        gesture_ = Gesture::Box;
        frame.Pointer = touch.Position;
        frame.Left = {.Down = true, .Held = true};
    } else if (tool && tool->WaitsForConsent() && tool->IsHeldAt(touch.Position)) {
        gesture_ = Gesture::Carry;
        grip_ = frame.Pointer - touch.Position;
    } else {
        gesture_ = Gesture::Tap;
    }
    Grip();
}

void Fingers::End(InputFrame& frame, const Touch& touch, const GroundTool* tool) {
    const auto held = std::ranges::find(held_, touch.Id, &Held::Id);
    if (held == held_.end()) {
        return;
    }
    if (gesture_ == Gesture::Box) {
        frame.Pointer = touch.Position;
        frame.Left.Up = touch.Phase == TouchPhase::Ended;
    } else if ((gesture_ == Gesture::Tap || gesture_ == Gesture::Ask) && touch.Phase == TouchPhase::Ended) {
        Tap(frame, tool);
    } else if (gesture_ == Gesture::Carry && !HasMoved()) {
        // Only a tap after all: what the tool places goes there.
        frame.Pointer = touch.Position;
    }
    held_.erase(held);
    Grip();
}

bool Fingers::HasMoved() const {
    const float dpi = std::isfinite(selector_.Dpi) ? selector_.Dpi : 0;
    return glm::distance(held_.front().Now, held_.front().Start) > std::max(TapPixels, TapInches * dpi);
}

Vector2 Fingers::Middle() const {
    return (held_.front().Now + held_.back().Now) / 2.0f;
}

void Fingers::Grip() {
    ground_ = held_.empty() ? std::nullopt : player_.Camera.TryScreenToGround(Middle());
}

void Fingers::Drag(InputFrame& frame, const GroundTool* tool, float seconds) {
    const Vector2 finger = held_.front().Now;
    if (gesture_ == Gesture::Tap || gesture_ == Gesture::Ask) {
        restedSeconds_ += seconds;
        if (HasMoved()) {
            gesture_ = Gesture::Move;
        } else if (restedSeconds_ >= LongPressSeconds && tool && !tool->IsFinal()) {
            gesture_ = Gesture::Spent;
            frame.Pointer = finger;
            frame.Left = Click;
        } else if (restedSeconds_ >= LongPressSeconds) {
            gesture_ = Gesture::Ask;
        }
    }
    if (gesture_ == Gesture::Ask) {
        frame.Pointer = finger;
    } else if (gesture_ == Gesture::Move && ground_) {
        player_.Camera.HoldBelow(*ground_, finger);
    } else if (gesture_ == Gesture::Box) {
        frame.Pointer = finger;
        frame.Left.Held = true;
    } else if (gesture_ == Gesture::Carry) {
        // Below a panel nobody would see it.
        const Vector2 carried = glm::clamp(finger + grip_, Vector2(0), ui_.ScreenSize());
        frame.Pointer = ui_.IsOverInterface(carried) ? frame.Pointer : carried;
    }
}

void Fingers::Pinch(const Held& before, const Held& beforeOther) {
    const Vector2 former = beforeOther.Now - before.Now;
    const Vector2 way = held_[1].Now - held_[0].Now;
    if (glm::length(former) < 1 || glm::length(way) < 1) {
        return;
    }
    const float turn = std::remainder(AngleOf(way) - AngleOf(former), 360.0f);
    turned_ += turn;
    if (std::abs(turned_) > LeastTurnDegrees) {
        player_.Camera.ApplyRotation(turn);
    }
    player_.Camera.Approach(glm::length(way) / glm::length(former));
    if (ground_) {
        player_.Camera.HoldBelow(*ground_, Middle());
    }
}

void Fingers::Tap(InputFrame& frame, const GroundTool* tool) {
    frame.Pointer = held_.front().Now;
    if (tool) {
        frame.Left = tool->WaitsForConsent() ? Press{} : Click;
        return;
    }
    const VisibleEntity* picked = selector_.PickAt(frame.Pointer);
    if (IsOrder(picked)) {
        frame.Right = Click;
        return;
    }
    frame.Left = Click;
    if (!picked && clock_ - std::exchange(lastGroundTap_, clock_) < DoubleTapSeconds) {
        frame.Left = {};
        selector_.SelectAllOwnUnits();
    }
}

bool Fingers::IsOrder(const VisibleEntity* picked) const {
    if (!TakesOrders()) {
        return false;
    }
    if (!picked || !selector_.IsOwn(*picked)) {
        return true;
    }
    if (Adds) {
        return false;
    }
    return UnitDefinitions::Has(picked->DefinitionId, &UnitDefinition::IsTransport) && selector_.SoldiersAreSelected();
}

bool Fingers::TakesOrders() const {
    if (!selection_.SelectedBuilding()) {
        return !selection_.SelectedUnits().empty();
    }
    // Only those that train somebody have a place to send them to.
    const auto& shown = player_.Entities.GetVisibleEntities();
    const auto building = std::ranges::find(shown, *selection_.SelectedBuilding(), &VisibleEntity::Key);
    return building != shown.end() && !UnitDefinitions::ProducedAt(building->DefinitionId).empty();
}

}  // namespace Ordovan::Input
