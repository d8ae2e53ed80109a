#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// Some of the cells of a grid. Cells outside the grid are never among them.
class CellMask {
public:
    CellMask(int width, int height)
        : width_(width), height_(height), has_(static_cast<std::size_t>(width) * static_cast<std::size_t>(height)) {}

    int Width() const { return width_; }
    int Height() const { return height_; }
    bool IsInside(CellCoordinate cell) const {
        return cell.X >= 0 && cell.Z >= 0 && cell.X < width_ && cell.Z < height_;
    }

    bool Has(CellCoordinate cell) const { return IsInside(cell) && has_[Index(cell)] != 0; }
    /// Adds the cell. False when nothing changed.
    bool Add(CellCoordinate cell) { return IsInside(cell) && std::exchange(has_[Index(cell)], 1) == 0; }
    bool Remove(CellCoordinate cell) { return IsInside(cell) && std::exchange(has_[Index(cell)], 0) != 0; }

private:
    std::size_t Index(CellCoordinate cell) const {
        return static_cast<std::size_t>(cell.Z) * static_cast<std::size_t>(width_) + static_cast<std::size_t>(cell.X);
    }

    int width_;
    int height_;
    std::vector<std::uint8_t> has_;
};

/// Visits cells outward from `start`, each once and only where `mayEnter` allows, until `visit` answers false. The
/// order decides where crystal lies: from every cell first to +x, then -x, +z, -z.
template <typename MayEnter, typename Visit>
void SpreadFrom(CellCoordinate start, CellMask& seen, const MayEnter& mayEnter, const Visit& visit) {
    std::vector<CellCoordinate> found;
    const auto enter = [&](CellCoordinate cell) {
        if (mayEnter(cell) && seen.Add(cell)) {
            found.push_back(cell);
        }
    };
    enter(start);
    for (std::size_t next = 0; next < found.size(); ++next) {
        const CellCoordinate cell = found[next];
        if (!visit(cell)) {
            return;
        }
        enter({cell.X + 1, cell.Z});
        enter({cell.X - 1, cell.Z});
        enter({cell.X, cell.Z + 1});
        enter({cell.X, cell.Z - 1});
    }
}

}  // namespace Ordovan::Match
