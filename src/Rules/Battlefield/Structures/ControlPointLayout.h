#pragma once

// Where the control points of a map stand: radio towers in the middle, fuel depots and field hospitals on the flanks.
// They come in pairs, or in the very middle, so that both sides have the same way to them.

#include <functional>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/Snapshots.h"

namespace Ordovan::Rules {

using namespace Match;

struct ControlPointPlacement {
    ControlPointKind Kind{};
    CellRectangle Footprint;

    bool operator==(const ControlPointPlacement&) const = default;
};

namespace ControlPointLayout {

/// `isClear` tells whether a cell of the map may lie under or beside a control point. What finds no room is left out.
std::vector<ControlPointPlacement> Plan(const MapBlueprint& blueprint,
                                        const std::function<bool(CellCoordinate cell)>& isClear);

}  // namespace ControlPointLayout

}  // namespace Ordovan::Rules
