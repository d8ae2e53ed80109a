#pragma once

// Where one kind of hull can stand, and which of these cells hang together. Built once for each state of the grid: a
// unit that is walled in then learns at once that there is no way, and costs no more than a free one.

#include <optional>
#include <vector>

#include "Match/Ground/SegmentProbe.h"

namespace Ordovan::Rules {

using namespace Match;

class WalkableAreas {
public:
    WalkableAreas(const OccupancyGrid& grid, const Hull& hull);

    const Hull& Body() const { return hull_; }
    /// Looks at one more cell of the grid.
    void Step();
    bool IsReady() const { return next_ == static_cast<int>(links_.size()); }

    bool IsWalkable(int cell) const { return links_[static_cast<std::size_t>(cell)] != Blocked; }
    /// A way leads from one to the other, over edges, not corners.
    bool AreJoined(int cell, int other) const;

private:
    static constexpr int Blocked = -1;

    void Join(int cell, int other);
    int RootOf(int cell) const;

    const OccupancyGrid& grid_;
    Hull hull_;
    int next_ = 0;
    std::optional<SegmentProbe> probe_;
    /// Each walkable cell leads to a lower one of its area, the lowest to itself.
    std::vector<int> links_;
};

}  // namespace Ordovan::Rules
