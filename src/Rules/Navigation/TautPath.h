#pragma once

// A path that was found cell by cell, pulled taut: of its corners, only those stay that the unit must go around.
//
//     TautPath path(grid, body, unit.Position);
//     for (const int cell : way) path.Extend(CenterOf(cell));
//     path.End(goal);
//     while (!path.Step()) {}
//     Follow(path.TakeWaypoints());

#include <cstddef>
#include <optional>
#include <utility>
#include <vector>

#include "Match/Ground/SegmentProbe.h"

namespace Ordovan::Rules {

using namespace Match;

class TautPath {
public:
    /// `body` avoids what the path leads around: else it would be pulled across that.
    TautPath(const OccupancyGrid& grid, const Hull& body, const WorldPosition& from)
        : grid_(&grid), body_(body), last_(from), anchor_(from) {}

    /// Adds a point; of those before it, only the ones where the path turns are kept.
    void Extend(const WorldPosition& point);
    void End(const WorldPosition& goal);

    /// One operation. True once the path is as taut as it gets.
    bool Step();
    std::vector<WorldPosition> TakeWaypoints() { return std::move(waypoints_); }

private:
    const OccupancyGrid* grid_;
    Hull body_;
    WorldPosition last_;
    std::vector<WorldPosition> corners_;
    /// The last corner that stays, from which the next ones are looked for in a straight line.
    WorldPosition anchor_;
    std::size_t nextCorner_ = 0;
    std::optional<SegmentProbe> probe_;
    int steps_ = 0;
    std::vector<WorldPosition> waypoints_;
};

}  // namespace Ordovan::Rules
