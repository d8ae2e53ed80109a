#pragma once

#include <cstdint>

namespace Ordovan::Match {

/// What a team knows of one cell of the map.
enum class FogCellState : std::uint8_t {
    Unexplored,
    /// Seen once, but not now.
    Explored,
    Visible
};
constexpr FogCellState LastOf(FogCellState) {
    return FogCellState::Visible;
}

}  // namespace Ordovan::Match
