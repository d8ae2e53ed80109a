#pragma once

#include "Core/Map/OccupancyGrid.h"

namespace Ordovan::Core {

/// The cells around a building within which its owner may put the next one: a footprint has to reach into them.
constexpr CellRectangle BuildReachOf(const CellRectangle& building) {
    constexpr int MaxDistance = 3;
    return {building.X - MaxDistance, building.Z - MaxDistance, building.Width + 2 * MaxDistance,
            building.Height + 2 * MaxDistance};
}

}  // namespace Ordovan::Core
