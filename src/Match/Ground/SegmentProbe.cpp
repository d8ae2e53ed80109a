#include "Match/Ground/SegmentProbe.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Match {

namespace {

/// Rounding must not lose a cell that is only grazed; one too many to look at does no harm.
constexpr double Slack = 1e-6;

/// The first cell of an axis that something beginning at `low` can touch: an edge belongs to the cells on both sides.
int FirstTouched(double low, double cellSize) {
    return std::max(0, static_cast<int>(std::ceil((low - Slack) / cellSize)) - 1);
}

}  // namespace

bool Hull::IsValidFor(const OccupancyGrid& grid) const {
    return Radius >= 0 && Radius <= std::min(1024.0, 4 * grid.GridSize());
}

SegmentProbe::SegmentProbe(const OccupancyGrid& grid, const WorldPosition& from, const WorldPosition& to,
                           const Hull& hull)
    : grid_(&grid), from_(from), to_(to), hull_(hull) {
    const double lowX = std::min(from.X, to.X) - hull.Radius;
    const double lowZ = std::min(from.Z, to.Z) - hull.Radius;
    const double highX = std::max(from.X, to.X) + hull.Radius;
    const double highZ = std::max(from.Z, to.Z) + hull.Radius;
    if (!from.IsInWorld() || !to.IsInWorld() || !grid.WorldToCell(from) || !grid.WorldToCell(to)) {
        Finish(false);
    } else if (hull.IsAir) {
        Finish(true);
    } else if (lowX < 0 || lowZ < 0 || highX > grid.MapWidth() || highZ > grid.MapHeight()) {
        Finish(false);
    } else {
        EnterRow(FirstTouched(lowZ, grid.GridSize()));
    }
}

void SegmentProbe::Finish(bool clear) {
    complete_ = true;
    clear_ = clear;
}

void SegmentProbe::Step() {
    if (complete_) {
        return;
    }
    if (!grid_->IsWalkableFor({column_, row_}, hull_.IsVehicle)) {
        Finish(false);
        return;
    }
    ++column_;
    if (!TouchesColumn(column_)) {
        EnterRow(row_ + 1);
    }
}

void SegmentProbe::EnterRow(int row) {
    const double size = grid_->GridSize();
    const double radius = hull_.Radius;
    const double end = std::max(from_.Z, to_.Z) + radius + Slack;
    for (row_ = row; row_ < grid_->GridHeight() && row_ * size <= end; ++row_) {
        rowSpan_ = Span{}.Within(from_.Z, to_.Z, row_ * size - radius, (row_ + 1) * size + radius);
        if (rowSpan_.IsEmpty()) {
            continue;
        }
        const double length = to_.X - from_.X;
        const double leftmost = from_.X + length * (length < 0 ? rowSpan_.High : rowSpan_.Low);
        column_ = FirstTouched(leftmost - radius, size);
        while (column_ < grid_->GridWidth() && !TouchesColumn(column_)) {
            ++column_;
        }
        if (column_ < grid_->GridWidth()) {
            return;
        }
    }
    Finish(true);
}

bool SegmentProbe::TouchesColumn(int column) const {
    const double size = grid_->GridSize();
    return column < grid_->GridWidth() &&
           !rowSpan_.Within(from_.X, to_.X, column * size - hull_.Radius, (column + 1) * size + hull_.Radius).IsEmpty();
}

SegmentProbe::Span SegmentProbe::Span::Within(double start, double end, double low, double high) const {
    if (start == end) {
        return low <= start && start <= high ? *this : Span{1, 0};
    }
    const double first = (low - start) / (end - start);
    const double second = (high - start) / (end - start);
    return {std::max(Low, std::min(first, second)), std::min(High, std::max(first, second))};
}

}  // namespace Ordovan::Match
