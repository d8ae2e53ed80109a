#pragma once

#include <string_view>

#include "Definitions/BuildingDefinitions.h"
#include "Match/Ground/CellRectangle.h"

namespace Ordovan::Match {

/// Whether its owner may build around such a building. Walls and mines are so cheap and quick that a base would run
/// along them to the enemy's yard, and so it would along buildings that nobody has finished.
inline bool WidensBase(std::string_view buildingType, bool isBuilt) {
    return isBuilt && !BuildingDefinitions::Has(buildingType, &BuildingDefinition::IsWall) &&
           !BuildingDefinitions::Has(buildingType, &BuildingDefinition::IsMine);
}

/// The cells around a building within which its owner may put the next one: a footprint has to reach into them.
constexpr CellRectangle BuildReachOf(const CellRectangle& building) {
    constexpr int MaxDistance = 3;
    return building.GrownBy(MaxDistance);
}

/// All cells that the next building can take there: whatever lies within them, reaches far enough.
constexpr CellRectangle BuildRoomOf(const CellRectangle& building, int width, int height) {
    const CellRectangle reach = BuildReachOf(building);
    return {reach.X - width + 1, reach.Z - height + 1, reach.Width + 2 * (width - 1), reach.Height + 2 * (height - 1)};
}

/// With the cells beside it, which only walls may take.
constexpr CellRectangle BuildGapOf(const CellRectangle& building) {
    return building.GrownBy(1);
}

}  // namespace Ordovan::Match
