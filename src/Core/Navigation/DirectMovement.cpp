#include "Core/Navigation/DirectMovement.h"

#include <algorithm>

#include "Core/Navigation/SpatialIndex.h"

namespace Ordovan::Core {

namespace {

constexpr double MaxDistance = 1000000;

bool IsDistance(double value) {
    return value >= 0 && value <= MaxDistance;
}

}  // namespace

bool CanTraverse(const OccupancyGrid& grid, const MatchStamp& stamp, const WorldPosition& from, const WorldPosition& to,
                 const Hull& hull) {
    if (!grid.IsValid() || grid.Stamp() != stamp || !hull.IsValidFor(grid)) {
        return false;
    }
    SegmentProbe probe(grid, from, to, hull);
    while (!probe.IsComplete()) {
        probe.Step();
    }
    return probe.IsClear();
}

std::optional<WorldPosition> TryAdvance(const OccupancyGrid& grid, const MatchStamp& stamp, const WorldPosition& from,
                                        const WorldPosition& goal, double distance, const Hull& hull) {
    if (!SpatialBody::ValidPosition(from) || !SpatialBody::ValidPosition(goal) || !IsDistance(distance)) {
        return std::nullopt;
    }
    const double length = GroundDistance(from, goal);
    const double part = length == 0 ? 0 : std::min(1.0, distance / length);
    const WorldPosition next{from.X + (goal.X - from.X) * part, from.Y, from.Z + (goal.Z - from.Z) * part};
    return CanTraverse(grid, stamp, from, next, hull) ? std::optional(next) : std::nullopt;
}

bool HasArrived(const WorldPosition& from, const WorldPosition& goal, double threshold) {
    return SpatialBody::ValidPosition(from) && SpatialBody::ValidPosition(goal) && IsDistance(threshold) &&
           GroundDistance(from, goal) <= threshold;
}

}  // namespace Ordovan::Core
