#pragma once

// When ground vehicles drive backwards, and how fast. Distances in world units.

namespace Ordovan::Match::Reversing {

inline constexpr double SpeedMultiplier = 0.6;
/// A goal farther away never makes a vehicle reverse by itself.
inline constexpr double MaxDistance = 40;
/// Cosine of the angle to the heading, below which a goal lies behind.
inline constexpr double ConeCos = -0.5;

}  // namespace Ordovan::Match::Reversing
