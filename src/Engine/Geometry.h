#pragma once

#include <algorithm>
#include <numbers>

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// In radians.
inline constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

/// From a point to the nearest one between two ends.
inline float DistanceToLine(const Vector2& point, const Vector2& from, const Vector2& to) {
    const Vector2 way = to - from;
    const float length2 = glm::dot(way, way);
    const float share = length2 > 0 ? std::clamp(glm::dot(point - from, way) / length2, 0.0f, 1.0f) : 0;
    return glm::distance(point, from + way * share);
}

}  // namespace Ordovan::Engine
