/*
 * Turns obstacles and base aprons into open and closed cells, and finds what can be reached over
 * the open ones. Water and solid ground have a mask each, because bridges and aprons take away
 * water but leave solid cells closed. The order of drawing matters: a river drawn after its bridge
 * covers it again.
 */
#include "Rules/Maps/Generation/RasterGrid.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Rules {

namespace {

struct Span {
    int First;
    int Last;
};

/// The cells between two places on one axis. What lies beyond the map counts to its outermost cell.
Span CellsBetween(double low, double high, double cellSize, int count) {
    // A cell touched in part counts whole, a border merely met doesn't: with cells of 10, 20 to 40
    // gives cells 2 and 3, and 25 to 41 gives 2 to 4. The clamp needs a count of at least 1.
    return {std::clamp(static_cast<int>(std::floor(low / cellSize)), 0, count - 1),
            std::clamp(static_cast<int>(std::ceil(high / cellSize)) - 1, 0, count - 1)};
}

template <typename Change>
void ForEachCell(const RasterGrid& grid, double centerX, double centerZ, double sizeX, double sizeZ, double padding,
                 const Change& change) {
    const Span x =
        CellsBetween((centerX - sizeX / 2) - padding, (centerX + sizeX / 2) + padding, grid.CellSize(), grid.Width());
    const Span z =
        CellsBetween((centerZ - sizeZ / 2) - padding, (centerZ + sizeZ / 2) + padding, grid.CellSize(), grid.Height());
    for (int cellZ = z.First; cellZ <= z.Last; ++cellZ) {
        for (int cellX = x.First; cellX <= x.Last; ++cellX) {
            change(CellCoordinate{cellX, cellZ});
        }
    }
}

}  // namespace

CellMask RasterGrid::ReachableFrom(CellCoordinate start) const {
    CellMask reached(Width(), Height());
    SpreadFrom(
        start, reached, [this](CellCoordinate cell) { return IsOpen(cell); }, [](CellCoordinate) { return true; });
    return reached;
}

void RasterGrid::Draw(const ObstacleGeometry& obstacle) {
    ForEachCell(*this, obstacle.CenterX, obstacle.CenterZ, obstacle.SizeX, obstacle.SizeZ, obstacle.ClearancePadding,
                [&](CellCoordinate cell) {
                    // The kind is asked first: a river becomes water and a bridge removes it,
                    // whatever BlocksNavigation says. Only other kinds can become solid.
                    if (obstacle.Kind == ObstacleKind::River) {
                        water_.Add(cell);
                    } else if (obstacle.Kind == ObstacleKind::Bridge) {
                        water_.Remove(cell);
                    } else if (obstacle.BlocksNavigation) {
                        solid_.Add(cell);
                    }
                });
}

void RasterGrid::DrawApron(const BaseSite& site) {
    ForEachCell(*this, site.Position.X, site.Position.Z, site.ApronSize, site.ApronSize, 0,
                [&](CellCoordinate cell) { water_.Remove(cell); });
}

}  // namespace Ordovan::Rules
