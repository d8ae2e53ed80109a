#pragma once

#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Map/CellMask.h"

namespace Ordovan::Match {

/// The cells that one gets to from any of `starts` over open cells, by edges, not corners. `isOpen` is also asked about
/// cells beside the map.
template <typename Test>
CellMask FindReachable(const OccupancyGrid& grid, const std::vector<CellCoordinate>& starts, const Test& isOpen) {
    CellMask reached(grid.GridWidth(), grid.GridHeight());
    for (const CellCoordinate start : starts) {
        SpreadFrom(start, reached, isOpen, [](CellCoordinate) { return true; });
    }
    return reached;
}

}  // namespace Ordovan::Match
