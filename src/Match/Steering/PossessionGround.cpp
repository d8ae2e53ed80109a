/*
 * Moves a steered unit over the ground by testing places along its way against walls, the edge of
 * the map and other units. Step and TryLeap both go through TryGo, which measures RoomAt, takes a
 * copy of the foothold along with FootholdAt and asks RunsIntoUnit about the end. The foothold is
 * what lasts between calls, so StartFrom, Stand or Settle must have found one first: without it
 * TryGo refuses every way. IsOpen measures room in the same manner but leaves the foothold alone.
 */
#include "Match/Steering/PossessionGround.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Ground/ReachableCells.h"
#include "Match/Ground/Step.h"
#include "Match/Ground/UnitGround.h"
#include "Match/Map/FindAround.h"
#include "Match/Steering/AimVolumeConfig.h"

namespace Ordovan::Match {

namespace {

constexpr double MinUnitRadius = 0.5;
// RunsIntoUnit looks this far beyond the unit's own radius for others, so no radius may exceed it.
constexpr double MaxUnitRadius = 4;
/// How much farther vehicles reach to the front and the back than to their sides.
constexpr double HullReach = 1.2;
/// Between two places of a way that are looked at.
constexpr double SampleSpacing = 0.75;
/// How many cells from its foothold a unit may get. The room that orders keep round a rock fills two where rocks stand
/// close together.
constexpr int Wade = 2;
/// Around the foothold, how many cells it may move at once.
constexpr int FootholdReach = 4;

/// Degrees aside that a unit tries when a corner stops it.
constexpr double WaysRound[] = {0, 30, -30, 60, -60, 80, -80};

double RadiusOf(const UnitDefinition& unit) {
    return Clamp(unit.Footprint / 2, MinUnitRadius, MaxUnitRadius);
}

// A vehicle counts as a line along its heading, 1.2 units to either end of its middle. A place 5
// units straight ahead is thus 3.8 away, while one 5 units to the side is still 5 away.
double DistanceTo(const EntityState& unit, const UnitDefinition& definition, const WorldPosition& place) {
    const auto way = GroundVector::Between(unit.Position, place);
    if (!definition.IsGroundVehicle()) {
        return way.Length();
    }
    const GroundVector ahead = GroundVector::Facing(unit.HeadingRadians);
    const double along = Clamp(way.Dot(ahead), -HullReach, HullReach);
    return GroundVector{way.X - along * ahead.X, way.Z - along * ahead.Z}.Length();
}

/// To the edge of the cells, shrunk around their middle; 0 inside.
double DistanceTo(const CellRectangle& cells, double cellSize, double fraction, const WorldPosition& place) {
    const WorldPosition middle = cells.Centre(cellSize);
    // Half of one shrunken cell. With cells of 2 units and a fraction of 0.9, a footprint two
    // cells wide ends 1.8 from its middle, so a place 3 units off along x is 1.2 away.
    const double half = cellSize * fraction / 2;
    return GroundVector{std::max(0.0, std::fabs(place.X - middle.X) - cells.Width * half),
                        std::max(0.0, std::fabs(place.Z - middle.Z) - cells.Height * half)}
        .Length();
}

}  // namespace

bool PossessionGround::IsFree(const std::optional<CellCoordinate>& cell, bool isVehicle) const {
    return cell && surroundings_.Grid().IsWalkableFor(*cell, isVehicle);
}

void PossessionGround::StartFrom(const EntityState& unit, const UnitDefinition& definition) {
    const auto cell = surroundings_.Grid().WorldToCell(unit.Position);
    const auto isFree = [&](CellCoordinate near) { return IsFree(near, definition.IsGroundVehicle()); };
    foothold_ = cell ? FindAround(*cell, 0, Wade, isFree) : std::nullopt;
}

// On a free cell the foothold follows the unit. On a blocked one the unit may stay while its old
// foothold is still free and at most Wade cells off; otherwise Settle moves it.
void PossessionGround::Stand(EntityState& unit, const UnitDefinition& definition) {
    const bool isVehicle = definition.IsGroundVehicle();
    const auto cell = surroundings_.Grid().WorldToCell(unit.Position);
    if (IsFree(cell, isVehicle)) {
        foothold_ = cell;
    } else if (!cell || !IsFree(foothold_, isVehicle) || CellsBetween(*cell, *foothold_) > Wade) {
        Settle(unit, definition);
    }
}

void PossessionGround::Settle(EntityState& unit, const UnitDefinition& definition) {
    const OccupancyGrid& grid = surroundings_.Grid();
    WorldPosition place = unit.Position;
    // Only a unit on blocked ground goes to the middle of its foothold, at its old height. Without
    // a foothold, Sanitize starts from where the unit is.
    if (foothold_ && !IsFree(grid.WorldToCell(place), definition.IsGroundVehicle())) {
        place = grid.CellToWorld(*foothold_).value();
        place.Y = unit.Position.Y;
    }
    unit.Position = UnitGround(grid).Sanitize(place, UnitGround::HullOf(definition));
    foothold_ = grid.WorldToCell(unit.Position);
}

void PossessionGround::Step(EntityState& unit, const UnitDefinition& definition, const GroundVector& step,
                            double heading) {
    unit.HeadingRadians = heading;
    if (step.Length() == 0) {
        return;
    }
    for (const double aside : WaysRound) {
        // The cosine leaves the part of the step that points this way, so the unit slides more
        // slowly the more squarely it meets a wall: a step of 2 becomes 1 at 60 degrees. Straight
        // ahead comes first, and the first way that moves the unit at all ends the search.
        const GroundVector way = step.Turned(ToRadians(aside)).Scaled(Cos(ToRadians(aside)));
        const WorldPosition next = TakeStep(unit.Position, way, [&](const WorldPosition&, const WorldPosition& to) {
            return TryGo(unit, definition, to);
        });
        if (next != unit.Position) {
            unit.Position = next;
            return;
        }
    }
}

bool PossessionGround::TryLeap(EntityState& unit, const UnitDefinition& definition, const GroundVector& step,
                               double heading) {
    const WorldPosition to = step.From(unit.Position);
    if (!TryGo(unit, definition, to)) {
        return false;
    }
    unit.Position = to;
    unit.HeadingRadians = heading;
    return true;
}

bool PossessionGround::IsOpen(const WorldPosition& from, const WorldPosition& to, bool isVehicle) const {
    // The start is not looked at, but the end is. A way of 2 units gets 3 samples, and one of no
    // length still gets 1.
    const int samples = std::max(1, ToIntSaturated(std::ceil(GroundDistance(from, to) / SampleSpacing)));
    for (int i = 1; i <= samples; ++i) {
        const double part = static_cast<double>(i) / samples;
        if (RoomAt(GroundVector::Between(from, to).Scaled(part).From(from), SampleSpacing, isVehicle) <= 0) {
            return false;
        }
    }
    return true;
}

bool PossessionGround::TryGo(const EntityState& unit, const UnitDefinition& definition, const WorldPosition& to) {
    constexpr double rounding = 1e-9;
    const WorldPosition& from = unit.Position;
    const bool isVehicle = definition.IsGroundVehicle();
    // Who already stands closer to a wall than its body allows must not come closer still.
    const double room = RoomAt(from, RadiusOf(definition), isVehicle);
    const int samples = std::max(1, ToIntSaturated(std::ceil(GroundDistance(from, to) / SampleSpacing)));
    // Works on a copy, so that a way refused halfway leaves the member as it was.
    auto foothold = foothold_;
    for (int i = 1; i <= samples && foothold; ++i) {
        const double part = static_cast<double>(i) / samples;
        const WorldPosition place = GroundVector::Between(from, to).Scaled(part).From(from);
        const double left = RoomAt(place, room, isVehicle);
        // Room is capped at the body's radius. With a radius of 1.5 and a wall 0.6 away it is 0.6:
        // the unit may slide along at that distance or leave, but not get to 0.5. The tolerance
        // keeps a slide along a wall from failing on the last digits.
        if (left <= 0 || left < room - rounding) {
            return false;
        }
        foothold = FootholdAt(place, *foothold, isVehicle);
    }
    if (!foothold || RunsIntoUnit(unit, definition, to)) {
        return false;
    }
    foothold_ = foothold;
    return true;
}

double PossessionGround::RoomAt(const WorldPosition& place, double most, bool isVehicle) const {
    const OccupancyGrid& grid = surroundings_.Grid();
    const auto cellOf = [&](double value) { return ToIntSaturated(std::floor(value / grid.GridSize())); };
    // The edge of the map stops a unit like a wall; beyond it the room is negative.
    double room = std::min({most, place.X, place.Z, grid.MapWidth() - place.X, grid.MapHeight() - place.Z});
    for (int z = cellOf(place.Z - most); z <= cellOf(place.Z + most); ++z) {
        for (int x = cellOf(place.X - most); x <= cellOf(place.X + most); ++x) {
            if (!grid.IsWalkableFor({x, z}, isVehicle)) {
                room = std::min(room, DistanceToBlocked({x, z}, place));
            }
        }
    }
    return room;
}

double PossessionGround::DistanceToBlocked(CellCoordinate cell, const WorldPosition& place) const {
    const OccupancyGrid& grid = surroundings_.Grid();
    // A building is measured by its whole footprint, since shrinking each cell alone would open
    // gaps between them. An occupant without a footprint counts as its full cell at the end, and
    // so does water.
    if (const auto occupant = grid.TryGetOccupant(cell)) {
        if (const auto footprint = surroundings_.FootprintOf(*occupant)) {
            return DistanceTo(*footprint, grid.GridSize(), AimVolumeConfig::BuildingBodyFraction, place);
        }
    } else if (grid.IsInBounds(cell) && !grid.IsStaticWalkable(cell) && !grid.IsWaterBlocked(cell)) {
        // A rock rarely fills its cells.
        double nearest = grid.MapWidth();
        // Measures to the obstacles' own shapes, so a unit can enter the empty corner of a blocked
        // cell.
        for (const ObstacleGeometry& obstacle : grid.Blueprint().Obstacles()) {
            if (obstacle.BlocksNavigation && obstacle.Kind != ObstacleKind::River &&
                obstacle.Kind != ObstacleKind::Bridge) {
                nearest = std::min(nearest, obstacle.DistanceTo(place));
            }
        }
        return nearest;
    }
    return DistanceTo({cell.X, cell.Z, 1, 1}, grid.GridSize(), 1, place);
}

/// Whoever stands too close already may still part.
bool PossessionGround::RunsIntoUnit(const EntityState& unit, const UnitDefinition& definition,
                                    const WorldPosition& to) const {
    const double radius = RadiusOf(definition);
    bool isBlocked = false;
    surroundings_.VisitUnitsNear(
        to, radius + MaxUnitRadius + HullReach, [&](const EntityState& other, const UnitDefinition& row) {
            // Vehicles drive through infantry, and over that of enemies. Those of one army make way for each other:
            // nobody would get out of its middle.
            const bool makesWay = !row.IsGroundVehicle() || other.Owner == unit.Owner;
            if (isBlocked || other.Key == unit.Key || (definition.IsGroundVehicle() && makesWay)) {
                return;
            }
            // Only coming closer blocks. With radii of 1 and 2, going from 2.5 to 2.8 away is
            // allowed, although both are less than 3.
            const double distance = DistanceTo(other, row, to);
            isBlocked = distance < radius + RadiusOf(row) && distance < DistanceTo(other, row, unit.Position);
        });
    return isBlocked;
}

std::optional<CellCoordinate> PossessionGround::FootholdAt(const WorldPosition& place, CellCoordinate foothold,
                                                           bool isVehicle) const {
    const OccupancyGrid& grid = surroundings_.Grid();
    const auto cell = grid.WorldToCell(place);
    if (!cell) {
        return std::nullopt;
    }
    const bool isOnFreeGround = IsFree(cell, isVehicle);
    if (cell == foothold || (!isOnFreeGround && CellsBetween(*cell, foothold) <= 1)) {
        return foothold;
    }
    // The search passes through free cells alone and stays within FootholdReach. A free cell
    // behind a wall is therefore out of reach if the way round is longer than that.
    const CellMask reached = FindReachable(grid, {foothold}, [&](CellCoordinate near) {
        return CellsBetween(near, foothold) <= FootholdReach && IsFree(near, isVehicle);
    });
    std::optional<CellCoordinate> nearest;
    // On free ground the unit's own cell must have been reached. On blocked ground the nearest
    // reached cell within Wade will do, and if there is none, TryGo refuses the way.
    const int reach = isOnFreeGround ? 0 : Wade;
    for (int z = cell->Z - reach; z <= cell->Z + reach; ++z) {
        for (int x = cell->X - reach; x <= cell->X + reach; ++x) {
            const auto distance = [&](CellCoordinate near) {
                return GroundDistance(place, grid.CellToWorld(near).value());
            };
            if (reached.Has({x, z}) && (!nearest || distance({x, z}) < distance(*nearest))) {
                nearest = CellCoordinate{x, z};
            }
        }
    }
    return nearest;
}

}  // namespace Ordovan::Match
