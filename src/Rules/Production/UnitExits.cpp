#include "Rules/Production/UnitExits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Map/CellMask.h"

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

bool IsClear(const std::vector<WorldPosition>& others, const WorldPosition& place, double gap) {
    return std::ranges::none_of(others, [&](const WorldPosition& other) {
        const double x = other.X - place.X;
        const double z = other.Z - place.Z;
        return x * x + z * z < gap * gap - 1e-9;
    });
}

}  // namespace

UnitExits::UnitExits(const MatchState& state, const OccupancyGrid& grid, const std::vector<BuildingSnapshot>& buildings)
    : grid_(grid) {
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
    const auto others = Neighbours(unit.IsAir, centre, std::max(outX, outZ) + cellSize + gap);
    const double facing = producer.DefinitionId == "WarFactory" ? GateFacing : FacingOf(producer);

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
        if (IsShutIn(unit, exit)) {
            shutIn = shutIn ? shutIn : exit;
        } else if (IsClear(others, exit, gap)) {
            return exit;
        } else {
            crowded = crowded ? crowded : exit;
        }
    }
    return crowded ? *crowded : shutIn.value_or(centre);
}

WorldPosition UnitExits::GatheringPlace(const BuildingSnapshot& producer, const UnitDefinition& unit,
                                        const std::optional<WorldPosition>& rallyPoint) const {
    const double width = grid_.MapWidth();
    const double height = grid_.MapHeight();
    const double spacing = SpacingOf(unit).Gathered;
    const double gap = 0.75 * spacing;

    WorldPosition base;
    if (rallyPoint) {
        base = *rallyPoint;
    } else {
        const WorldPosition centre = CentreOf(producer);
        const double facing = FacingOf(producer);
        const int longSide = std::max(producer.Footprint.Width, producer.Footprint.Height);
        const double distance = grid_.GridSize() * (longSide / 2.0 + GatheringCells);
        base = {Clamp(centre.X + distance * Cos(facing), GatheringMargin, width - GatheringMargin), 0,
                Clamp(centre.Z + distance * Sin(facing), GatheringMargin, height - GatheringMargin)};
    }

    const auto others = Neighbours(unit.IsAir, base, GatheringRings * spacing + gap);
    const auto isFree = [&](const WorldPosition& place) {
        return place.X >= SmallestMargin && place.Z >= SmallestMargin && place.X <= width - SmallestMargin &&
               place.Z <= height - SmallestMargin && IsWalkable(unit, place) && IsClear(others, place, gap) &&
               !IsShutIn(unit, place);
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
    return base;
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

std::vector<WorldPosition> UnitExits::Neighbours(bool isAir, const WorldPosition& centre, double reach) const {
    std::vector<WorldPosition> neighbours;
    for (const Body& body : units_) {
        if (body.IsAir == isAir && std::fabs(body.Position.X - centre.X) <= reach &&
            std::fabs(body.Position.Z - centre.Z) <= reach) {
            neighbours.push_back(body.Position);
        }
    }
    return neighbours;
}

bool UnitExits::IsWalkable(const UnitDefinition& unit, const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    return unit.IsAir || (cell && grid_.IsWalkableFor(*cell, true));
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
