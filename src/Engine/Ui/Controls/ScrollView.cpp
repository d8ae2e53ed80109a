#include "Engine/Ui/Controls/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Painter.h"

namespace Ordovan::Engine {

namespace {

// What is left of the speed after a second, and where it ends.
constexpr float Slowdown = 0.135f;
constexpr float LeastSpeed = 4;
// Slower, a finger hits what it means.
constexpr float LeastToMiss = 100;

}  // namespace

ScrollView::ScrollView(Axis axis, Color background)
    : Image(background),
      axis_(axis),
      content_(Add("Content", axis == Axis::Vertical
                                  ? Placement{Anchor::TopLeft, Anchor::TopRight, Anchor::Top, {0, 0}, {0, 0}}
                                  : Placement{Anchor::BottomLeft, Anchor::TopLeft, Anchor::Left, {0, 0}, {0, 0}})) {
    SetClipping(true);
}

float ScrollView::Room() const {
    const Vector2 room = content_.Size() - Size();
    return std::max(0.0f, axis_ == Axis::Vertical ? room.y : room.x);
}

bool ScrollView::MoveTo(float offset) {
    const float kept = std::clamp(offset, 0.0f, Room());
    if (kept == offset_) {
        return false;
    }
    offset_ = kept;
    NeedArrange();
    return true;
}

void ScrollView::OnArranged() {
    Rectangle bounds = BoundsNow(content_);
    const Rectangle& view = BoundsNow(*this);
    if (axis_ == Axis::Vertical) {
        offset_ = std::clamp(offset_, 0.0f, std::max(0.0f, bounds.Height - view.Height));
        bounds.Y += offset_;
    } else {
        offset_ = std::clamp(offset_, 0.0f, std::max(0.0f, bounds.Width - view.Width));
        bounds.X -= offset_;
    }
    SetBounds(content_, bounds);
}

void ScrollView::Draw(Painter& painter) const {
    Image::Draw(painter);
    if (Room() <= 0.5f) {
        return;
    }
    constexpr float Thickness = 3;
    constexpr float Gap = 2;
    const Vector2 view = Size();
    const bool isVertical = axis_ == Axis::Vertical;
    const float length = isVertical ? view.y : view.x;
    const float whole = length + Room();
    const float start = length * offset_ / whole;
    const float part = length * length / whole;
    painter.Box(isVertical ? Rectangle{view.x + Gap, view.y - start - part, Thickness, part}
                           : Rectangle{start, -Gap - Thickness, part, Thickness},
                {.Radius = Thickness / 2}, mark_);
}

float ScrollView::Position() const {
    const float room = Room();
    const float passed = room > 0 ? offset_ / room : 0;
    return axis_ == Axis::Vertical ? 1 - passed : passed;
}

void ScrollView::SetPosition(float position) {
    speed_ = 0;
    MoveTo(Room() * (axis_ == Axis::Vertical ? 1 - position : position));
}

void ScrollView::Reveal(const Element& element) {
    const Rectangle inside = element.BoundsIn(*this);
    const Vector2 view = Size();
    float distance = 0;
    if (axis_ == Axis::Vertical) {
        const float above = inside.Y + inside.Height - view.y;
        distance = inside.Y < 0 ? -inside.Y : std::min(0.0f, -above);
    } else {
        const float beyond = inside.X + inside.Width - view.x;
        distance = beyond > 0 ? beyond : std::min(0.0f, inside.X);
    }
    speed_ = 0;
    MoveTo(offset_ + distance);
}

void ScrollView::Wheel(Vector2 notches) {
    speed_ = 0;
    const float turned = notches.y != 0 || axis_ == Axis::Vertical ? -notches.y : notches.x;
    MoveTo(offset_ + turned * wheelStep_);
}

void ScrollView::Drag(Vector2 pixels) {
    const float moved = (axis_ == Axis::Vertical ? pixels.y : -pixels.x) / Root().Scale();
    MoveTo(offset_ + moved);
    dragged_ += moved;
    if (!dragging_) {
        dragging_ = true;
        speed_ = 0;
        StartTicking();
    }
}

bool ScrollView::Stop() {
    return std::abs(std::exchange(speed_, 0.0f)) > LeastToMiss;
}

void ScrollView::EndDrag() {
    dragging_ = false;
}

bool ScrollView::Tick(float seconds) {
    if (seconds <= 0) {
        return true;
    }
    if (dragging_) {
        // Evened out, since fingers don't report at every frame.
        speed_ = std::lerp(speed_, dragged_ / seconds, std::min(1.0f, seconds * 10));
        dragged_ = 0;
        return true;
    }
    speed_ *= std::pow(Slowdown, seconds);
    if (std::abs(speed_) <= LeastSpeed || !MoveTo(offset_ + speed_ * seconds)) {
        speed_ = 0;
    }
    return speed_ != 0;
}

}  // namespace Ordovan::Engine
