/*
 * Replaces a construction vehicle with a yard on the spot where it stands. Validate picks the
 * vehicle, makes sure that it is standing still and checks the site; Commit picks again from the
 * same selection, removes the vehicle and builds the yard, or puts the vehicle back if that fails.
 * Commit does not repeat the checks and dereferences the pick, so it must follow a Validate that
 * answered None for the same execution.
 */
#include "Core/Economy/McvRules.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Economy/McvConfig.h"

namespace Ordovan::Core {
namespace {

/// Cells between two footprints; 0 when they touch.
double Gap(const CellRectangle& a, const CellRectangle& b) {
    // Of the two differences at most one is positive, depending on which footprint lies further
    // along. With a at 0, 3 wide, and b at 5, the gap is 5 - 0 - 3 = 2; overlapping footprints
    // give negatives, hence the 0. Gaps of 3 and 4 on the two axes make a distance of 5.
    const double x = std::max({0, a.X - b.X - b.Width, b.X - a.X - a.Width});
    const double z = std::max({0, a.Z - b.Z - b.Height, b.Z - a.Z - a.Height});
    return std::sqrt(x * x + z * z);
}

/// Where the yard's lowest corner comes to lie; none when the vehicle is off the map.
std::optional<CellCoordinate> YardCell(const OccupancyGrid& grid, const WorldPosition& vehicle) {
    // The vehicle's own cell is shifted by the anchor offset on both axes, so the yard is laid
    // around the vehicle and does not start at it.
    const auto cell = grid.WorldToCell(vehicle.X, vehicle.Z);
    return cell ? std::optional(CellCoordinate{cell->X - McvConfig::FootprintAnchorOffset,
                                               cell->Z - McvConfig::FootprintAnchorOffset})
                : std::nullopt;
}

}  // namespace

bool McvConfig::HasYardOrMcv(const std::vector<EntityState>& entities, std::int64_t owner) {
    return std::ranges::any_of(entities, [owner](const EntityState& entity) {
        // The kind decides which id counts: a building has to be the yard, anything else the
        // vehicle. Dead entities don't count.
        const std::string_view wanted = entity.Key.Kind == EntityKind::Building ? YardId : McvId;
        return entity.Owner == owner && entity.IsAlive() && entity.DefinitionId == wanted;
    });
}

McvRules::McvRules(BuildingRules& buildings, MovingTest isMoving)
    : buildings_(buildings), isMoving_(std::move(isMoving)) {}

std::optional<EntityState> McvRules::TryPick(const CommandExecution& execution) const {
    for (const EntityKey& key : execution.OwnedSelection) {
        const auto unit = execution.State.TryGetEntity(key);
        if (McvConfig::IsMcv(unit->DefinitionId)) {
            return unit;
        }
    }
    return std::nullopt;
}

SafeRefusal McvRules::CheckSite(std::int64_t owner, const WorldPosition& position) const {
    const OccupancyGrid& grid = buildings_.Occupancy();
    const int team = buildings_.Authority().State().TeamOf(owner);
    const auto cell = YardCell(grid, position);
    // An owner without a team is refused first, because the enemy test below compares teams.
    if (team == 0 || !cell || !buildings_.CanPlaceStartingAt(owner, McvConfig::YardId, *cell)) {
        return SafeRefusal::InvalidPlacement;
    }
    const BuildingDefinition& definition = BuildingDefinitions::Get(McvConfig::YardId);
    const CellRectangle yard{cell->X, cell->Z, definition.FootprintX, definition.FootprintZ};
    const auto isTooClose = [&](const BuildingSnapshot& other) {
        // Gap counts cells, so it is scaled by the grid size before the comparison. Buildings of
        // team 0 are nobody's enemy, and one at exactly the clearance distance is allowed.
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
    bool moves = false;
    // Without a moving test the vehicle counts as standing still. If the test is there but Guard
    // reports that it did not finish, the order is refused, since nothing is known about the
    // movement.
    const bool answered = !isMoving_ || faults_.Guard("moving test", [&] { moves = isMoving_(vehicle->Key); });
    if (!answered || moves) {
        return SafeRefusal::InvalidPlacement;
    }
    return CheckSite(vehicle->Owner, vehicle->Position);
}

std::optional<EntityKey> McvRules::Commit(const CommandExecution& execution) {
    MatchAuthority& authority = buildings_.Authority();
    // The vehicle goes first, so that it does not have to make room for its own yard.
    const EntityState vehicle = *TryPick(execution);
    // Everything after the removal works from the copy taken above: where to build, for whom, and
    // with what health.
    if (!authority.RemoveEntity(vehicle.Key)) {
        return std::nullopt;
    }
    const auto yard = TryUnfold(vehicle);
    if (yard) {
        ++deployed_;
    } else if (!authority.TryAddEntity(EntityKind::Unit, vehicle.DefinitionId, vehicle.Owner, vehicle.Position,
                                       vehicle.HitPoints, vehicle.MaxHitPoints)) {
        faults_.Record("vehicle lost", "no yard could be built, and the vehicle could not be put back");
    }
    return yard;
}

std::optional<EntityKey> McvRules::TryUnfold(const EntityState& vehicle) {
    std::optional<EntityKey> key;
    const bool ended = faults_.Guard("yard", [&] {
        // The cell is dereferenced untested, relying on CheckSite having found the vehicle on the
        // map.
        key = buildings_.TryCreateStartingBuilding(vehicle.Owner, McvConfig::YardId,
                                                   *YardCell(buildings_.Occupancy(), vehicle.Position));
    });
    if (!ended) {
        return std::nullopt;
    }
    // A refusal is an ordinary answer and not a failure of the guarded call, so it is recorded
    // separately.
    if (!key) {
        faults_.Record("yard refused", "the place was free a moment ago");
        return std::nullopt;
    }
    MatchAuthority& authority = buildings_.Authority();
    EntityState yard = *authority.State().TryGetEntity(*key);
    // Carries over the share of health, not the points: 300 of 600 gives a yard of 2000 its half,
    // 1000. The share is at least 0.05, so 10 of 1000 yields 100, and the outer bound keeps the
    // yard at 1 point or more.
    yard.HitPoints = Max(1, Clamp(vehicle.HitPoints / vehicle.MaxHitPoints, 0.05, 1) * yard.MaxHitPoints);
    authority.TryUpdateEntity(yard);
    return key;
}

}  // namespace Ordovan::Core
