#include "Rules/Orders/Marching/GatheringGround.h"

#include <algorithm>
#include <array>

namespace Ordovan::Rules {
namespace {

/// Holds the largest group with room to choose.
constexpr std::size_t MaxSpots = 160;
constexpr std::array<CellCoordinate, 4> Sides{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};

}  // namespace

GatheringGround::GatheringGround(const OccupancyGrid& grid, const WorldPosition& center, const CellTest& isFree)
    : grid_(grid), center_(center) {
    const auto reach = [&](CellCoordinate cell) {
        if (isFree(cell) && std::ranges::find(spots_, cell, &Spot::Cell) == spots_.end()) {
            spots_.push_back({cell});
        }
    };
    if (const auto first = grid_.WorldToCell(center)) {
        reach(*first);
    }
    for (std::size_t next = 0; next < spots_.size() && spots_.size() < MaxSpots; ++next) {
        const CellCoordinate cell = spots_[next].Cell;
        for (const CellCoordinate side : Sides) {
            reach({cell.X + side.X, cell.Z + side.Z});
        }
    }
}

bool GatheringGround::TryTake(const WorldPosition& place) {
    const auto cell = grid_.WorldToCell(place);
    const auto spot = cell ? std::ranges::find(spots_, *cell, &Spot::Cell) : spots_.end();
    if (spot == spots_.end()) {
        return false;
    }
    spot->IsTaken = true;
    return true;
}

WorldPosition GatheringGround::TakeNearest(const WorldPosition& place) {
    const auto middleOf = [&](const Spot& spot) {
        WorldPosition middle = grid_.CellToWorld(spot.Cell).value();
        middle.Y = place.Y;
        return middle;
    };
    Spot* nearest = nullptr;
    for (Spot& spot : spots_) {
        if (!spot.IsTaken &&
            (!nearest || GroundDistance(middleOf(spot), place) < GroundDistance(middleOf(*nearest), place))) {
            nearest = &spot;
        }
    }
    if (!nearest) {
        return center_;
    }
    nearest->IsTaken = true;
    return middleOf(*nearest);
}

}  // namespace Ordovan::Rules
