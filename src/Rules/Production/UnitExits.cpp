#include "Rules/Production/UnitExits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <string_view>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Map/CellMask.h"
#include "Match/Map/FindAround.h"
#include "Rules/Harvesting/Detours.h"
#include "Rules/Harvesting/Docks.h"

namespace Ordovan::Rules {
namespace {

/// Straight ahead first, then ever farther to both sides.
constexpr std::array ExitDegrees{0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180};
/// Cells from the building's edge to its exits and to where its units gather.
constexpr double ExitCells = 1.2;
constexpr double GatheringCells = 4.5;
constexpr std::string_view FactoryId = "WarFactory";
/// Its gates are in front, and buildings face -Z.
constexpr double GateFacing = -std::numbers::pi / 2;
/// Cells that must be free in front of the gates.
constexpr int GateRows = 2;
/// Cells that hang together where a base still has room to move.
constexpr int LeastRoom = 100;
/// World units between the map's edge and the places where units gather.
constexpr double GatheringMargin = 16;
constexpr double SmallestMargin = 12;
constexpr int GatheringRings = 4;
/// Cells around a refinery in which its harvesters work at first.
constexpr int CrystalDistance = 24;
/// World units to either side that harvesters need on their way.
constexpr double LaneWidth = 10;
/// Cells around crystal in which they turn.
constexpr int FieldMargin = 2;
/// Cells around a rally point on crystal in which soldiers look for clean ground.
constexpr int CrystalSearch = 8;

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
        } else if (building.DefinitionId == Docks::RefineryId) {
            const WorldPosition refinery = CentreOf(building);
            const auto crystal = FindCrystal(*grid_.WorldToCell(refinery), 1, CrystalDistance);
            if (crystal) {
                lanes_.push_back({refinery, *grid_.CellToWorld(*crystal)});
            }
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
    const double facing = FacingOf(producer, unit);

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

    const auto isOpen = [&](const WorldPosition& place) {
        return place.X >= SmallestMargin && place.Z >= SmallestMargin && place.X <= width - SmallestMargin &&
               place.Z <= height - SmallestMargin && IsWalkable(unit, place) && !IsShutIn(unit, place);
    };
    const auto isGood = [&](const WorldPosition& place) { return !IsInHarvestersWay(unit, place) && isOpen(place); };
    const WorldPosition base = rallyPoint ? OffCrystal(unit, *rallyPoint) : InFrontOf(producer, unit, isGood);
    const auto others = Neighbours(unit.IsAir, base, GatheringRings * spacing + gap);
    if (IsClear(others, base, gap) && isOpen(base)) {
        return base;
    }
    for (int ring = 1; ring <= GatheringRings; ++ring) {
        for (int step = 0; step < 6 * ring; ++step) {
            const double angle = 2 * std::numbers::pi * step / (6 * ring);
            const WorldPosition place{base.X + spacing * ring * Cos(angle), 0, base.Z + spacing * ring * Sin(angle)};
            if (IsClear(others, place, gap) && isGood(place)) {
                return place;
            }
        }
    }
    return base;
}

template <typename Test>
WorldPosition UnitExits::InFrontOf(const BuildingSnapshot& producer, const UnitDefinition& unit, Test&& isGood) const {
    const WorldPosition centre = CentreOf(producer);
    const double facing = FacingOf(producer, unit);
    const int longSide = std::max(producer.Footprint.Width, producer.Footprint.Height);
    const double distance = grid_.GridSize() * (longSide / 2.0 + GatheringCells);
    const auto placeAt = [&](int degrees) {
        const double angle = facing + ToRadians(degrees);
        return WorldPosition{
            Clamp(centre.X + distance * Cos(angle), GatheringMargin, grid_.MapWidth() - GatheringMargin), 0,
            Clamp(centre.Z + distance * Sin(angle), GatheringMargin, grid_.MapHeight() - GatheringMargin)};
    };
    const auto hasRoom = [&](const WorldPosition& place) {
        // Others come, too.
        const CellCoordinate cell = *grid_.WorldToCell(place);
        return unit.IsAir || CellRectangle{cell.X - 1, cell.Z - 1, 3, 3}.HasOnly(
                                 [this](CellCoordinate near) { return grid_.IsWalkableFor(near, true); });
    };
    for (const int degrees : ExitDegrees) {
        const WorldPosition place = placeAt(degrees);
        if (hasRoom(place) && isGood(place)) {
            return place;
        }
    }
    return placeAt(0);
}

bool UnitExits::IsInHarvestersWay(const UnitDefinition& unit, const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    if (unit.IsAir || unit.IsHarvester || !cell) {
        return false;
    }
    const auto isOn = [&](const Lane& lane) {
        return Detours::DistanceToWay(place, lane.Refinery, lane.Crystal) < LaneWidth;
    };
    return std::ranges::any_of(lanes_, isOn) || FindCrystal(*cell, 0, FieldMargin);
}

std::optional<CellCoordinate> UnitExits::FindCrystal(CellCoordinate center, int firstRing, int lastRing) const {
    return FindAround(center, firstRing, lastRing, [this](CellCoordinate cell) { return grid_.HasCrystal(cell); });
}

WorldPosition UnitExits::OffCrystal(const UnitDefinition& unit, const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    if (!unit.IsPoisonedByCrystal() || !cell || !grid_.HasCrystal(*cell)) {
        return place;
    }
    const auto beside = FindAround(*cell, 1, CrystalSearch, [this](CellCoordinate near) {
        return grid_.IsWalkableFor(near, true) && !grid_.HasCrystal(near);
    });
    return beside ? *grid_.CellToWorld(*beside) : place;
}

WorldPosition UnitExits::CentreOf(const BuildingSnapshot& building) const {
    return building.Footprint.Centre(grid_.GridSize());
}

double UnitExits::FacingOf(const BuildingSnapshot& producer, const UnitDefinition& unit) const {
    if (HasOpenGates(producer, unit)) {
        return GateFacing;
    }
    const auto enemy = std::ranges::find_if(yards_, [&](const Yard& yard) { return yard.Team != producer.Team; });
    const WorldPosition aim =
        enemy != yards_.end() ? enemy->Centre : WorldPosition{grid_.MapWidth() / 2, 0, grid_.MapHeight() / 2};
    const WorldPosition centre = CentreOf(producer);
    const double x = aim.X - centre.X;
    const double z = aim.Z - centre.Z;
    return std::fabs(x) + std::fabs(z) < 1 ? 0 : Atan2(z, x);
}

bool UnitExits::HasOpenGates(const BuildingSnapshot& producer, const UnitDefinition& unit) const {
    const CellRectangle& yard = producer.Footprint;
    const CellRectangle front{yard.X, yard.Z - GateRows, yard.Width, GateRows};
    return unit.IsGroundVehicle() && producer.DefinitionId == FactoryId &&
           front.HasOnly([&](CellCoordinate cell) { return grid_.IsWalkableFor(cell, true); });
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
