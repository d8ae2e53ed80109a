/*
 * Gives units and buildings simple volumes and finds how far along a ray they are hit. A unit
 * becomes an upright shape with a radius, which RayToUnit tests through RayToVerticalSegment, for
 * a ground vehicle at up to three places along its body. A building becomes a box, which RayBox
 * cuts axis by axis with Slab. Directions passed to the unit tests must have length 1, and the
 * results are distances from the origin of the ray.
 */
#include "Match/Steering/AimVolumeConfig.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Trigonometry.h"

namespace Ordovan::Match::AimVolumeConfig {

namespace {

// The least radius on the ground: infantry with a footprint of 1 would get 0.5 and gets 1.
constexpr double MinRadius = 1;
constexpr double MinAirRadius = 2.5;
constexpr double InfantryRadiusPerFootprint = 0.5;
constexpr double VehicleRadiusPerFootprint = 0.55;
constexpr double AirRadiusPerFootprint = 0.75;
constexpr double AirHalfHeight = 1.5;
/// From the middle of a vehicle to its front, unless its footprint is less than that.
constexpr double MaxHalfLength = 4;

/// Large models are a little larger than their footprint tells.
double ScaleBias(const UnitDefinition& unit) {
    // A ModelScale up to 3 changes nothing, 3.3 gives 1.1, and from 3.75 on it stays at 1.25.
    return std::clamp(unit.ModelScale / 3, 1.0, 1.25);
}

/// Narrows `low` to `high` to the part of the ray between two parallel planes.
bool Slab(double start, double direction, double min, double max, double& low, double& high) {
    // Dividing by almost zero is avoided: such a ray runs between the planes all along or not at
    // all, so `low` and `high` stay as they are.
    if (std::fabs(direction) < 1e-12) {
        return start >= min && start <= max;
    }
    const double first = (min - start) / direction;
    const double second = (max - start) / direction;
    // A negative direction meets `max` first, hence the sorting. From 10 with direction -1, planes
    // at 2 and 4 give 8 and 6, so the part is 6 to 8.
    low = std::max(low, std::min(first, second));
    high = std::min(high, std::max(first, second));
    return high >= low;
}

}  // namespace

UnitShape UnitVolume(const UnitDefinition& unit, const WorldPosition& position, double airHeight) {
    const double footprint = unit.Footprint;
    if (unit.IsAir) {
        // An aircraft is centred on its height, not standing on it: position.Y 0 with airHeight 12
        // gives 10.5 to 13.5.
        const double center = std::max(position.Y, airHeight);
        return {center - AirHalfHeight, center + AirHalfHeight,
                std::max(MinAirRadius, AirRadiusPerFootprint * footprint)};
    }
    if (unit.Category == UnitCategory::Vehicle) {
        // A footprint of 4 with ModelScale 3.3 makes a size of 4.4, so a height of 1.98 and a
        // radius of 2.42.
        const double size = footprint * ScaleBias(unit);
        return {position.Y, position.Y + std::clamp(0.45 * size, 1.2, 6.0),
                std::max(MinRadius, VehicleRadiusPerFootprint * size)};
    }
    const double height = unit.WeaponType == WeaponType::Claws ? 1 : std::clamp(1.1 * footprint, 1.6, 5.0);
    return {position.Y, position.Y + height, std::max(MinRadius, InfantryRadiusPerFootprint * footprint)};
}

Box BuildingVolume(const BuildingDefinition& building, const WorldPosition& position, double gridSize) {
    // Half the width, since the box reaches equally far to both sides of the position.
    const double x = building.FootprintX * gridSize * 0.5 * BuildingBodyFraction;
    const double z = building.FootprintZ * gridSize * 0.5 * BuildingBodyFraction;
    // The shorter side decides: 3 by 2 cells of size 2 give 1.8, raised to the least height of 2.
    const double height = std::clamp(std::min(building.FootprintX, building.FootprintZ) * gridSize * 0.45, 2.0, 24.0);
    return {{position.X - x, position.Y, position.Z - z}, {position.X + x, position.Y + height, position.Z + z}};
}

Pass RayToVerticalSegment(const WorldPosition& origin, const WorldPosition& direction, const WorldPosition& foot,
                          double baseY, double topY) {
    // Keeps the bounds of the clamp in order when topY is not above baseY.
    const double height = std::max(1e-6, topY - baseY);
    const double x = foot.X - origin.X;
    const double z = foot.Z - origin.Z;
    const auto heightAt = [&](double along) { return std::clamp(origin.Y + along * direction.Y - baseY, 0.0, height); };
    // Begin at the closest pass seen from above; then let the points on ray and segment seek each other.
    const double flat = direction.X * direction.X + direction.Z * direction.Z;
    // A ray straight up or down has no closest pass seen from above and begins at 0. Nothing
    // behind the origin counts.
    double along = flat > 1e-9 ? std::max(0.0, (x * direction.X + z * direction.Z) / flat) : 0;
    // Each round takes the point of the segment level with the ray and projects it back onto the
    // ray, which is right only for a direction of length 1. From the origin along (0.6, 0.8, 0), a
    // segment at X 6 from 0 to 4 high starts with 10 and settles at 6.8, with a miss of 2.4.
    for (int round = 0; round < 3; ++round) {
        const double y = baseY + heightAt(along) - origin.Y;
        along = std::max(0.0, x * direction.X + y * direction.Y + z * direction.Z);
    }
    const double missX = along * direction.X - x;
    const double missY = along * direction.Y - (baseY + heightAt(along) - origin.Y);
    const double missZ = along * direction.Z - z;
    return {along, std::sqrt(missX * missX + missY * missY + missZ * missZ)};
}

std::optional<double> RayToUnit(const WorldPosition& origin, const WorldPosition& direction, const UnitDefinition& unit,
                                const WorldPosition& position, double heading, double airHeight, double assist) {
    const UnitShape shape = UnitVolume(unit, position, airHeight);
    // The outer two places move in by the radius, so the shape ends near the body's end: footprint
    // 5 with radius 2.75 gives 4 - 2.75 = 1.25. For other units all three places coincide.
    const double toEnd =
        unit.IsGroundVehicle() ? std::max(0.0, std::min(unit.Footprint, MaxHalfLength) - shape.Radius) : 0;
    std::optional<double> nearest;
    for (const double way : {-toEnd, 0.0, toEnd}) {
        const WorldPosition foot{position.X + way * Sin(heading), position.Y, position.Z + way * Cos(heading)};
        const auto [along, miss] = RayToVerticalSegment(origin, direction, foot, shape.BaseY, shape.TopY);
        // The assist widens the target with distance: with radius 1 and assist 0.02 the radius
        // decides up to 50 units, and at 100 a miss of 2 still hits.
        if (along > 0 && miss <= std::max(shape.Radius, along * assist)) {
            nearest = std::min(along, nearest.value_or(along));
        }
    }
    return nearest;
}

std::optional<double> RayBox(const WorldPosition& origin, const WorldPosition& direction, const Box& box) {
    // Starting at 0 rules out a box behind the origin and makes the answer 0 when the ray begins
    // inside.
    double low = 0;
    double high = std::numeric_limits<double>::max();
    const bool isHit = Slab(origin.X, direction.X, box.Low.X, box.High.X, low, high) &&
                       Slab(origin.Y, direction.Y, box.Low.Y, box.High.Y, low, high) &&
                       Slab(origin.Z, direction.Z, box.Low.Z, box.High.Z, low, high);
    return isHit ? std::optional(low) : std::nullopt;
}

}  // namespace Ordovan::Match::AimVolumeConfig
