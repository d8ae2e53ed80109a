#pragma once

#include <functional>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Match {

/// The cells that one gets to from any of `starts` over open cells, by edges, not corners; by IndexOf.
/// `isOpen` is also asked about cells beside the map.
std::vector<bool> FindReachable(const OccupancyGrid& grid, const std::vector<CellCoordinate>& starts,
                                const std::function<bool(CellCoordinate cell)>& isOpen);

}  // namespace Ordovan::Match
