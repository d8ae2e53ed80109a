#include "Match/Ground/UnitGround.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <tuple>

#include "Base/Numbers.h"
#include "Match/Ground/DirectMovement.h"
#include "Match/Map/FindAround.h"

namespace Ordovan::Match {
namespace {

/// Of every unit on the ground, whatever its looks: narrow passages are for all.
constexpr double GroundHullRadius = 1;
constexpr double MapMargin = 1;
/// How much the way to a place beside the goal counts against its distance from there.
constexpr double WayCounts = 0.15;

}  // namespace

Hull UnitGround::HullOf(const UnitDefinition& unit) {
    return {.Radius = unit.IsAir ? 0 : GroundHullRadius, .IsAir = unit.IsAir, .IsVehicle = unit.IsGroundVehicle()};
}

bool UnitGround::IsClear(const WorldPosition& from, const WorldPosition& to, const Hull& hull) const {
    return CanTraverse(grid_, from, to, hull);
}

bool UnitGround::CanStand(const WorldPosition& place, const Hull& hull) const {
    const auto cell = grid_.WorldToCell(place);
    return hull.IsAir || (cell && grid_.IsWalkableFor(*cell, hull.IsVehicle));
}

bool UnitGround::SameCell(const WorldPosition& a, const WorldPosition& b) const {
    const auto cell = grid_.WorldToCell(a);
    return cell ? cell == grid_.WorldToCell(b) : a == b;
}

WorldPosition UnitGround::ClampToMap(const WorldPosition& place) const {
    return {Clamp(place.X, MapMargin, grid_.MapWidth() - MapMargin), place.Y,
            Clamp(place.Z, MapMargin, grid_.MapHeight() - MapMargin)};
}

WorldPosition UnitGround::Sanitize(const WorldPosition& place, const Hull& hull, const WorldPosition& from,
                                   const PlaceTest& isNearEnough) const {
    const WorldPosition clamped = ClampToMap(place);
    const auto cell = grid_.WorldToCell(clamped);
    if (!cell || IsClear(clamped, clamped, hull)) {
        return clamped;
    }
    // Whoever touches a wall is held by it.
    const double room = hull.Radius + 0.01;
    const auto moveIn = [&](double value, int column) {
        return Clamp(value, column * grid_.GridSize() + room, (column + 1) * grid_.GridSize() - room);
    };
    if (CanStand(clamped, hull)) {
        return {moveIn(clamped.X, cell->X), clamped.Y, moveIn(clamped.Z, cell->Z)};
    }
    WorldPosition best = clamped;
    // Too far off, shut off, and how far it is.
    std::tuple leastEffort{true, true, std::numeric_limits<double>::infinity()};
    const auto compare = [&](CellCoordinate near) {
        const auto middle = grid_.IsWalkableFor(near, hull.IsVehicle) ? grid_.CellToWorld(near) : std::nullopt;
        if (middle) {
            const WorldPosition spot{moveIn(place.X, near.X), place.Y, moveIn(place.Z, near.Z)};
            // From the corners of a ring, many weapons don't reach its middle.
            const double distance = GroundDistance(*middle, place) + WayCounts * GroundDistance(*middle, from);
            const std::tuple effort{!isNearEnough(spot), !isWay_(from, spot, hull), distance};
            if (effort < leastEffort) {
                leastEffort = effort;
                best = spot;
            }
        }
        return false;
    };
    const auto isFound = [&] { return !std::get<0>(leastEffort); };
    for (int ring = 1; ring <= SanitizeSearchRadius && !isFound(); ++ring) {
        FindAround(*cell, ring, ring, compare);
        if (isFound()) {
            // The middle of a building may lie in a cell nearer to its far side.
            FindAround(*cell, ring + 1, ring + 1, compare);
        }
    }
    return best;
}

}  // namespace Ordovan::Match
