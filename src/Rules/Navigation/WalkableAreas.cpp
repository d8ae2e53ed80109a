#include "Rules/Navigation/WalkableAreas.h"

#include <algorithm>
#include <cmath>

#include "Match/Ground/DirectMovement.h"

namespace Ordovan::Rules {

WalkableAreas::WalkableAreas(const OccupancyGrid& grid, const Passage& passage)
    : grid_(grid), passage_(passage), runAt_(grid.CellCount(), Blocked) {
    Update();
}

std::vector<int> WalkableAreas::Update() {
    std::vector<int> opened;
    if (revision_ == grid_.Revision()) {
        return opened;
    }
    bool hasClosed = false;
    for (int row = 0; row < grid_.GridHeight(); ++row) {
        if (!HasChanged(row)) {
            continue;
        }
        for (int column = 0; column < grid_.GridWidth(); ++column) {
            const std::size_t cell = grid_.IndexOf({column, row});
            const bool was = runAt_[cell] != Blocked;
            const bool is = CanStand({column, row});
            if (is == was) {
                continue;
            }
            // Which run it belongs to shows below.
            runAt_[cell] = is ? 0 : Blocked;
            hasClosed |= was;
            if (is) {
                opened.push_back(static_cast<int>(cell));
            }
        }
    }
    revision_ = grid_.Revision();
    if (hasClosed || !opened.empty()) {
        FindAreas();
    }
    return opened;
}

/// In the row itself, or so near that the body touches it.
bool WalkableAreas::HasChanged(int row) const {
    const int reach = static_cast<int>(std::ceil(passage_.Body.Radius / grid_.GridSize()));
    const int last = std::min(row + reach, grid_.GridHeight() - 1);
    for (int near = std::max(row - reach, 0); near <= last; ++near) {
        if (grid_.RevisionOfRow(near) > revision_) {
            return true;
        }
    }
    return false;
}

bool WalkableAreas::CanStand(CellCoordinate cell) const {
    if (passage_.LeadsThroughBuildings) {
        return grid_.IsWalkableBeneathBuildings(cell, passage_.Body.IsVehicle);
    }
    const WorldPosition middle = grid_.CellToWorld(cell).value();
    return CanTraverse(grid_, middle, middle, passage_.Body);
}

void WalkableAreas::FindAreas() {
    areas_.clear();
    for (int row = 0; row < grid_.GridHeight(); ++row) {
        int* const cells = &runAt_[grid_.IndexOf({0, row})];
        const int* const before = row > 0 ? cells - grid_.GridWidth() : nullptr;
        int joined = Blocked;
        for (int column = 0; column < grid_.GridWidth(); ++column) {
            if (cells[column] == Blocked) {
                continue;
            }
            if (column == 0 || cells[column - 1] == Blocked) {
                areas_.push_back(static_cast<int>(areas_.size()));
                joined = Blocked;
            }
            cells[column] = static_cast<int>(areas_.size()) - 1;
            if (before && before[column] != Blocked && before[column] != joined) {
                joined = before[column];
                const int root = RootOf(cells[column]);
                const int other = RootOf(joined);
                areas_[static_cast<std::size_t>(std::max(root, other))] = std::min(root, other);
            }
        }
    }
    // Each leads to an earlier one of its area, which by then knows the first.
    for (int& area : areas_) {
        area = areas_[static_cast<std::size_t>(area)];
    }
}

int WalkableAreas::RootOf(int run) const {
    while (areas_[static_cast<std::size_t>(run)] != run) {
        run = areas_[static_cast<std::size_t>(run)];
    }
    return run;
}

bool WalkableAreas::CanStep(int cell, int neighbour) const {
    const int width = grid_.GridWidth();
    const int sideways = neighbour % width - cell % width;
    return IsWalkable(neighbour) && IsWalkable(cell + sideways) && IsWalkable(neighbour - sideways);
}

bool WalkableAreas::AreJoined(int cell, int other) const {
    return IsWalkable(cell) && IsWalkable(other) && AreaOf(cell) == AreaOf(other);
}

}  // namespace Ordovan::Rules
