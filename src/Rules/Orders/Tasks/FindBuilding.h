#pragma once

#include <optional>

#include "Match/Ground/OccupancyGrid.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

/// What stands at a place; none where there is no building.
inline std::optional<EntityState> FindBuilding(const MatchState& state, const OccupancyGrid& grid,
                                               const WorldPosition& place) {
    const auto cell = grid.WorldToCell(place);
    const auto building = cell ? grid.TryGetOccupant(*cell) : std::nullopt;
    return building ? state.TryGetLiving({state.MatchUid(), EntityKind::Building, *building}) : std::nullopt;
}

}  // namespace Ordovan::Rules
