#pragma once

#include "Engine/Math.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Engine {

/// Soft hills and hollows under a world that is built on a plain: all that is drawn goes up or down with the ground
/// below it, and only in the picture. Light and shadow fall on the slopes. Whoever turns places of the world into
/// pixels, or pixels into places, asks HeightAt.
struct GroundSwell {
    /// Red, 8 bits: 128 is the plain, 0 and 255 are `Height` below and above it. None is a plain.
    Handle<Texture> Relief{};
    /// Its outermost texels lie at (0, 0) and here; beyond them, the ground stays as it is at the edge.
    Vector2 Size{1};
    float Height = 0;
    /// From 0, a plain, to 1.
    float Share = 1;

    /// The most that anything moves up or down.
    float Reach() const { return Relief ? Height * Share : 0; }
    float HeightAt(float x, float z) const;

    bool operator==(const GroundSwell&) const = default;
};

}  // namespace Ordovan::Engine
