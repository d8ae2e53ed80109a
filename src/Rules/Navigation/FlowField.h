#pragma once

// The shortest ways of one kind of hull from everywhere to one cell: each cell knows the neighbour to go to next.
// Grown outward from the goal, over edges, not corners, no farther than somebody needs it. All units with that goal
// share it.

#include <cstddef>
#include <vector>

#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {

using namespace Match;

class FlowField {
public:
    FlowField(const OccupancyGrid& grid, int goalCell, const Hull& hull);

    int GoalCell() const { return goalCell_; }
    const Hull& Body() const { return hull_; }
    /// Grows from one more cell. `areas` are those of the same hull, and ready; only a cell that they join to the goal
    /// can still be reached.
    void Step(const WalkableAreas& areas);
    bool Reaches(int cell) const { return nextCells_[static_cast<std::size_t>(cell)] != Unreached; }

    /// The neighbour one step nearer the goal, for a cell that it reaches.
    int NextCell(int cell) const { return nextCells_[static_cast<std::size_t>(cell)]; }

private:
    static constexpr int Unreached = -1;

    int width_;
    int height_;
    int goalCell_;
    Hull hull_;
    std::vector<int> nextCells_;
    /// The cells that the search has reached, in that order.
    std::vector<int> reached_;
    std::size_t next_ = 0;
};

}  // namespace Ordovan::Rules
