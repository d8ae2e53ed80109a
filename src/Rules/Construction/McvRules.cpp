#include "Rules/Construction/McvRules.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::Rules {
namespace {

/// Cells between two footprints; 0 when they touch.
double Gap(const CellRectangle& a, const CellRectangle& b) {
    const double x = std::max({0, a.X - b.X - b.Width, b.X - a.X - a.Width});
    const double z = std::max({0, a.Z - b.Z - b.Height, b.Z - a.Z - a.Height});
    return std::sqrt(x * x + z * z);
}

/// Where the yard's lowest corner comes to lie; none when the vehicle is off the map.
std::optional<CellCoordinate> YardCell(const OccupancyGrid& grid, const WorldPosition& vehicle) {
    const auto cell = grid.WorldToCell(vehicle);
    return cell ? std::optional(CellCoordinate{cell->X - McvConfig::FootprintAnchorOffset,
                                               cell->Z - McvConfig::FootprintAnchorOffset})
                : std::nullopt;
}

}  // namespace

McvRules::McvRules(BuildingRules& buildings, MovingTest isMoving)
    : buildings_(buildings), isMoving_(std::move(isMoving)) {}

std::optional<EntityState> McvRules::TryPick(const CommandExecution& execution) const {
    for (const EntityKey& key : execution.OwnedSelection) {
        const auto unit = execution.State.TryGetEntity(key);
        if (UnitDefinitions::Has(unit->DefinitionId, &UnitDefinition::IsMcv)) {
            return unit;
        }
    }
    return std::nullopt;
}

SafeRefusal McvRules::CheckSite(std::int64_t owner, const WorldPosition& position) const {
    const OccupancyGrid& grid = buildings_.Occupancy();
    const int team = buildings_.Authority().State().TeamOf(owner);
    const auto cell = YardCell(grid, position);
    if (team == 0 || !cell || !buildings_.CanPlaceStartingAt(owner, McvConfig::YardId, *cell)) {
        return SafeRefusal::InvalidPlacement;
    }
    const BuildingDefinition& definition = BuildingDefinitions::Get(McvConfig::YardId);
    const CellRectangle yard{cell->X, cell->Z, definition.FootprintX, definition.FootprintZ};
    const auto isTooClose = [&](const BuildingSnapshot& other) {
        return other.Team != 0 && other.Team != team &&
               Gap(yard, other.Footprint) * grid.GridSize() < McvConfig::EnemyBuildingClearance;
    };
    return std::ranges::any_of(buildings_.SnapshotBuildings(), isTooClose) ? SafeRefusal::InvalidPlacement
                                                                           : SafeRefusal::None;
}

SafeRefusal McvRules::Validate(const CommandExecution& execution) {
    const auto vehicle = TryPick(execution);
    if (!vehicle) {
        return SafeRefusal::MissingPrerequisites;
    }
    if (isMoving_ && isMoving_(vehicle->Key)) {
        return SafeRefusal::InvalidPlacement;
    }
    return CheckSite(vehicle->Owner, vehicle->Position);
}

void McvRules::Commit(const CommandExecution& execution) {
    MatchAuthority& authority = buildings_.Authority();
    // The vehicle goes first, so that it does not have to make room for its own yard.
    const EntityState vehicle = TryPick(execution).value();
    authority.RemoveEntity(vehicle.Key);
    const CellCoordinate cell = YardCell(buildings_.Occupancy(), vehicle.Position).value();
    const EntityKey key = buildings_.TryCreateStartingBuilding(vehicle.Owner, McvConfig::YardId, cell).value();
    EntityState yard = authority.State().TryGetEntity(key).value();
    yard.HitPoints = Max(1, Clamp(vehicle.HitPoints / vehicle.MaxHitPoints, 0.05, 1) * yard.MaxHitPoints);
    authority.TryUpdateEntity(yard);
}

}  // namespace Ordovan::Rules
