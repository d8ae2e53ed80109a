#pragma once

#include <cstdint>
#include <vector>

#include "Base/Gradual.h"

namespace Ordovan::Presentation::Pavement {

/// Along each side.
inline constexpr int Texels = 512;
/// How much of the world the picture covers.
inline constexpr float Extent = 16;

/// Concrete plates that have seen many tracks, as Rgba8. Alpha is how well each place holds: the least goes first where
/// paving ends.
GradualOf<std::vector<std::uint8_t>> Pixels();

}  // namespace Ordovan::Presentation::Pavement
