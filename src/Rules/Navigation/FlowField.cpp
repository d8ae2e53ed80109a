#include "Rules/Navigation/FlowField.h"

namespace Ordovan::Rules {

FlowField::FlowField(const OccupancyGrid& grid, int goalCell, const Hull& hull)
    : width_(grid.GridWidth()),
      height_(grid.GridHeight()),
      goalCell_(goalCell),
      hull_(hull),
      nextCells_(static_cast<std::size_t>(width_) * static_cast<std::size_t>(height_), Unreached),
      reached_{goalCell} {
    nextCells_[static_cast<std::size_t>(goalCell)] = goalCell;
}

void FlowField::Step(const WalkableAreas& areas) {
    const int cell = reached_[next_++];
    const auto reach = [&](bool isOnMap, int neighbour) {
        if (isOnMap && areas.IsWalkable(neighbour) && !Reaches(neighbour)) {
            nextCells_[static_cast<std::size_t>(neighbour)] = cell;
            reached_.push_back(neighbour);
        }
    };
    const int column = cell % width_;
    const int row = cell / width_;
    reach(column + 1 < width_, cell + 1);
    reach(column > 0, cell - 1);
    reach(row + 1 < height_, cell + width_);
    reach(row > 0, cell - width_);
}

}  // namespace Ordovan::Rules
