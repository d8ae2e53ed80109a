#pragma once

// The map cells that a team sees or has seen. Kept twice: as bits, column by column, so that a circle of sight is a
// few words a column, and as a list in the order in which the cells came.

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Ordovan::Rules {

class CellSet {
public:
    static constexpr int MaxRadius = 48;

    CellSet(int gridWidth, int gridHeight);

    /// Everything within `radius` cells of a cell on the map; the parts off the map fall away.
    void AddDisc(int centerX, int centerZ, int radius);
    void Add(const CellSet& other);
    void Clear();

    /// The cell must be on the map.
    bool Contains(int cellX, int cellZ) const {
        return (columns_[WordOf(cellX, cellZ)] >> (static_cast<unsigned>(cellZ) % 64) & 1) != 0;
    }
    /// The cells of the set, as indexes x + z * gridWidth.
    const std::vector<int>& Cells() const { return cells_; }
    bool HasSameCells(const CellSet& other) const { return columns_ == other.columns_; }

private:
    std::size_t WordOf(int cellX, int cellZ) const {
        return static_cast<std::size_t>(cellX) * wordsPerColumn_ + static_cast<std::size_t>(cellZ) / 64;
    }
    /// Adds those cells of one word of a column that are new.
    void AddBits(int cellX, std::size_t wordInColumn, std::uint64_t bits);

    int width_;
    int height_;
    std::size_t wordsPerColumn_;
    std::vector<std::uint64_t> columns_;
    std::vector<int> cells_;
};

}  // namespace Ordovan::Rules
