#pragma once

// The ground of a map in the making, cell by cell: where one can walk, and what can be reached from where.

#include "Match/Map/CellMask.h"
#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Rules {

using namespace Match;

class RasterGrid {
public:
    RasterGrid(int width, int height, double cellSize)
        : cellSize_(cellSize), water_(width, height), solid_(width, height) {}

    int Width() const { return water_.Width(); }
    int Height() const { return water_.Height(); }
    double CellSize() const { return cellSize_; }

    /// Neither water nor solid; false outside the grid.
    bool IsOpen(CellCoordinate cell) const { return water_.IsInside(cell) && !water_.Has(cell) && !solid_.Has(cell); }
    /// All cells that can be reached from `start`; none when `start` itself is not open.
    CellMask ReachableFrom(CellCoordinate start) const;

    void Draw(const ObstacleGeometry& obstacle);
    /// Drains the ground around a base.
    void DrawApron(const BaseSite& site);

private:
    double cellSize_;
    CellMask water_;
    CellMask solid_;
};

}  // namespace Ordovan::Rules
