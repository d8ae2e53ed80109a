/*
 * Describes a block of cells and walks over it. Find does the walking; the other walks hand it a
 * test and use or ignore its answer. Nothing here knows the map's bounds, so a rectangle may reach
 * past them.
 */
#pragma once

#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// A rectangle of cells, named by its lowest corner.
struct CellRectangle {
    int X = 0;
    int Z = 0;
    int Width = 0;
    int Height = 0;

    /// With both of them.
    static constexpr CellRectangle Between(CellCoordinate lowest, CellCoordinate highest) {
        // Both corners count, hence the 1: from (2, 3) to (4, 3) is 3 wide and 1 high.
        return {lowest.X, lowest.Z, highest.X - lowest.X + 1, highest.Z - lowest.Z + 1};
    }

    bool Contains(CellCoordinate cell) const {
        return cell.X >= X && cell.X < X + Width && cell.Z >= Z && cell.Z < Z + Height;
    }

    WorldPosition Centre(double cellSize) const {
        // Dividing by 2.0 keeps the half cell: X 3 and Width 3 with cells of 4 give 18.
        return {(X + Width / 2.0) * cellSize, 0, (Z + Height / 2.0) * cellSize};
    }

    /// With so many more cells on every side.
    constexpr CellRectangle GrownBy(int cells) const {
        return {X - cells, Z - cells, Width + 2 * cells, Height + 2 * cells};
    }

    /// The first cell that `accepts` takes, column by column.
    template <typename Test>
    std::optional<CellCoordinate> Find(const Test& accepts) const {
        for (int x = X; x < X + Width; ++x) {
            for (int z = Z; z < Z + Height; ++z) {
                if (accepts(CellCoordinate{x, z})) {
                    return CellCoordinate{x, z};
                }
            }
        }
        return std::nullopt;
    }

    template <typename Test>
    bool HasAny(const Test& accepts) const {
        return Find(accepts).has_value();
    }

    template <typename Test>
    bool HasOnly(const Test& accepts) const {
        // Looks for a cell that fails, so an empty rectangle passes.
        return !Find([&](CellCoordinate cell) { return !accepts(cell); });
    }

    template <typename Visit>
    void ForEach(const Visit& visit) const {
        Find([&](CellCoordinate cell) {
            visit(cell);
            // False keeps Find going to the last cell.
            return false;
        });
    }

    bool operator==(const CellRectangle&) const = default;
};

}  // namespace Ordovan::Match
