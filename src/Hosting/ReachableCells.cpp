/*
 * Flood fill from the start cells, with a stack of cells whose four neighbours are still to be
 * tried. The result has one flag per cell, row by row.
 */
#include "Hosting/ReachableCells.h"

namespace Ordovan::Hosting {

std::vector<bool> FindReachable(const OccupancyGrid& grid, const std::vector<CellCoordinate>& starts,
                                const std::function<bool(CellCoordinate cell)>& isOpen) {
    const auto width = static_cast<std::size_t>(grid.GridWidth());
    std::vector<bool> reached(width * static_cast<std::size_t>(grid.GridHeight()));
    std::vector<CellCoordinate> open;
    const auto reach = [&](CellCoordinate cell) {
        const std::size_t index = static_cast<std::size_t>(cell.Z) * width + static_cast<std::size_t>(cell.X);
        // isOpen must refuse cells beside the map, and is asked before the index is used: at width
        // 10, X = 10 in row 0 would give index 10, the first cell of row 1. Marking on push lets
        // each cell onto the stack only once.
        if (isOpen(cell) && !reached[index]) {
            reached[index] = true;
            open.push_back(cell);
        }
    };
    for (const CellCoordinate start : starts) {
        reach(start);
    }
    while (!open.empty()) {
        const CellCoordinate cell = open.back();
        open.pop_back();
        reach({cell.X + 1, cell.Z});
        reach({cell.X - 1, cell.Z});
        reach({cell.X, cell.Z + 1});
        reach({cell.X, cell.Z - 1});
    }
    return reached;
}

}  // namespace Ordovan::Hosting
