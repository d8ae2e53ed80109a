#pragma once

// Angles of the rules, in radians.

#include <cmath>
#include <numbers>

namespace Ordovan {

constexpr double ToRadians(double degrees) {
    return degrees * std::numbers::pi / 180;
}

/// Into -pi to pi.
inline double NormalizeAngle(double radians) {
    const double angle = std::fmod(radians, 2 * std::numbers::pi);
    return angle > std::numbers::pi    ? angle - 2 * std::numbers::pi
           : angle < -std::numbers::pi ? angle + 2 * std::numbers::pi
                                       : angle;
}

/// Turns the shorter way round to `target`, by at most `most`.
inline double StepAngle(double angle, double target, double most) {
    const double turn = NormalizeAngle(target - angle);
    return NormalizeAngle(std::fabs(turn) <= most ? target : angle + std::copysign(most, turn));
}

}  // namespace Ordovan
