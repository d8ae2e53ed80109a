#pragma once

#include <optional>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

/// A ground unit that must make room for a building, and where it goes.
struct Displacement {
    EntityState Unit;
    WorldPosition Destination;
};

/// A place for every ground unit on the footprint: near by, within its reach, and not too close to others. None when
/// one of them has nowhere to go.
std::optional<std::vector<Displacement>> PlanDisplacement(const MatchState& state, const OccupancyGrid& grid,
                                                          const CellRectangle& footprint);

}  // namespace Ordovan::Rules
