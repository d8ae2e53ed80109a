/*
 * Picks the crystal that costs a harvester the least effort: its distance, with surcharges for
 * company, guarding towers and detours. Survey has to run first, since it fills the list of fields
 * and clears the marks that Take sets and FindNearest reads. FindWay joins the detours with the
 * question of what can be reached, and both the choice of a field and the judgement of danger
 * build on it.
 */
#include "Rules/Harvesting/Fields.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Rules {
namespace {

/// World units by which a harvester goes farther for crystal that no other works on.
constexpr double DetourToWorkAlone = 32;
/// The part of a full cell that has to have grown before a harvester comes for it.
constexpr double LeastHarvest = 0.2;
/// Farther than anything on a map: it takes crystal that such towers guard only where there is no other.
constexpr double DetourAroundGuards = 10000;

}  // namespace

void Fields::Survey() {
    all_ = economy_.SnapshotResources();
    taken_.assign(economy_.Occupancy().CellCount(), false);
}

std::optional<CellCoordinate> Fields::FindNearest(const Seeker& seeker, const WorldPosition& place, double reach) {
    const EntityState& unit = seeker.Unit;
    const OccupancyGrid& grid = economy_.Occupancy();
    const int team = TeamOf(unit);
    std::optional<CellCoordinate> best;
    double leastEffort = std::numeric_limits<double>::infinity();
    for (const ResourceCellSnapshot& field : *all_) {
        if (field.Amount < LeastHarvest * field.MaxAmount) {
            continue;
        }
        const double x = (field.Cell.X + 0.5) * grid.GridSize() - place.X;
        const double z = (field.Cell.Z + 0.5) * grid.GridSize() - place.Z;
        // No surcharge is negative, so a field whose bare distance exceeds the least effort can't
        // win. Squares spare the root for those. The reach limits only this distance, not the
        // surcharges.
        const double farthest = std::min(reach, leastEffort);
        if (x * x + z * z > farthest * farthest) {
            continue;
        }
        // Two on one cell would stand inside each other.
        const double effort = std::sqrt(x * x + z * z) + (taken_[grid.IndexOf(field.Cell)] ? DetourToWorkAlone : 0) +
                              (detours_.IsGuarded(team, *grid.CellToWorld(field.Cell)) ? DetourAroundGuards : 0);
        // Only fields that could still win are put to these tests. IsUsable isn't a mere question:
        // it may remove the cell's crystal.
        if (effort < leastEffort && IsUsable(field.Cell, unit) &&
            std::ranges::find(seeker.OutOfReach, field.Cell) == seeker.OutOfReach.end() &&
            !IsInDanger(unit, seeker.Alarm, *grid.CellToWorld(field.Cell)) && CanReach(unit, field.Cell)) {
            // The detour is measured from the unit, while the distance is measured from the place
            // searched around. A field 50 away with an extra of 60 counts as 110 and loses to one
            // 100 away on a free way.
            const double whole = effort + FindWay(unit, *grid.CellToWorld(field.Cell)).Extra;
            if (whole < leastEffort) {
                best = field.Cell;
                leastEffort = whole;
            }
        }
    }
    return best;
}

bool Fields::IsUsable(CellCoordinate field, const EntityState& unit) {
    const OccupancyGrid& grid = economy_.Occupancy();
    if (grid.TryGetOccupant(field).value_or(0) != 0) {
        economy_.TryRemoveResourceCell(field);
        return false;
    }
    return economy_.HasCrystal(field) && grid.IsWalkableFor(field, true) && !grid.IsPoisonedFor(TeamOf(unit), field);
}

bool Fields::CanReach(const EntityState& unit, CellCoordinate field) const {
    return motion_.IsReachable(unit.Position, *economy_.Occupancy().CellToWorld(field)).value_or(true);
}

bool Fields::IsInDanger(const EntityState& unit, const FireAlarm& alarm, const WorldPosition& to) const {
    const auto danger = alarm.Place();
    if (!danger) {
        return false;
    }
    const Detours::Way way = FindWay(unit, to);
    // Extra is 0 on a free straight way, and IsSafe is false where no detour was found, so both
    // together mean a real detour.
    const bool isAroundIt = way.IsSafe && way.Extra > 0;
    const double nearest = Detours::DistanceToWay(*danger, unit.Position, to);
    // Exact equality works because DistanceToWay clamps to the beginning when the danger lies
    // behind. With danger at (0, 0), a unit at (30, 0) bound for (90, 0) keeps 30 as its nearest
    // and ends outside the radius of 45, so it may go, although 30 is less than 45.
    const bool leadsAway = nearest == GroundDistance(*danger, unit.Position) && !alarm.IsUnsafe(to);
    return !isAroundIt && !leadsAway && nearest < FireAlarm::Radius;
}

Detours::Way Fields::FindWay(const EntityState& unit, const WorldPosition& to) const {
    // A stop is worked out by geometry alone and may fall off the map, so it needs a cell before
    // its way is asked for.
    return detours_.Find(TeamOf(unit), unit.Position, to, [&](const WorldPosition& stop) {
        return economy_.Occupancy().WorldToCell(stop) && motion_.IsReachable(unit.Position, stop).value_or(true);
    });
}

}  // namespace Ordovan::Rules
