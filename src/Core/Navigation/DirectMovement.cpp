/*
 * Tells whether a hull can go straight from one point to another. A cheap look at the few cells
 * around the way comes first and can only say yes. Whatever it leaves undecided goes to a
 * SegmentProbe, which is stepped until it is complete and then gives the answer.
 */
#include "Core/Navigation/DirectMovement.h"

#include <algorithm>

namespace Ordovan::Core {
namespace {

/// Steps are short and most ground is open: then nothing around the way is blocked, and nobody need look closer.
bool IsOpenAround(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to, const Hull& hull) {
    constexpr double Slack = 1e-3;
    constexpr int MostCells = 4;
    const double room = hull.Radius + Slack;
    const auto low = grid.WorldToCell(std::min(from.X, to.X) - room, std::min(from.Z, to.Z) - room);
    const auto high = grid.WorldToCell(std::max(from.X, to.X) + room, std::max(from.Z, to.Z) + room);
    // Not a verdict, only a reason to probe. Columns 5 to 8 are four cells and still pass, 5 to 9
    // are five and don't.
    if (!low || !high || high->X - low->X >= MostCells || high->Z - low->Z >= MostCells) {
        return false;
    }
    for (int z = low->Z; z <= high->Z; ++z) {
        for (int x = low->X; x <= high->X; ++x) {
            if (!grid.IsWalkableFor(x, z, hull.IsVehicle)) {
                return false;
            }
        }
    }
    return true;
}

}  // namespace

bool CanTraverse(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to, const Hull& hull) {
    if (IsOpenAround(grid, from, to, hull)) {
        return true;
    }
    SegmentProbe probe(grid, from, to, hull);
    while (!probe.IsComplete()) {
        probe.Step();
    }
    return probe.IsClear();
}

}  // namespace Ordovan::Core
