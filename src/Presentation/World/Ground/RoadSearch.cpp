/*
 * Finds ways for roads over a grid of open cells with an A* search. Each way found is marked as
 * paved, which makes its cells cheap for later searches, so roads join instead of running side by
 * side. The order of the calls to Find therefore shapes the result.
 */
#include "Presentation/World/Ground/RoadSearch.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <queue>

namespace Ordovan::Presentation {

using Match::CellCoordinate;

namespace {

// Find does not reset its count, so searches of the same object share this.
constexpr int MaxVisited = 200'000;
constexpr float Diagonal = 1.4142135f;
constexpr float EdgeFactor = 4;
constexpr float TurnCost = 0.4f;
/// Where a road is already.
constexpr float PavedFactor = 0.35f;

struct Way {
    int X;
    int Z;
    float Length;
};
constexpr Way Ways[] = {{1, 0, 1},        {0, 1, 1},         {-1, 0, 1},         {0, -1, 1},
                        {1, 1, Diagonal}, {-1, 1, Diagonal}, {-1, -1, Diagonal}, {1, -1, Diagonal}};

/// No way is shorter, even on roads.
float Beeline(int fromX, int fromZ, CellCoordinate to) {
    // Weighted with the lowest price of a cell, so the estimate never exceeds the true cost: 5
    // across and 2 down give 0.35 * 5.83, about 2.04.
    const int x = std::abs(fromX - to.X);
    const int z = std::abs(fromZ - to.Z);
    return PavedFactor * (static_cast<float>(std::min(x, z)) * Diagonal + static_cast<float>(std::abs(x - z)));
}

}  // namespace

RoadSearch::RoadSearch(std::vector<bool> open, int width)
    : open_(std::move(open)),
      edge_(open_.size()),
      paved_(open_.size()),
      width_(width),
      height_(static_cast<int>(open_.size()) / width),
      steps_(open_.size()) {
    for (int z = 0; z < height_; ++z) {
        for (int x = 0; x < width_; ++x) {
            // Next to something closed, corners included. Such cells cost four times as much,
            // which keeps roads away from rocks and banks.
            edge_[static_cast<std::size_t>(z) * width_ + x] =
                std::ranges::any_of(Ways, [&](const Way& way) { return !IsOpen(x + way.X, z + way.Z); });
        }
    }
}

bool RoadSearch::CanStep(int x, int z, int direction) const {
    const Way& way = Ways[direction];
    // A diagonal step needs both cells beside it open, so that no road cuts a corner. For a
    // straight step the extra checks change nothing.
    return IsOpen(x + way.X, z + way.Z) && IsOpen(x + way.X, z) && IsOpen(x, z + way.Z);
}

std::vector<CellCoordinate> RoadSearch::PaveTo(int cell) {
    std::vector<CellCoordinate> way;
    // Runs back from the goal; the start has to have a From below 0 to end it.
    for (; cell >= 0; cell = steps_[cell].From) {
        paved_[cell] = true;
        way.push_back({cell % width_, cell / width_});
    }
    std::ranges::reverse(way);
    return way;
}

std::vector<CellCoordinate> RoadSearch::Find(CellCoordinate from, CellCoordinate to) {
    using Entry = std::pair<float, int>;
    std::priority_queue<Entry, std::vector<Entry>, std::greater<>> waiting;
    // Steps left by earlier searches carry another number and count as new, which saves clearing
    // the whole grid.
    ++search_;
    const int start = from.Z * width_ + from.X;
    const int goal = to.Z * width_ + to.X;
    steps_[start] = {.Search = search_};
    waiting.emplace(Beeline(from.X, from.Z, to), start);
    while (!waiting.empty() && visited_ < MaxVisited) {
        const int cell = waiting.top().second;
        waiting.pop();
        // A cell is queued again whenever a cheaper way to it turns up; the older entries end
        // here.
        if (steps_[cell].Closed) {
            continue;
        }
        steps_[cell].Closed = true;
        ++visited_;
        if (cell == goal) {
            return PaveTo(cell);
        }
        const int x = cell % width_;
        const int z = cell / width_;
        for (std::int8_t direction = 0; direction < std::ssize(Ways); ++direction) {
            if (!CanStep(x, z, direction)) {
                continue;
            }
            const Way& way = Ways[direction];
            const int next = cell + way.Z * width_ + way.X;
            const bool turns = steps_[cell].Direction >= 0 && steps_[cell].Direction != direction;
            // Paved goes before edge, so an existing road stays cheap beside a rock. A diagonal
            // step onto one after a turn costs 1.41 * 0.35 + 0.4, about 0.89.
            const float cost = steps_[cell].Cost +
                               way.Length * (paved_[next]  ? PavedFactor
                                             : edge_[next] ? EdgeFactor
                                                           : 1) +
                               (turns ? TurnCost : 0);
            Step& there = steps_[next];
            if (there.Search != search_ || (!there.Closed && cost < there.Cost)) {
                there = {cost, cell, direction, false, search_};
                waiting.emplace(cost + Beeline(x + way.X, z + way.Z, to), next);
            }
        }
    }
    // No way, or too many cells visited. Nothing has been paved then.
    return {};
}

}  // namespace Ordovan::Presentation
