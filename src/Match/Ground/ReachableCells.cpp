#include "Match/Ground/ReachableCells.h"

namespace Ordovan::Match {

std::vector<bool> FindReachable(const OccupancyGrid& grid, const std::vector<CellCoordinate>& starts,
                                const std::function<bool(CellCoordinate cell)>& isOpen) {
    std::vector<bool> reached(grid.CellCount());
    std::vector<CellCoordinate> open;
    const auto reach = [&](CellCoordinate cell) {
        if (isOpen(cell) && !reached[grid.IndexOf(cell)]) {
            reached[grid.IndexOf(cell)] = true;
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

}  // namespace Ordovan::Match
