#pragma once

#include <cstdint>
#include <vector>

#include "Base/Gradual.h"

namespace Ordovan::Presentation {

/// What the ground is made of, seen from near.
enum class SoilKind : std::uint8_t {
    Grass,
    /// In ripples, as the wind leaves it.
    Sand,
    Snow,
    /// Dry earth that has cracked into plates.
    Ash,
    /// Trodden, with pebbles.
    Earth,
    /// Broken stones that lie close together.
    Scree
};
constexpr SoilKind LastOf(SoilKind) {
    return SoilKind::Scree;
}

namespace SoilTile {

/// Along each side.
inline constexpr int Texels = 512;

/// A tile that meets itself at its edges, as Engine::Soil::Grain wants it: Rgba8, the mean of its brightness half way.
GradualOf<std::vector<std::uint8_t>> Pixels(SoilKind kind);
/// The same for quiet water.
GradualOf<std::vector<std::uint8_t>> Ripples();

}  // namespace SoilTile

}  // namespace Ordovan::Presentation
