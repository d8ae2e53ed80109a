#pragma once

#include <array>

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// What a camera can see, as six planes; boxes that are wholly outside one of them are not drawn.
class Frustum {
public:
    /// `viewProjection` is a projection times a view.
    explicit Frustum(const Matrix4& viewProjection);
    bool Intersects(const Bounds& box) const;

private:
    /// Inside is where normal * point + w is positive.
    std::array<Vector4, 6> planes_;
};

}  // namespace Ordovan::Engine
