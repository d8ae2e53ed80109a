#include "Core/Navigation/DirectMovement.h"

namespace Ordovan::Core {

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

}  // namespace Ordovan::Core
