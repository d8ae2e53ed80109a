// Where harvesters find crystal, refineries and a place to unload.

#include "Rules/Harvesting/HarvesterRules.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Match/Entities/McvConfig.h"
#include "Match/Ground/DirectMovement.h"

namespace Ordovan::Rules {
namespace {

constexpr Hull HarvesterHull{.Radius = 1, .IsVehicle = true};

/// World units by which a harvester goes farther for crystal that no other works on.
constexpr double DetourToWorkAlone = 32;
/// The docking point lies this far outside the refinery, and this far from its corners.
constexpr double DockOutside = 6;
constexpr double DockFromCorner = 2;

}  // namespace

// Goes through all fields once and keeps the one with the least effort; on a tie the earlier one
// stays. LookForFields must have run before, because fields_ and taken_ come from it. The distance
// counts from `place`, but the way has to lead there from the unit itself.
std::optional<CellCoordinate> HarvesterRules::FindField(const Harvester& harvester, const EntityState& unit,
                                                        const WorldPosition& place, double reach) {
    const OccupancyGrid& grid = economy_.Occupancy();
    std::optional<CellCoordinate> best;
    double leastEffort = std::numeric_limits<double>::infinity();
    for (const ResourceCellSnapshot& field : *fields_) {
        const double x = (field.Cell.X + 0.5) * grid.GridSize() - place.X;
        const double z = (field.Cell.Z + 0.5) * grid.GridSize() - place.Z;
        // The circle shrinks with each better field, so later ones are mostly dismissed by their
        // squared distance alone.
        const double farthest = std::min(reach, leastEffort);
        if (x * x + z * z > farthest * farthest) {
            continue;
        }
        // Two on one cell would stand inside each other.
        const double effort = std::sqrt(x * x + z * z) + (taken_[grid.IndexOf(field.Cell)] ? DetourToWorkAlone : 0);
        // A taken field 10 away has an effort of 42: it loses to a free one at 40 and beats a free
        // one at 45. The question of the way comes last, for fields that have passed everything
        // else.
        if (effort < leastEffort && IsUsable(field.Cell) &&
            std::ranges::find(harvester.OutOfReach, field.Cell) == harvester.OutOfReach.end() &&
            motion_.IsReachable(unit.Position, *grid.CellToWorld(field.Cell)).value_or(true)) {
            best = field.Cell;
            leastEffort = effort;
        }
    }
    return best;
}

// Takes a new picture of the crystal and marks the fields that tracked harvesters hold. A
// harvester that still holds a field while it searches finds its own marked as well.
void HarvesterRules::LookForFields() {
    const OccupancyGrid& grid = economy_.Occupancy();
    fields_ = economy_.SnapshotResources();
    // Clears the old marks and fits the list to the grid before cells index into it.
    taken_.assign(grid.CellCount(), false);
    for (const auto& [key, harvester] : tracked_) {
        if (harvester.Field) {
            taken_[grid.IndexOf(*harvester.Field)] = true;
        }
    }
}

// Changes the economy as it answers: where something occupies the cell, its crystal is removed, so
// a later call finds none there even if the occupant is gone.
bool HarvesterRules::IsUsable(CellCoordinate field) {
    const OccupancyGrid& grid = economy_.Occupancy();
    if (grid.TryGetOccupant(field).value_or(0) != 0) {
        economy_.TryRemoveResourceCell(field);
        return false;
    }
    return economy_.HasCrystal(field) && grid.IsWalkableFor(field, true);
}

// Refills homes_ with finished refineries and yards. Pointers that FindHome gave out before point
// into the old contents and mustn't be used after this.
void HarvesterRules::LookForHomes() {
    homes_ = buildings_.SnapshotBuildings();
    std::erase_if(homes_, [](const BuildingSnapshot& building) {
        return !building.IsBuilt || (building.DefinitionId != RefineryId && building.DefinitionId != McvConfig::YardId);
    });
}

// Returns null where the owner has no such building that can be reached.
const BuildingSnapshot* HarvesterRules::FindHome(std::string_view type, const EntityState& unit,
                                                 const std::optional<EntityKey>& chosen) const {
    const BuildingSnapshot* nearest = nullptr;
    double nearestDistance = std::numeric_limits<double>::infinity();
    for (const BuildingSnapshot& building : homes_) {
        if (building.Owner != unit.Owner || building.DefinitionId != type) {
            continue;
        }
        const WorldPosition centre = building.Footprint.Centre(economy_.Occupancy().GridSize());
        // Zero puts the chosen one ahead of the others, wherever it stands. If it is gone, has
        // another owner or can't be reached, the nearest of the rest takes its place.
        const double distance = building.Key == chosen ? 0 : GroundDistance(unit.Position, centre);
        // The docking point depends on the side that the unit comes from, so it is worked out anew
        // for each building that is nearer than the best so far.
        if (distance < nearestDistance &&
            motion_.IsReachable(unit.Position, GetDockingPoint(building, unit.Position)).value_or(true)) {
            nearest = &building;
            nearestDistance = distance;
        }
    }
    return nearest;
}

// Tries the ideal point on the side facing `from` first, and searches the cells around the
// building only if that one is blocked or cut off.
WorldPosition HarvesterRules::GetDockingPoint(const BuildingSnapshot& refinery, const WorldPosition& from) const {
    const OccupancyGrid& grid = economy_.Occupancy();
    const CellRectangle& cells = refinery.Footprint;
    const WorldPosition centre = cells.Centre(grid.GridSize());
    const double halfX = cells.Width * grid.GridSize() / 2;
    const double halfZ = cells.Height * grid.GridSize() / 2;
    const double x = from.X - centre.X;
    const double z = from.Z - centre.Z;

    const auto outside = [](double side, double half) { return side >= 0 ? half + DockOutside : -half - DockOutside; };
    const auto along = [](double side, double half) {
        return Clamp(side, DockFromCorner - half, half - DockFromCorner);
    };
    // The larger offset decides the side; equal ones count as beside Z. With halves of 15 and 10,
    // a unit at -4 along X and -30 along Z docks at -10 - 6 = -16 along Z and stays at -4 along X,
    // within the limits of -13 and 13.
    const bool isBesideX = std::fabs(x) > std::fabs(z);
    const WorldPosition dock{centre.X + (isBesideX ? outside(x, halfX) : along(x, halfX)), 0,
                             centre.Z + (isBesideX ? along(z, halfZ) : outside(z, halfZ))};
    // No answer about a way counts as a way, so a harvester isn't held back by what isn't known
    // yet.
    const auto isWayTo = [&](const WorldPosition& place) { return motion_.IsReachable(from, place).value_or(true); };
    // Start and end are the same, so this asks only whether the hull fits at that point.
    if (CanTraverse(grid, dock, dock, HarvesterHull) && isWayTo(dock)) {
        return dock;
    }

    // Something stands there or all around, or the map ends: the nearest free cell around the refinery will do.
    WorldPosition nearest = dock;
    // False sorts before true: a cell 40 away that can be reached beats one 12 away that can't.
    // One that can't be reached is taken only when all the walkable ones are like it.
    std::pair best{true, std::numeric_limits<double>::infinity()};
    // Runs from one cell before the footprint to one cell past it in both directions, corners
    // included.
    for (int cellZ = cells.Z - 1; cellZ <= cells.Z + cells.Height; ++cellZ) {
        for (int cellX = cells.X - 1; cellX <= cells.X + cells.Width; ++cellX) {
            const auto place = grid.CellToWorld({cellX, cellZ});
            // The place has to be tested first, since it is dereferenced below.
            if (!place || !grid.IsWalkableFor({cellX, cellZ}, true)) {
                continue;
            }
            const std::pair choice{!isWayTo(*place), GroundDistance(from, *place)};
            if (choice < best) {
                nearest = *place;
                best = choice;
            }
        }
    }
    // Still the blocked docking point if no cell around was walkable: the result alone doesn't
    // tell whether it can be reached, which is why FindHome asks again.
    return nearest;
}

}  // namespace Ordovan::Rules
