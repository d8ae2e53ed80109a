// Where harvesters find crystal, refineries and a place to unload.

#include "Rules/Harvesting/HarvesterRules.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Match/Entities/GroundVector.h"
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

std::optional<CellCoordinate> HarvesterRules::FindField(const Harvester& harvester, const EntityState& unit,
                                                        const WorldPosition& place, double reach) {
    const OccupancyGrid& grid = economy_.Occupancy();
    std::optional<CellCoordinate> best;
    double leastEffort = std::numeric_limits<double>::infinity();
    for (const ResourceCellSnapshot& field : *fields_) {
        const double x = (field.Cell.X + 0.5) * grid.GridSize() - place.X;
        const double z = (field.Cell.Z + 0.5) * grid.GridSize() - place.Z;
        const double farthest = std::min(reach, leastEffort);
        if (x * x + z * z > farthest * farthest) {
            continue;
        }
        // Two on one cell would stand inside each other.
        const double effort = std::sqrt(x * x + z * z) + (taken_[grid.IndexOf(field.Cell)] ? DetourToWorkAlone : 0);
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
    const BuildingSnapshot* refinery = harvester.Cargo > 0 ? FindHome(RefineryId, unit) : nullptr;
    if (!refinery) {
        return false;
    }
    const WorldPosition crystal = *economy_.Occupancy().CellToWorld(field);
    const WorldPosition dock = GetDockingPoint(*refinery, unit.Position);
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

bool HarvesterRules::IsBesideCrystal(const WorldPosition& place) const {
    const double step = economy_.Occupancy().GridSize();
    for (const double x : {-step, 0.0, step}) {
        for (const double z : {-step, 0.0, step}) {
            const auto cell = economy_.Occupancy().WorldToCell({place.X + x, 0, place.Z + z});
            if (cell && economy_.HasCrystal(*cell)) {
                return true;
            }
        }
    }
    return false;
}

void HarvesterRules::LookForHomes() {
    homes_ = buildings_.SnapshotBuildings();
    detours_.Update(homes_, economy_.Occupancy().GridSize());
    std::erase_if(homes_, [](const BuildingSnapshot& building) {
        return !building.IsBuilt || (building.DefinitionId != RefineryId && building.DefinitionId != McvConfig::YardId);
    });
}

const BuildingSnapshot* HarvesterRules::FindHome(std::string_view type, const EntityState& unit,
                                                 const std::optional<EntityKey>& chosen) const {
    // Who flees passes by a refinery that is under the same fire.
    const Harvester* harvester = tracked_.Find(unit.Key);
    const BuildingSnapshot* nearest = nullptr;
    std::pair least{true, std::numeric_limits<double>::infinity()};
    for (const BuildingSnapshot& building : homes_) {
        if (building.Owner != unit.Owner || building.DefinitionId != type) {
            continue;
        }
        const WorldPosition centre = building.Footprint.Centre(economy_.Occupancy().GridSize());
        const WorldPosition dock = GetDockingPoint(building, unit.Position);
        const std::pair effort = building.Key == chosen ? std::pair(false, 0.0)
                                                        : std::pair(harvester && harvester->Alarm.IsUnsafe(dock),
                                                                    GroundDistance(unit.Position, centre));
        if (effort < least && motion_.IsReachable(unit.Position, dock).value_or(true)) {
            nearest = &building;
            least = effort;
        }
    }
    return nearest;
}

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
    const bool isBesideX = std::fabs(x) > std::fabs(z);
    const WorldPosition dock{centre.X + (isBesideX ? outside(x, halfX) : along(x, halfX)), 0,
                             centre.Z + (isBesideX ? along(z, halfZ) : outside(z, halfZ))};
    const auto isWayTo = [&](const WorldPosition& place) { return motion_.IsReachable(from, place).value_or(true); };
    if (CanTraverse(grid, dock, dock, HarvesterHull) && isWayTo(dock)) {
        return dock;
    }

    // Something stands there or all around, or the map ends: the nearest free cell around the refinery will do.
    WorldPosition nearest = dock;
    std::pair best{true, std::numeric_limits<double>::infinity()};
    for (int cellZ = cells.Z - 1; cellZ <= cells.Z + cells.Height; ++cellZ) {
        for (int cellX = cells.X - 1; cellX <= cells.X + cells.Width; ++cellX) {
            const auto place = grid.CellToWorld({cellX, cellZ});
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
    return nearest;
}

}  // namespace Ordovan::Rules
