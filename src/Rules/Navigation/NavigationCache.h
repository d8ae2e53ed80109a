#pragma once

// What path searches share: the walkable areas of each kind of body, and the fields toward the latest goals. The
// searches that need a field grow it, a step at a time.
//
// A field shows the ground as it was when the field began. What is built later only makes some of its ways wrong: it
// stays until a search comes upon one. Where something has gone since, there may be shorter ways: new searches then
// begin a new field, and those under way go on with theirs. So nobody can hold them up by changing the ground.

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "Rules/Navigation/FlowField.h"
#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {

using namespace Match;

class NavigationCache {
public:
    /// How many maps of each kind are kept. When all fields are in use, further searches wait.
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

    /// The field toward a cell; null while all places are taken by fields in use.
    std::shared_ptr<FlowField> TryField(int goalCell, const Passage& passage, const HarmfulGround& avoided = {}) {
        const auto found = std::ranges::find_if(fields_, [&](const auto& field) {
            return field->GoalCell() == goalCell && field->For() == passage && field->Avoided() == avoided;
        });
        if (found != fields_.end()) {
            std::rotate(found, found + 1, fields_.end());
            return fields_.back();
        }
        std::erase_if(outdated_, [](const auto& field) { return field.expired(); });
        if (fields_.size() + outdated_.size() >= Capacity) {
            const auto unused = std::ranges::find_if(fields_, [](const auto& field) { return field.use_count() == 1; });
            if (unused == fields_.end()) {
                return nullptr;
            }
            fields_.erase(unused);
        }
        ++fieldsBuilt_;
        return fields_.emplace_back(std::make_shared<FlowField>(grid_, Areas(passage), goalCell, avoided));
    }
    /// Nobody else gets this field any more.
    void Retire(const std::shared_ptr<FlowField>& field) {
        if (std::erase(fields_, field) > 0) {
            outdated_.push_back(field);
        }
    }

    /// Follows the grid.
    void Update() {
        if (std::exchange(revisionOfPoison_, grid_.RevisionOfPoison()) != grid_.RevisionOfPoison()) {
            for (const auto& field : std::vector(fields_)) {
                if (field->Avoided().PoisonFor != 0) {
                    Retire(field);
                }
            }
        }
        for (const auto& areas : areas_) {
            const std::vector<int> opened = areas->Update();
            const auto misses = [&](const FlowField& field) {
                return field.For() == areas->For() &&
                       std::ranges::any_of(opened, [&](int cell) { return field.IsBlocked(cell); });
            };
            for (const auto& field : std::vector(fields_)) {
                if (misses(*field)) {
                    Retire(field);
                }
            }
        }
    }
    std::int64_t FieldsBuilt() const { return fieldsBuilt_; }

private:
    const OccupancyGrid& grid_;
    /// Both lists run from the least to the most recently used.
    std::vector<std::unique_ptr<WalkableAreas>> areas_;
    std::vector<std::shared_ptr<FlowField>> fields_;
    /// Retired, and perhaps still in use.
    std::vector<std::weak_ptr<FlowField>> outdated_;
    std::int64_t fieldsBuilt_ = 0;
    std::int64_t revisionOfPoison_ = 0;
};

}  // namespace Ordovan::Rules
