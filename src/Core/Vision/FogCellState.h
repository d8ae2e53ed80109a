#pragma once

#include <cstdint>

namespace Ordovan::Core {

/// What a team knows of one cell of the map.
enum class FogCellState : std::uint8_t {
    Unexplored,
    /// Seen once, but not now.
    Explored,
    Visible
};

}  // namespace Ordovan::Core
