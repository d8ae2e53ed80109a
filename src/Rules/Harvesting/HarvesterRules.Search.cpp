// Which crystal harvesters choose, and the way there.

#include "Rules/Harvesting/HarvesterRules.h"

#include <algorithm>
#include <limits>

#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {
namespace {

/// World units by which a harvester goes farther for crystal that no other works on.
constexpr double DetourToWorkAlone = 32;
/// The part of a full cell that has to have grown before a harvester comes for it.
constexpr double LeastHarvest = 0.2;
/// Farther than anything on a map: it takes crystal that such towers guard only where there is no other.
constexpr double DetourAroundGuards = 10000;

}  // namespace

std::optional<CellCoordinate> HarvesterRules::FindField(const Harvester& harvester, const EntityState& unit,
                                                        const WorldPosition& place, double reach) {
    const OccupancyGrid& grid = economy_.Occupancy();
    const int team = authority_.State().TeamOf(unit.Owner);
    std::optional<CellCoordinate> best;
    double leastEffort = std::numeric_limits<double>::infinity();
    for (const ResourceCellSnapshot& field : *fields_) {
        if (field.Amount < LeastHarvest * field.MaxAmount) {
            continue;
        }
        const double x = (field.Cell.X + 0.5) * grid.GridSize() - place.X;
        const double z = (field.Cell.Z + 0.5) * grid.GridSize() - place.Z;
        const double farthest = std::min(reach, leastEffort);
        if (x * x + z * z > farthest * farthest) {
            continue;
        }
        // Two on one cell would stand inside each other.
        const double effort = std::sqrt(x * x + z * z) + (taken_[grid.IndexOf(field.Cell)] ? DetourToWorkAlone : 0) +
                              (detours_.IsGuarded(team, *grid.CellToWorld(field.Cell)) ? DetourAroundGuards : 0);
        if (effort < leastEffort && IsUsable(field.Cell, unit) &&
            std::ranges::find(harvester.OutOfReach, field.Cell) == harvester.OutOfReach.end() &&
            !IsInDanger(harvester, unit, *grid.CellToWorld(field.Cell)) && CanReach(unit, field.Cell)) {
            const double whole = effort + FindWay(unit, *grid.CellToWorld(field.Cell)).Extra;
            if (whole < leastEffort) {
                best = field.Cell;
                leastEffort = whole;
            }
        }
    }
    return best;
}

std::optional<CellCoordinate> HarvesterRules::ChooseField(Harvester& harvester, const EntityState& unit) {
    if (harvester.Workplace) {
        if (const auto field = FindField(harvester, unit, *harvester.Workplace, NearbyField)) {
            return field;
        }
        if (!IsInDanger(harvester, unit, *harvester.Workplace)) {
            harvester.Workplace.reset();
        }
    }
    // Whoever has fled takes no way more than about twice as long as before: it may lead to worse.
    const auto danger = harvester.Alarm.Place();
    const double reach = danger ? 2 * GroundDistance(unit.Position, *danger) + FireAlarm::Radius
                                : std::numeric_limits<double>::infinity();
    return FindField(harvester, unit, unit.Position, reach);
}

bool HarvesterRules::CanReach(const EntityState& unit, CellCoordinate field) const {
    return motion_.IsReachable(unit.Position, *economy_.Occupancy().CellToWorld(field)).value_or(true);
}

bool HarvesterRules::PaysToUnloadFirst(const Harvester& harvester, const EntityState& unit,
                                       CellCoordinate field) const {
    const BuildingSnapshot* refinery = harvester.Cargo > 0 ? docks_.FindRefinery(unit, harvester.Alarm) : nullptr;
    if (!refinery) {
        return false;
    }
    const WorldPosition crystal = *economy_.Occupancy().CellToWorld(field);
    const WorldPosition dock = docks_.PlaceAt(*refinery, unit.Position);
    const double wayHome = GroundDistance(crystal, dock);
    const double detour = GroundDistance(unit.Position, dock) + wayHome - GroundDistance(unit.Position, crystal);
    // What it has would else take its part of the way home from there.
    return detour < wayHome * harvester.Cargo / harvester.Capacity;
}

bool HarvesterRules::IsInDanger(const Harvester& harvester, const EntityState& unit, const WorldPosition& to) const {
    const auto danger = harvester.Alarm.Place();
    if (!danger) {
        return false;
    }
    const Detours::Way way = FindWay(unit, to);
    const bool isAroundIt = way.IsSafe && way.Extra > 0;
    const double nearest = Detours::DistanceToWay(*danger, unit.Position, to);
    const bool leadsAway = nearest == GroundDistance(*danger, unit.Position) && !harvester.Alarm.IsUnsafe(to);
    return !isAroundIt && !leadsAway && nearest < FireAlarm::Radius;
}

Detours::Way HarvesterRules::FindWay(const EntityState& unit, const WorldPosition& to) const {
    return detours_.Find(authority_.State().TeamOf(unit.Owner), unit.Position, to, [&](const WorldPosition& stop) {
        return economy_.Occupancy().WorldToCell(stop) && motion_.IsReachable(unit.Position, stop).value_or(true);
    });
}

void HarvesterRules::LookForFields() {
    const OccupancyGrid& grid = economy_.Occupancy();
    fields_ = economy_.SnapshotResources();
    taken_.assign(grid.CellCount(), false);
    for (const auto& [key, harvester] : tracked_) {
        if (harvester.Field) {
            taken_[grid.IndexOf(*harvester.Field)] = true;
        }
    }
}

bool HarvesterRules::IsUsable(CellCoordinate field, const EntityState& unit) {
    const OccupancyGrid& grid = economy_.Occupancy();
    if (grid.TryGetOccupant(field).value_or(0) != 0) {
        economy_.TryRemoveResourceCell(field);
        return false;
    }
    return economy_.HasCrystal(field) && grid.IsWalkableFor(field, true) &&
           !grid.IsPoisonedFor(authority_.State().TeamOf(unit.Owner), field);
}

}  // namespace Ordovan::Rules
