#pragma once

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// What makes a plain box more than a rectangle. All lengths are units, and sharp at every scale.
///
///     panel.SetShape({.Radius = 4, .Line = Color::Hex(0xFFFFFF, 0.1f), .Shadow = 12});
struct BoxShape {
    /// Radius of its corners.
    float Radius = 0;
    /// Along the inside of its edge, always a whole number of pixels wide.
    Color Line{0, 0, 0, 0};
    float LineWidth = 1;
    /// Multiplied with the colour towards the lower edge.
    Color Shade{};
    /// How far a soft shadow reaches beyond the box.
    float Shadow = 0;
    Color ShadowColor{0, 0, 0, 0.45f};

    bool operator==(const BoxShape&) const = default;
};

}  // namespace Ordovan::Engine
