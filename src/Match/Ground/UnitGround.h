#pragma once

// Where units can stand, and where one ends up that is sent to a place where it can't.

#include <functional>
#include <utility>

#include "Definitions/UnitDefinitions.h"
#include "Match/Ground/SegmentProbe.h"

namespace Ordovan::Match {

class UnitGround {
public:
    /// Cells around a blocked goal in which a free one is looked for.
    static constexpr int SanitizeSearchRadius = 8;

    using WayTest = std::function<bool(const WorldPosition& from, const WorldPosition& to, const Hull& hull)>;
    using PlaceTest = std::function<bool(const WorldPosition& place)>;

    /// `isWay` is false where no way leads from one place to the other.
    explicit UnitGround(
        const OccupancyGrid& grid,
        WayTest isWay = [](const WorldPosition&, const WorldPosition&, const Hull&) { return true; })
        : grid_(grid), isWay_(std::move(isWay)) {}

    static Hull HullOf(const UnitDefinition& unit);

    const OccupancyGrid& Grid() const { return grid_; }
    /// A unit of that size gets from one to the other in a straight line.
    bool IsClear(const WorldPosition& from, const WorldPosition& to, const Hull& hull) const;
    /// Such a unit gets there, if only in a roundabout way.
    bool IsWay(const WorldPosition& from, const WorldPosition& to, const Hull& hull) const {
        return isWay_(from, to, hull);
    }
    bool SameCell(const WorldPosition& a, const WorldPosition& b) const;

    /// The nearest place that lies at least 1 within the map.
    WorldPosition ClampToMap(const WorldPosition& place) const;
    /// Where a unit goes that is sent to `place`: there, or a little away from a wall, or to the nearest free cell
    /// as far as it leads toward it.
    WorldPosition Sanitize(const WorldPosition& place, const Hull& hull) const { return Sanitize(place, hull, place); }
    /// The same, but of several free cells the one nearest to `from`: the near side of a building, unless that is shut
    /// off. Where `isNearEnough` holds, if anywhere.
    WorldPosition Sanitize(
        const WorldPosition& place, const Hull& hull, const WorldPosition& from,
        const PlaceTest& isNearEnough = [](const WorldPosition&) { return true; }) const;

private:
    /// The cell under it is free; always for aircraft.
    bool CanStand(const WorldPosition& place, const Hull& hull) const;

    const OccupancyGrid& grid_;
    WayTest isWay_;
};

}  // namespace Ordovan::Match
