#pragma once

#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/BuildingSnapshot.h"

namespace Ordovan::Match {

/// Whether a building on this site would cut one of the troops off, or of the buildings out of which units come: they
/// would get nowhere but to a small part of the ground. Looks over the whole map at worst.
bool ShutsIn(const OccupancyGrid& ground, const std::vector<BuildingSnapshot>& base,
             const std::vector<CellCoordinate>& troops, const CellRectangle& site);

}  // namespace Ordovan::Match
