#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "Core/Match/Entity.h"

namespace Ordovan::Core {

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

}  // namespace Ordovan::Core
