#pragma once

// Where one kind of body can stand, and which of these cells hang together. It follows every change of the grid at
// once, and looks only at the rows that have changed: a unit that is walled in learns without a search that there is no
// way, and costs no more than a free one.

#include <cstddef>
#include <cstdint>
#include <vector>

#include "Match/Ground/SegmentProbe.h"

namespace Ordovan::Rules {

using namespace Match;

/// Who goes, and what stops them.
struct Passage {
    Hull Body{};
    /// Buildings don't: whoever goes there shoots them down.
    bool LeadsThroughBuildings = false;

    bool operator==(const Passage&) const = default;
};

class WalkableAreas {
public:
    WalkableAreas(const OccupancyGrid& grid, const Passage& passage);

    const Passage& For() const { return passage_; }
    /// Follows the grid. Answers which cells have become walkable since the last time.
    std::vector<int> Update();

    bool IsWalkable(int cell) const { return runAt_[static_cast<std::size_t>(cell)] != Blocked; }
    /// From a cell to one of its eight neighbours. Nobody squeezes past a corner.
    bool CanStep(int cell, int neighbour) const;
    /// A way leads from one to the other, over edges, not corners.
    bool AreJoined(int cell, int other) const;

private:
    static constexpr int Blocked = -1;

    bool HasChanged(int row) const;
    bool CanStand(CellCoordinate cell) const;
    void FindAreas();
    int RootOf(int run) const;
    int AreaOf(int cell) const { return areas_[static_cast<std::size_t>(runAt_[static_cast<std::size_t>(cell)])]; }

    const OccupancyGrid& grid_;
    Passage passage_;
    std::int64_t revision_ = 0;
    /// For each cell, the run that it belongs to: walkable cells of one row, side by side.
    std::vector<int> runAt_;
    /// For each run, the first run of its area.
    std::vector<int> areas_;
};

}  // namespace Ordovan::Rules
