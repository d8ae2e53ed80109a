#pragma once

// Sine and cosine with the same last bit on every machine. Map generation lives from them: one bit decides the map.

namespace Ordovan {

/// Correctly rounded for |radians| up to 1e9; beyond that as good as the C library. Takes microseconds: what
/// only draws or steers takes std::sin.
double ExactSin(double radians);
double ExactCos(double radians);

}  // namespace Ordovan
