#pragma once

// Where to break through toward a goal that buildings shut off. It follows the shortest way that there would be without
// any buildings: of all that stand on it, only the last one that the unit can get to counts. What merely stands about
// outside is left alone.

#include <cstdint>
#include <memory>
#include <optional>

#include "Rules/Navigation/NavigationCache.h"

namespace Ordovan::Rules {

using namespace Match;

enum class SearchProgress {
    Working,
    /// Nothing was done: all shared fields are in use by others.
    Waiting,
    Finished
};

struct Breach {
    /// The cell in front of it.
    int Cell = 0;
    std::int64_t Building = 0;
};

class BreachSearch {
public:
    BreachSearch(const OccupancyGrid& grid, NavigationCache& cache, std::int64_t asker, const Hull& body, int startCell,
                 int goalCell)
        : grid_(grid),
          cache_(cache),
          asker_(asker),
          body_(body),
          startCell_(startCell),
          goalCell_(goalCell),
          cell_(startCell) {}

    /// One operation.
    SearchProgress Step();
    /// None when there is no building in the way, but water or rock.
    const std::optional<Breach>& Found() const { return found_; }

private:
    void LookBetween(int cell, int next);

    const OccupancyGrid& grid_;
    NavigationCache& cache_;
    std::int64_t asker_;
    Hull body_;
    int startCell_;
    int goalCell_;
    std::shared_ptr<FlowField> field_;
    int cell_;
    std::optional<Breach> found_;
};

}  // namespace Ordovan::Rules
