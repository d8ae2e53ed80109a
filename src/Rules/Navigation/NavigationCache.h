#pragma once

// What path searches share while the grid stays as it is: the areas of each kind of hull, and the fields toward the
// latest goals. Both are built by the searches that need them, a step at a time.

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "Rules/Navigation/FlowField.h"
#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {

using namespace Match;

class NavigationCache {
public:
    /// How many maps of each kind are kept. When all of them are in use, further searches wait.
    static constexpr std::size_t Capacity = 6;

    explicit NavigationCache(const OccupancyGrid& grid) : grid_(grid) {}

    /// The walkable areas for a hull; null while all places are taken by maps in use.
    std::shared_ptr<WalkableAreas> TryAreas(const Hull& hull) {
        return TryFind(
            areas_, [&](const WalkableAreas& areas) { return areas.Body() == hull; },
            [&] { return std::make_shared<WalkableAreas>(grid_, hull); });
    }
    /// The field toward a cell for the hull of `areas`, which are ready.
    std::shared_ptr<FlowField> TryField(int goalCell, const WalkableAreas& areas) {
        return TryFind(
            fields_,
            [&](const FlowField& field) { return field.GoalCell() == goalCell && field.Body() == areas.Body(); },
            [&] {
                ++fieldsBuilt_;
                return std::make_shared<FlowField>(grid_, areas, goalCell);
            });
    }
    /// The walkable areas for a hull; null until a search has needed them and has finished them.
    const WalkableAreas* FindReadyAreas(const Hull& hull) const {
        const auto found =
            std::ranges::find_if(areas_, [&](const auto& areas) { return areas->Body() == hull && areas->IsReady(); });
        return found != areas_.end() ? found->get() : nullptr;
    }
    void Clear() {
        areas_.clear();
        fields_.clear();
    }
    std::int64_t FieldsBuilt() const { return fieldsBuilt_; }

private:
    /// The lists run from the least to the most recently used. Only the list itself holds what is not in use.
    template <typename Thing, typename Matches, typename Make>
    static std::shared_ptr<Thing> TryFind(std::vector<std::shared_ptr<Thing>>& things, const Matches& matches,
                                          const Make& make) {
        const auto found =
            std::find_if(things.begin(), things.end(), [&](const auto& thing) { return matches(*thing); });
        if (found != things.end()) {
            std::rotate(found, found + 1, things.end());
            return things.back();
        }
        if (things.size() == Capacity) {
            const auto unused =
                std::find_if(things.begin(), things.end(), [](const auto& thing) { return thing.use_count() == 1; });
            if (unused == things.end()) {
                return nullptr;
            }
            things.erase(unused);
        }
        return things.emplace_back(make());
    }

    const OccupancyGrid& grid_;
    std::vector<std::shared_ptr<WalkableAreas>> areas_;
    std::vector<std::shared_ptr<FlowField>> fields_;
    std::int64_t fieldsBuilt_ = 0;
};

}  // namespace Ordovan::Rules
