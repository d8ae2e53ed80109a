#pragma once

// Whether a body can go in a straight line. One test decides it everywhere: the square around the body is swept along
// the segment, and every cell that the sweep touches must be walkable.

#include "Match/Entities/Entity.h"
#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Match {

/// How wide a moving body is and what stops it: aircraft nothing, vehicles also wrecks.
struct Hull {
    double Radius = 1;
    bool IsAir = false;
    bool IsVehicle = false;

    /// Fits through this grid's cells at all.
    bool IsValidFor(const OccupancyGrid& grid) const;
    bool operator==(const Hull&) const = default;
};

/// The test taken in small steps, for path finding: one touched cell each, without allocation.
class SegmentProbe {
public:
    /// Already complete when the answer needs no cell: for aircraft, or where the hull would leave the map.
    SegmentProbe(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to, const Hull& hull);

    void Step();
    bool IsComplete() const { return complete_; }
    /// Nothing stood in the way; counts once the probe is complete.
    bool IsClear() const { return clear_; }

private:
    /// The part of the segment, from 0 to 1, that lies in a strip of the map.
    struct Span {
        double Low = 0;
        double High = 1;

        bool IsEmpty() const { return High < Low; }
        /// What of it lies between `low` and `high`, for a segment that runs from `start` to `end` on that axis.
        Span Within(double start, double end, double low, double high) const;
    };

    void Finish(bool clear);
    /// Goes to the first touched cell of `row`, or of the next row that has one.
    void EnterRow(int row);
    bool TouchesColumn(int column) const;

    const OccupancyGrid* grid_;
    WorldPosition from_;
    WorldPosition to_;
    Hull hull_;
    int column_ = 0;
    int row_ = 0;
    Span rowSpan_;
    bool complete_ = false;
    bool clear_ = true;
};

}  // namespace Ordovan::Match
