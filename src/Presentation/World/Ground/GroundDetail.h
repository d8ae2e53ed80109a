#pragma once

#include <cstdint>
#include <vector>

namespace Ordovan::Presentation::GroundDetail {

/// Texels along each side of the tile, and how much ground it covers before it repeats.
inline constexpr int Texels = 256;
inline constexpr float TileSize = 26;

/// Grains, tufts and pebbles for the ground seen from near, Rgb8. Middle grey leaves the ground as it is painted.
std::vector<std::uint8_t> Pixels(float strength);

}  // namespace Ordovan::Presentation::GroundDetail
