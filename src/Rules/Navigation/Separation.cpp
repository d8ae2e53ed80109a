/*
 * Works out how a body is pushed away from nearby units on the ground plane. Calculate adds up a
 * push for each neighbour that counts, weaker with distance, and caps the sum. PartingDirection
 * steps in where two bodies coincide and no direction can be measured. Nothing is kept between
 * calls.
 */
#include "Rules/Navigation/Separation.h"

#include <algorithm>
#include <cmath>

#include "Base/Angles.h"
#include "Base/Errors.h"
#include "Base/Trigonometry.h"
#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules::Separation {

namespace {

constexpr double MaxReach = 256;

/// Two bodies on one spot part along a line that only their keys decide, each to its own end.
WorldPosition PartingDirection(const EntityKey& body, const EntityKey& other) {
    // Ordering the keys gives both bodies the same angle, and side turns one of them round. Ids 1
    // and 2 give 137.5 + 95 = 232.5 degrees before the kinds are added.
    const auto [first, second] = std::minmax(body, other);
    const double degrees = static_cast<double>(first.Id % 360) * 137.5 + static_cast<double>(second.Id % 360) * 47.5 +
                           17 * static_cast<int>(first.Kind) + 31 * static_cast<int>(second.Kind);
    const double angle = ToRadians(degrees);
    const double side = body == first ? 1 : -1;
    return {side * Cos(angle), 0, side * Sin(angle)};
}

}  // namespace

WorldPosition Calculate(const SpatialBody& body, const SpatialQuery& nearby, double radius, double maxMagnitude,
                        const std::function<bool(const SpatialBody&)>& ignore) {
    // The negated ranges refuse NaN as well. A truncated query would leave neighbours out of the
    // sum.
    if (nearby.Truncated || !(radius > 0 && radius <= MaxReach) || !(maxMagnitude >= 0 && maxMagnitude <= MaxReach)) {
        throw ArgumentError("Invalid separation inputs or incomplete broadphase.");
    }
    WorldPosition push;
    for (const SpatialBody& other : nearby.Candidates) {
        if (other.Key.Kind != EntityKind::Unit || other.Key == body.Key || other.Key.MatchUid != body.Key.MatchUid ||
            other.IsAir != body.IsAir || (ignore && ignore(other))) {
            continue;
        }
        const double x = body.Position.X - other.Position.X;
        const double z = body.Position.Z - other.Position.Z;
        const double squared = x * x + z * z;
        if (squared < 1e-8) {
            const WorldPosition parting = PartingDirection(body.Key, other.Key);
            push.X += parting.X;
            push.Z += parting.Z;
        } else if (squared < radius * radius) {
            const double distance = std::sqrt(squared);
            // Radius 4 and distance 3 give 0.25; toward the radius it fades to 0.
            const double strength = (radius - distance) / radius;
            push.X += x / distance * strength;
            push.Z += z / distance * strength;
        }
    }
    const double length = GroundVector{push.X, push.Z}.Length();
    // Also keeps a zero length out of the division, since maxMagnitude is at least 0.
    if (length > maxMagnitude) {
        push.X *= maxMagnitude / length;
        push.Z *= maxMagnitude / length;
    }
    return push;
}

}  // namespace Ordovan::Rules::Separation
