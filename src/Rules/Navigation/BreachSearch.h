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

class BreachSearch {
public:
    BreachSearch(NavigationCache& cache, std::int64_t asker, const Hull& body, int startCell, int goalCell)
        : cache_(cache), asker_(asker), body_(body), startCell_(startCell), goalCell_(goalCell), cell_(startCell) {}

    /// One operation.
    SearchProgress Step();
    /// The cell in front of the building; none when water or rock is in the way.
    const std::optional<int>& Found() const { return found_; }

private:
    NavigationCache& cache_;
    std::int64_t asker_;
    Hull body_;
    int startCell_;
    int goalCell_;
    std::shared_ptr<FlowField> field_;
    int cell_;
    std::optional<int> found_;
};

}  // namespace Ordovan::Rules
