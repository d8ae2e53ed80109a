#include "Match/Ground/DirectMovement.h"

#include <algorithm>

namespace Ordovan::Match {
namespace {

/// Most ground is open: then nothing beside the way is blocked, and nobody need look closer. Takes in a little more
/// than the body touches, so it may say no where there is room.
bool IsOpenAround(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to, const Hull& hull) {
    constexpr double Slack = 1e-3;
    const double room = hull.Radius + Slack;
    const auto [left, right] = std::minmax(from.X, to.X);
    const auto [front, back] = std::minmax(from.Z, to.Z);
    const auto low = grid.WorldToCell({left - room, 0, front - room});
    const auto high = grid.WorldToCell({right + room, 0, back + room});
    if (!low || !high) {
        return false;
    }
    const double size = grid.GridSize();
    const double slope = back - front > Slack ? (to.X - from.X) / (to.Z - from.Z) : 0;
    for (int z = low->Z; z <= high->Z; ++z) {
        int first = low->X;
        int last = high->X;
        if (slope != 0) {
            // Only as far as the way goes beside this row.
            const double enters = from.X + slope * (std::clamp(z * size - room, front, back) - from.Z);
            const double leaves = from.X + slope * (std::clamp((z + 1) * size + room, front, back) - from.Z);
            first = std::max(first, static_cast<int>((std::min(enters, leaves) - room) / size));
            last = std::min(last, static_cast<int>((std::max(enters, leaves) + room) / size));
        }
        for (int x = first; x <= last; ++x) {
            if (!grid.IsWalkableFor({x, z}, hull.IsVehicle)) {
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

}  // namespace Ordovan::Match
