/*
 * Keeps either a list of units or one building selected: selecting one kind drops the other. Units
 * enter the list through SelectUnit alone, which keeps it within its limit and free of duplicates.
 * Groups are copies, so later changes to the selection don't reach them.
 */
#include "Input/SelectionState.h"

#include <algorithm>

namespace Ordovan::Input {

void SelectionState::Clear() {
    units_.clear();
    building_.reset();
}

void SelectionState::SelectBuilding(const Match::EntityKey& building) {
    Clear();
    building_ = building;
}

bool SelectionState::SelectUnit(const Match::EntityKey& unit, bool additive) {
    if (!additive) {
        Clear();
    }
    building_.reset();
    if (units_.size() >= Match::CoreLimits::MaxSelection || std::ranges::find(units_, unit) != units_.end()) {
        return false;
    }
    units_.push_back(unit);
    return true;
}

void SelectionState::SelectUnits(const std::vector<Match::EntityKey>& units, bool additive) {
    if (!additive) {
        Clear();
    }
    // SelectUnit does this too, but not for an empty list, which must let go of the building as
    // well.
    building_.reset();
    for (const Match::EntityKey& unit : units) {
        SelectUnit(unit, true);
    }
}

void SelectionState::Reconcile(const KeyTest& isOwnAndAlive) {
    std::erase_if(units_, [&](const Match::EntityKey& unit) { return !isOwnAndAlive(unit); });
    if (building_ && !isOwnAndAlive(*building_)) {
        building_.reset();
    }
}

bool SelectionState::SaveGroup(int slot) {
    if (!IsSlot(slot)) {
        return false;
    }
    // An empty selection or a building saves an empty group, which HasGroup still counts as saved.
    groups_[slot - 1] = units_;
    return true;
}

const std::vector<Match::EntityKey>& SelectionState::Group(int slot) const {
    static const std::vector<Match::EntityKey> none;
    return HasGroup(slot) ? *groups_[slot - 1] : none;
}

bool SelectionState::HasGroup(int slot) const {
    return IsSlot(slot) && groups_[slot - 1].has_value();
}

}  // namespace Ordovan::Input
