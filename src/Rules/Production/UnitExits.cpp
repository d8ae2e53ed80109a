#include "Rules/Production/UnitExits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Ground/ReachableCells.h"
#include "Match/Map/FindAround.h"

namespace Ordovan::Rules {
namespace {

/// Straight ahead first, then ever farther to both sides.
constexpr std::array ExitDegrees{0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180};
/// Cells from the building's edge to its exits and to where its units gather.
constexpr double ExitCells = 1.2;
constexpr double GatheringCells = 4.5;
/// The gates of a factory are in front, and buildings face -Z.
constexpr double GateFacing = -std::numbers::pi / 2;
/// Cells that hang together where a base still has room to move.
constexpr int LeastRoom = 100;
/// World units between the map's edge and the places where units gather.
constexpr double GatheringMargin = 16;
constexpr double SmallestMargin = 12;
constexpr int GatheringRings = 4;
/// Cells between soldiers and crystal, which grows.
constexpr int CrystalMargin = 3;
/// Cells around a building that one gets to without a long detour.
constexpr int NeighbourhoodCells = 12;

/// Distances at which units of one kind stand.
struct Spacing {
    double AtExit;
    double Gathered;
};

Spacing SpacingOf(const UnitDefinition& unit) {
    if (unit.IsAir) {
        return {6, 10};
    }
    return unit.Category == UnitCategory::Vehicle ? Spacing{5.25, 8} : Spacing{3.75, 6};
}

}  // namespace

UnitExits::UnitExits(const MatchState& state, const EconomyRules& economy,
                     const std::vector<BuildingSnapshot>& buildings)
    : economy_(economy), grid_(economy.Occupancy()) {
    for (const BuildingSnapshot& building : buildings) {
        if (building.DefinitionId == McvConfig::YardId) {
            yards_.push_back({building.Team, CentreOf(building)});
        }
    }
    const auto entities = state.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind == EntityKind::Unit && entity.IsAlive()) {
            const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
            units_.push_back({entity.Position, unit && unit->IsAir});
        }
    }
}

WorldPosition UnitExits::ExitOf(const BuildingSnapshot& producer, const UnitDefinition& unit) const {
    const double cellSize = grid_.GridSize();
    const double gap = SpacingOf(unit).AtExit;
    const WorldPosition centre = CentreOf(producer);
    const double outX = cellSize * (producer.Footprint.Width / 2.0 + ExitCells);
    const double outZ = cellSize * (producer.Footprint.Height / 2.0 + ExitCells);
    const double facing = producer.DefinitionId == "WarFactory" ? GateFacing : FacingOf(producer);

    const CellRectangle doorsteps = producer.Footprint.GrownBy(1);
    std::optional<WorldPosition> crowded;
    std::optional<WorldPosition> shutIn;
    for (const int degrees : ExitDegrees) {
        const double angle = facing + ToRadians(degrees);
        const WorldPosition probe{centre.X + outX * Cos(angle), 0, centre.Z + outZ * Sin(angle)};
        const auto cell = grid_.WorldToCell(probe);
        if (!cell || !IsWalkable(unit, probe)) {
            continue;
        }
        const WorldPosition exit = *grid_.CellToWorld(*cell);
        const auto isDoorstep = [&](CellCoordinate next) {
            return doorsteps.Contains(next) && grid_.IsWalkableFor(next, true);
        };
        const bool isBehindWall = !unit.IsAir && !FindAround(*cell, 0, 1, isDoorstep);
        if (isBehindWall || grid_.IsBridge(*cell) || IsShutIn(unit, exit)) {
            shutIn = shutIn ? shutIn : exit;
        } else if (IsClear(unit, exit, gap)) {
            return exit;
        } else {
            crowded = crowded ? crowded : exit;
        }
    }
    return crowded ? *crowded : shutIn.value_or(centre);
}

WorldPosition UnitExits::GatheringPlace(const BuildingSnapshot& producer, const UnitDefinition& unit,
                                        const WorldPosition& exit,
                                        const std::optional<WorldPosition>& rallyPoint) const {
    const double width = grid_.MapWidth();
    const double height = grid_.MapHeight();
    const double spacing = SpacingOf(unit).Gathered;

    WorldPosition base;
    std::optional<CellMask> near;
    if (rallyPoint) {
        base = *rallyPoint;
    } else {
        const WorldPosition centre = CentreOf(producer);
        const double facing = FacingOf(producer);
        const int longSide = std::max(producer.Footprint.Width, producer.Footprint.Height);
        const double distance = grid_.GridSize() * (longSide / 2.0 + GatheringCells);
        base = {Clamp(centre.X + distance * Cos(facing), GatheringMargin, width - GatheringMargin), 0,
                Clamp(centre.Z + distance * Sin(facing), GatheringMargin, height - GatheringMargin)};
        if (!unit.IsAir) {
            near = NeighbourhoodOf(producer, exit);
        }
    }

    const auto isFree = [&](const WorldPosition& place) {
        return place.X >= SmallestMargin && place.Z >= SmallestMargin && place.X <= width - SmallestMargin &&
               place.Z <= height - SmallestMargin && IsClear(unit, place, 0.75 * spacing) &&
               (near ? near->Has(*grid_.WorldToCell(place)) && !IsToxic(unit, place)
                     : IsWalkable(unit, place) && !IsShutIn(unit, place));
    };
    if (isFree(base)) {
        return base;
    }
    for (int ring = 1; ring <= GatheringRings; ++ring) {
        for (int step = 0; step < 6 * ring; ++step) {
            const double angle = 2 * std::numbers::pi * step / (6 * ring);
            const WorldPosition place{base.X + spacing * ring * Cos(angle), 0, base.Z + spacing * ring * Sin(angle)};
            if (isFree(place)) {
                return place;
            }
        }
    }
    // Crystal, a river or a wall lies there: they stay near the door.
    const auto isNear = [&](CellCoordinate cell) { return near->Has(cell) && isFree(*grid_.CellToWorld(cell)); };
    const auto cell = near ? FindAround(*grid_.WorldToCell(exit), 1, NeighbourhoodCells, isNear) : std::nullopt;
    return cell ? *grid_.CellToWorld(*cell) : base;
}

WorldPosition UnitExits::CentreOf(const BuildingSnapshot& building) const {
    return building.Footprint.Centre(grid_.GridSize());
}

double UnitExits::FacingOf(const BuildingSnapshot& producer) const {
    const auto enemy = std::ranges::find_if(yards_, [&](const Yard& yard) { return yard.Team != producer.Team; });
    const WorldPosition aim =
        enemy != yards_.end() ? enemy->Centre : WorldPosition{grid_.MapWidth() / 2, 0, grid_.MapHeight() / 2};
    const WorldPosition centre = CentreOf(producer);
    const double x = aim.X - centre.X;
    const double z = aim.Z - centre.Z;
    return std::fabs(x) + std::fabs(z) < 1 ? 0 : Atan2(z, x);
}

bool UnitExits::IsClear(const UnitDefinition& unit, const WorldPosition& place, double gap) const {
    return std::ranges::none_of(units_, [&](const Body& other) {
        const double x = other.Position.X - place.X;
        const double z = other.Position.Z - place.Z;
        return other.IsAir == unit.IsAir && x * x + z * z < gap * gap - 1e-9;
    });
}

bool UnitExits::IsWalkable(const UnitDefinition& unit, const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    return unit.IsAir || (cell && grid_.IsWalkableFor(*cell, true));
}

bool UnitExits::IsToxic(const UnitDefinition& unit, const WorldPosition& place) const {
    const auto hasCrystal = [this](CellCoordinate cell) { return economy_.HasCrystal(cell); };
    return unit.Category == UnitCategory::Infantry &&
           FindAround(*grid_.WorldToCell(place), 0, CrystalMargin, hasCrystal).has_value();
}

CellMask UnitExits::NeighbourhoodOf(const BuildingSnapshot& building, const WorldPosition& exit) const {
    const CellRectangle around = building.Footprint.GrownBy(NeighbourhoodCells);
    return FindReachable(grid_, {*grid_.WorldToCell(exit)}, [&](CellCoordinate cell) {
        return around.Contains(cell) && grid_.IsWalkableFor(cell, true) && !grid_.IsBridge(cell);
    });
}

bool UnitExits::IsShutIn(const UnitDefinition& unit, const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    if (unit.IsAir || !cell) {
        return false;
    }
    int room = 0;
    CellMask seen(grid_.GridWidth(), grid_.GridHeight());
    SpreadFrom(
        *cell, seen, [this](CellCoordinate next) { return grid_.IsWalkableFor(next, true); },
        [&room](CellCoordinate) { return ++room < LeastRoom; });
    return room < LeastRoom;
}

}  // namespace Ordovan::Rules
