#pragma once

#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Match {

/// The cells around a building within which its owner may put the next one: a footprint has to reach into them.
constexpr CellRectangle BuildReachOf(const CellRectangle& building) {
    constexpr int MaxDistance = 3;
    return {building.X - MaxDistance, building.Z - MaxDistance, building.Width + 2 * MaxDistance,
            building.Height + 2 * MaxDistance};
}

/// With the cells beside it, which only walls may take.
constexpr CellRectangle BuildGapOf(const CellRectangle& building) {
    return {building.X - 1, building.Z - 1, building.Width + 2, building.Height + 2};
}

}  // namespace Ordovan::Match
