#pragma once

#include <functional>
#include <vector>

#include "Core/Map/OccupancyGrid.h"

namespace Ordovan::Hosting {

/// The cells that one gets to from any of `starts` over open cells, by edges, not corners; by IndexOf.
/// `isOpen` is also asked about cells beside the map.
std::vector<bool> FindReachable(const Core::OccupancyGrid& grid, const std::vector<Core::CellCoordinate>& starts,
                                const std::function<bool(Core::CellCoordinate cell)>& isOpen);

}  // namespace Ordovan::Hosting
