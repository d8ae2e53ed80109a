#pragma once

// What path searches share: the walkable areas of each kind of body, and the fields toward the latest goals. The
// searches that need a field grow it, a step at a time.
//
// A field shows the ground as it was when the field began. What is built later only makes some of its ways wrong: it
// stays until a search comes upon one. Where something has gone since, there may be shorter ways: new searches then
// begin a new field, and those under way go on with theirs. So nobody can hold them up by changing the ground.
//
// Each player has fields of their own: an army that is sent to and fro takes up all of its player's, and nobody else's.

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "Rules/Navigation/FlowField.h"
#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {

using namespace Match;

class NavigationCache {
public:
    /// How many areas are kept, and how many fields for each player. When all of these are in use, further searches
    /// wait.
    static constexpr std::size_t Capacity = 6;

    explicit NavigationCache(const OccupancyGrid& grid) : grid_(grid) {}

    /// The areas as they are now; good until somebody asks for others.
    const WalkableAreas& Areas(const Passage& passage) {
        const auto found = std::ranges::find_if(areas_, [&](const auto& areas) { return areas->For() == passage; });
        if (found != areas_.end()) {
            std::rotate(found, found + 1, areas_.end());
            return *areas_.back();
        }
        if (areas_.size() == Capacity) {
            areas_.erase(areas_.begin());
        }
        return *areas_.emplace_back(std::make_unique<WalkableAreas>(grid_, passage));
    }

    /// The field toward a cell; null while all of the asker's places are taken by fields in use.
    std::shared_ptr<FlowField> TryField(std::int64_t asker, int goalCell, const Passage& passage) {
        auto& [fields, outdated] = fields_[asker];
        const auto found = std::ranges::find_if(
            fields, [&](const auto& field) { return field->GoalCell() == goalCell && field->For() == passage; });
        if (found != fields.end()) {
            std::rotate(found, found + 1, fields.end());
            return fields.back();
        }
        std::erase_if(outdated, [](const auto& field) { return field.expired(); });
        if (fields.size() + outdated.size() >= Capacity) {
            const auto unused = std::ranges::find_if(fields, [](const auto& field) { return field.use_count() == 1; });
            if (unused == fields.end()) {
                return nullptr;
            }
            fields.erase(unused);
        }
        ++fieldsBuilt_;
        return fields.emplace_back(std::make_shared<FlowField>(grid_, Areas(passage), goalCell));
    }
    /// Nobody else gets this field any more.
    void Retire(const std::shared_ptr<FlowField>& field) {
        RetireIf([&](const FlowField& other) { return &other == field.get(); });
    }

    /// Follows the grid.
    void Update() {
        for (const auto& areas : areas_) {
            const std::vector<int> opened = areas->Update();
            RetireIf([&](const FlowField& field) {
                return field.For() == areas->For() &&
                       std::ranges::any_of(opened, [&](int cell) { return field.IsBlocked(cell); });
            });
        }
    }
    std::int64_t FieldsBuilt() const { return fieldsBuilt_; }

private:
    struct Fields {
        /// From the least to the most recently used.
        std::vector<std::shared_ptr<FlowField>> Latest;
        /// Retired, and perhaps still in use.
        std::vector<std::weak_ptr<FlowField>> Outdated;
    };

    template <typename IsOver>
    void RetireIf(IsOver isOver) {
        for (auto& [asker, fields] : fields_) {
            std::erase_if(fields.Latest, [&](const auto& field) {
                const bool retires = isOver(*field);
                if (retires) {
                    fields.Outdated.push_back(field);
                }
                return retires;
            });
        }
    }

    const OccupancyGrid& grid_;
    /// From the least to the most recently used.
    std::vector<std::unique_ptr<WalkableAreas>> areas_;
    /// By who asks.
    std::map<std::int64_t, Fields> fields_;
    std::int64_t fieldsBuilt_ = 0;
};

}  // namespace Ordovan::Rules
