#include "Core/Navigation/DirectMovement.h"

namespace Ordovan::Core {

bool CanTraverse(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to, const Hull& hull) {
    SegmentProbe probe(grid, from, to, hull);
    while (!probe.IsComplete()) {
        probe.Step();
    }
    return probe.IsClear();
}

}  // namespace Ordovan::Core
