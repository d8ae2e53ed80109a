#pragma once

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// Turns, scales and moves points of a plane.
struct Transform2D {
    Vector2 X{1, 0};
    Vector2 Y{0, 1};
    Vector2 Origin{0};

    static Transform2D Move(Vector2 by) { return {{1, 0}, {0, 1}, by}; }
    static Transform2D Scale(Vector2 by) { return {{by.x, 0}, {0, by.y}, {0, 0}}; }
    /// Against the clock where y is up.
    static Transform2D Rotate(float degrees) {
        const float angle = glm::radians(degrees);
        return {{std::cos(angle), std::sin(angle)}, {-std::sin(angle), std::cos(angle)}, {0, 0}};
    }

    Vector2 operator()(Vector2 point) const { return X * point.x + Y * point.y + Origin; }
    /// The one on the right comes first.
    Transform2D operator*(const Transform2D& first) const {
        return {X * first.X.x + Y * first.X.y, X * first.Y.x + Y * first.Y.y, (*this)(first.Origin)};
    }
    /// Where there is none, as after a scale of 0, every point goes to infinity.
    Transform2D Inverse() const {
        const float area = X.x * Y.y - X.y * Y.x;
        if (area == 0) {
            return {{0, 0}, {0, 0}, Vector2(INFINITY)};
        }
        const Transform2D turned{{Y.y / area, -X.y / area}, {-Y.x / area, X.x / area}, {0, 0}};
        return {turned.X, turned.Y, -turned(Origin)};
    }
    /// Edges stay level and upright, so that they can be set on whole pixels.
    bool IsUpright() const { return X.y == 0 && Y.x == 0; }

    /// The box around a turned rectangle.
    Rectangle BoundsOf(const Rectangle& area) const {
        const Vector2 corner = (*this)({area.X, area.Y});
        const Vector2 right = X * area.Width;
        const Vector2 up = Y * area.Height;
        const Vector2 lower = corner + glm::min(right, Vector2(0)) + glm::min(up, Vector2(0));
        const Vector2 size = glm::abs(right) + glm::abs(up);
        return {lower.x, lower.y, size.x, size.y};
    }
};

}  // namespace Ordovan::Engine
