#pragma once

// Trigonometry with the same last bit on every machine, unlike the C library's: so the same seed and orders give the
// same match everywhere. What only draws or steers may take std::sin.

namespace Ordovan {

/// At most the last bit is wrong, for |radians| up to 1e9.
double Sin(double radians);
double Cos(double radians);
/// The angle of the point (x, y), seen from the origin: 0 along x, π/2 along y.
double Atan2(double y, double x);

/// Correctly rounded for |radians| up to 1e9. Map generation lives from them: one bit decides the map. They take
/// microseconds.
double ExactSin(double radians);
double ExactCos(double radians);

}  // namespace Ordovan
