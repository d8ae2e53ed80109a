#pragma once

namespace Ordovan {

/// Smooth hills and hollows over a plane, from 0 to 1 and mostly near the middle; the same for everyone. It is 0.5 at
/// whole numbers and changes over about one unit.
float PerlinNoise(float x, float y);

}  // namespace Ordovan
