#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// In radians.
inline constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

/// 0 up to `low`, 1 from `high` on, and soft between; with `low` above `high` it falls.
inline float Smooth(float low, float high, float value) {
    const float span = high - low;
    if (std::abs(span) < 1e-6f) {
        return value < low ? 0.0f : 1.0f;
    }
    const float t = std::clamp((value - low) / span, 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

inline bool Overlap(const Rectangle& a, const Rectangle& b) {
    return a.X < b.X + b.Width && b.X < a.X + a.Width && a.Y < b.Y + b.Height && b.Y < a.Y + a.Height;
}

/// From a point to the nearest one between two ends.
inline float DistanceToLine(const Vector2& point, const Vector2& from, const Vector2& to) {
    const Vector2 way = to - from;
    const float length2 = glm::dot(way, way);
    const float share = length2 > 0 ? std::clamp(glm::dot(point - from, way) / length2, 0.0f, 1.0f) : 0;
    return glm::distance(point, from + way * share);
}

}  // namespace Ordovan::Engine
