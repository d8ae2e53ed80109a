#include "Rules/Navigation/WalkableAreas.h"

#include <algorithm>

namespace Ordovan::Rules {

WalkableAreas::WalkableAreas(const OccupancyGrid& grid, const Hull& hull)
    : grid_(grid),
      hull_(hull),
      links_(static_cast<std::size_t>(grid.GridWidth()) * static_cast<std::size_t>(grid.GridHeight()), Blocked) {}

void WalkableAreas::Step() {
    const int column = next_ % grid_.GridWidth();
    const int row = next_ / grid_.GridWidth();
    if (!probe_) {
        const WorldPosition center = grid_.CellToWorld({column, row}).value();
        probe_.emplace(grid_, center, center, hull_);
    }
    probe_->Step();
    if (!probe_->IsComplete()) {
        return;
    }
    if (probe_->IsClear()) {
        links_[static_cast<std::size_t>(next_)] = next_;
        if (column > 0 && IsWalkable(next_ - 1)) {
            Join(next_, next_ - 1);
        }
        if (row > 0 && IsWalkable(next_ - grid_.GridWidth())) {
            Join(next_, next_ - grid_.GridWidth());
        }
    }
    probe_.reset();
    ++next_;
}

bool WalkableAreas::AreJoined(int cell, int other) const {
    return IsWalkable(cell) && IsWalkable(other) && RootOf(cell) == RootOf(other);
}

void WalkableAreas::Join(int cell, int other) {
    const int root = RootOf(cell);
    const int otherRoot = RootOf(other);
    const int lowest = std::min(root, otherRoot);
    links_[static_cast<std::size_t>(root)] = lowest;
    links_[static_cast<std::size_t>(otherRoot)] = lowest;
    // Shortens the way to the root for the cells that come next.
    links_[static_cast<std::size_t>(cell)] = lowest;
    links_[static_cast<std::size_t>(other)] = lowest;
}

int WalkableAreas::RootOf(int cell) const {
    while (links_[static_cast<std::size_t>(cell)] != cell) {
        cell = links_[static_cast<std::size_t>(cell)];
    }
    return cell;
}

}  // namespace Ordovan::Rules
