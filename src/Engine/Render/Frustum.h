#pragma once

#include <array>

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// What a camera can see, as six planes; boxes that are wholly outside one of them are not drawn.
class Frustum {
public:
    /// `viewProjection` is a projection times a view. Boxes may go up or down by `swell` before they are drawn.
    explicit Frustum(const Matrix4& viewProjection, float swell = 0);
    bool Intersects(const Bounds& box) const;

private:
    /// Two more than there are, so that a processor takes four at once; the last ones are met by everything.
    static constexpr int Planes = 8;
    using Row = std::array<float, Planes>;

    /// Inside is where x, y and z times a point, and the distance, together are positive.
    Row x_{};
    Row y_{};
    Row z_{};
    Row distance_{};
};

}  // namespace Ordovan::Engine
