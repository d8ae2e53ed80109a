#pragma once

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// The nine points of a rectangle. They serve as anchors, as pivots and as alignments.
namespace Anchor {
inline constexpr Vector2 TopLeft{0, 1}, Top{0.5f, 1}, TopRight{1, 1};
inline constexpr Vector2 Left{0, 0.5f}, Center{0.5f, 0.5f}, Right{1, 0.5f};
inline constexpr Vector2 BottomLeft{0, 0}, Bottom{0.5f, 0}, BottomRight{1, 0};
}  // namespace Anchor

/// Where an element sits in its parent. The anchors are points of the parent (0 to 1, y up); the element's edges keep
/// their distance to them. With both anchors on one point an element has a fixed size, else it stretches.
///
///     Placement::At(Anchor::TopRight, {-8, -8}, {88, 44})             // 88 x 44, 8 off the upper right corner
///     Placement::Between({0, 1}, {1, 1}, {8, -54}, {-8, -10})         // a row along the top: lower, upper offset
///     Placement::Fill(6)                                              // all of the parent, but for 6 on each side
struct Placement {
    Vector2 AnchorMin = Anchor::Center;
    Vector2 AnchorMax = Anchor::Center;
    /// The point of the element that `Position` places, and about which it turns and scales.
    Vector2 Pivot = Anchor::Center;
    /// Distance from the same point between the anchors to the pivot.
    Vector2 Position{0};
    /// What the element has beyond the distance of its anchors.
    Vector2 Size{100};

    static Placement At(Vector2 point, Vector2 position, Vector2 size) { return {point, point, point, position, size}; }

    static Placement Between(Vector2 anchorMin, Vector2 anchorMax, Vector2 lower, Vector2 upper,
                             Vector2 pivot = Anchor::Center) {
        Placement placement{anchorMin, anchorMax, pivot};
        placement.SetOffsets(lower, upper);
        return placement;
    }

    static Placement Fill(float inset = 0) { return Between({0, 0}, {1, 1}, Vector2(inset), Vector2(-inset)); }

    /// The ways from the lower anchor to the lower left corner, and from the upper anchor to the upper right one.
    void SetOffsets(Vector2 lower, Vector2 upper) {
        Size = upper - lower;
        Position = lower + Size * Pivot;
    }

    bool operator==(const Placement&) const = default;
};

}  // namespace Ordovan::Engine
