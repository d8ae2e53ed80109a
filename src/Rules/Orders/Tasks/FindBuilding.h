#pragma once

#include <optional>

#include "Definitions/BuildingDefinitions.h"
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

/// Whether the building repairs the unit, or will once it is built.
inline bool IsDepotOf(const EntityState& unit, const EntityState& building) {
    return building.IsAlive() && building.Owner == unit.Owner && building.Key.Kind == EntityKind::Building &&
           BuildingDefinitions::Has(building.DefinitionId, &BuildingDefinition::RepairsUnits);
}

}  // namespace Ordovan::Rules
