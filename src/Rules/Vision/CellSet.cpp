#include "Rules/Vision/CellSet.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

namespace Ordovan::Rules {

namespace {

/// For each radius, how many rows a disc reaches up and down in the columns 0, 1, 2... away from its centre.
using Disc = std::array<int, CellSet::MaxRadius + 1>;

const Disc& DiscOf(int radius) {
    static const auto discs = [] {
        std::array<Disc, CellSet::MaxRadius + 1> all{};
        for (int r = 0; r <= CellSet::MaxRadius; ++r) {
            for (int column = 0; column <= r; ++column) {
                int& reach = all[static_cast<std::size_t>(r)][static_cast<std::size_t>(column)];
                while (column * column + (reach + 1) * (reach + 1) <= r * r) {
                    ++reach;
                }
            }
        }
        return all;
    }();
    return discs[static_cast<std::size_t>(radius)];
}

}  // namespace

CellSet::CellSet(int gridWidth, int gridHeight)
    : width_(gridWidth),
      height_(gridHeight),
      wordsPerColumn_((static_cast<std::size_t>(gridHeight) + 63) / 64),
      columns_(static_cast<std::size_t>(gridWidth) * wordsPerColumn_) {}

void CellSet::AddDisc(int centerX, int centerZ, int radius) {
    const Disc& disc = DiscOf(radius);
    for (int x = std::max(0, centerX - radius); x <= std::min(width_ - 1, centerX + radius); ++x) {
        const int reach = disc[static_cast<std::size_t>(std::abs(x - centerX))];
        const int first = std::max(0, centerZ - reach);
        const int last = std::min(height_ - 1, centerZ + reach);
        for (int word = first / 64; word <= last / 64; ++word) {
            const int from = std::max(first - word * 64, 0);
            const int to = std::min(last - word * 64, 63);
            AddBits(x, static_cast<std::size_t>(word), (~std::uint64_t{0} >> (63 - (to - from))) << from);
        }
    }
}

void CellSet::AddBits(int cellX, std::size_t wordInColumn, std::uint64_t bits) {
    std::uint64_t& word = columns_[static_cast<std::size_t>(cellX) * wordsPerColumn_ + wordInColumn];
    std::uint64_t added = bits & ~word;
    word |= bits;
    for (; added != 0; added &= added - 1) {
        cells_.push_back(cellX + (static_cast<int>(wordInColumn) * 64 + std::countr_zero(added)) * width_);
    }
}

void CellSet::Add(const CellSet& other) {
    for (const int cell : other.cells_) {
        const int row = cell / width_;
        AddBits(cell % width_, static_cast<std::size_t>(row) / 64, std::uint64_t{1} << (row % 64));
    }
}

void CellSet::Clear() {
    std::fill(columns_.begin(), columns_.end(), 0);
    cells_.clear();
}

}  // namespace Ordovan::Rules
