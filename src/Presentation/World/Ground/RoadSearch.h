#pragma once

#include <cstdint>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Presentation {

/// Finds ways for roads over open cells: they keep off rocks and shores, and don't like to turn, and they
/// follow roads that are there already. One search may follow another until the work of a whole map is used up.
class RoadSearch {
public:
    /// Rows of `width`.
    RoadSearch(std::vector<bool> open, int width);

    bool IsOpen(int x, int z) const {
        return x >= 0 && z >= 0 && x < width_ && z < height_ && open_[static_cast<std::size_t>(z) * width_ + x];
    }
    /// Whether something closed lies beside an open cell.
    bool IsEdge(int x, int z) const { return edge_[static_cast<std::size_t>(z) * width_ + x]; }
    /// The cells from start to goal; empty when there is no way.
    std::vector<Match::CellCoordinate> Find(Match::CellCoordinate from, Match::CellCoordinate to);

private:
    struct Step {
        float Cost = 0;
        int From = -1;
        std::int8_t Direction = -1;
        bool Closed = false;
        /// The search that came here last.
        int Search = 0;
    };

    bool CanStep(int x, int z, int direction) const;
    std::vector<Match::CellCoordinate> PaveTo(int cell);

    std::vector<bool> open_;
    std::vector<bool> edge_;
    std::vector<bool> paved_;
    int width_;
    int height_;
    std::vector<Step> steps_;
    int search_ = 0;
    int visited_ = 0;
};

}  // namespace Ordovan::Presentation
