#pragma once

// Where a group can stand together: the free cells around one place that hang together. Nobody ends up on the other
// bank of a river or behind a wall, and two who are crowded out don't get the same cell.

#include <functional>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Rules {

using namespace Match;

class GatheringGround {
public:
    using CellTest = std::function<bool(CellCoordinate cell)>;

    GatheringGround(const OccupancyGrid& grid, const WorldPosition& center, const CellTest& isFree);

    /// False when `place` doesn't belong to this ground.
    bool TryTake(const WorldPosition& place);
    /// The middle of the nearest cell that nobody has taken; the centre when there is none left.
    WorldPosition TakeNearest(const WorldPosition& place);

private:
    struct Spot {
        CellCoordinate Cell;
        bool IsTaken = false;
    };

    const OccupancyGrid& grid_;
    WorldPosition center_;
    std::vector<Spot> spots_;
};

}  // namespace Ordovan::Rules
