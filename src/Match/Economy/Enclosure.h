#pragma once

#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/BuildingSnapshot.h"

namespace Ordovan::Match {

/// Whether a building on this site would cut one of these off, out of which units come: they would get nowhere but to a
/// small part of the ground. Looks over the whole map at worst.
bool ShutsBaseIn(const OccupancyGrid& ground, const std::vector<BuildingSnapshot>& base, const CellRectangle& site);

}  // namespace Ordovan::Match
