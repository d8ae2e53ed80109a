#pragma once

// Moving in a straight line, without a path. None of these throw: what is wrong or stale answers false or nothing.

#include <optional>

#include "Core/Navigation/SegmentProbe.h"

namespace Ordovan::Core {

inline constexpr double DefaultArrivalTolerance = 2.0;

/// The whole straight way is free for this hull.
bool CanTraverse(const OccupancyGrid& grid, const MatchStamp& stamp, const WorldPosition& from, const WorldPosition& to,
                 const Hull& hull);

/// Where a body stands after moving `distance` toward `goal`, at most onto it, at its own height. None when anything
/// is in the way: a blocked step is refused whole.
std::optional<WorldPosition> TryAdvance(const OccupancyGrid& grid, const MatchStamp& stamp, const WorldPosition& from,
                                        const WorldPosition& goal, double distance, const Hull& hull);

/// Height plays no part.
bool HasArrived(const WorldPosition& from, const WorldPosition& goal, double threshold = DefaultArrivalTolerance);

}  // namespace Ordovan::Core
