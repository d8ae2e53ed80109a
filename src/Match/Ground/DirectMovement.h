#pragma once

// Moving in a straight line, without a path.

#include "Match/Ground/SegmentProbe.h"

namespace Ordovan::Match {

/// The whole straight way is free for this hull.
bool CanTraverse(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to, const Hull& hull);

/// Whether `from` is near enough to the goal; height plays no part.
inline bool HasArrived(const WorldPosition& from, const WorldPosition& goal) {
    constexpr double tolerance = 2;
    return GroundDistance(from, goal) <= tolerance;
}

}  // namespace Ordovan::Match
