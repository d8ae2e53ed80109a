#pragma once

// What the player has selected: up to 30 units, or one building, and the nine control groups. It holds keys only;
// whether a key still names something alive is for the caller to say.

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Input {

class SelectionState {
public:
    static constexpr int MaxControlGroups = 9;
    using KeyTest = std::function<bool(const Match::EntityKey&)>;

    /// In the order in which they were selected, each once.
    const std::vector<Match::EntityKey>& SelectedUnits() const { return units_; }
    const std::optional<Match::EntityKey>& SelectedBuilding() const { return building_; }

    bool IsEmpty() const { return units_.empty() && !building_; }
    /// The control groups stay.
    void Clear();
    void SelectBuilding(const Match::EntityKey& building);
    /// False when it is selected already or no more fit.
    bool SelectUnit(const Match::EntityKey& unit, bool additive);
    void SelectUnits(const std::vector<Match::EntityKey>& units, bool additive);
    /// Lets go of everything that fails the test.
    void Reconcile(const KeyTest& isOwnAndAlive);

    /// Slots are 1 to 9; others are refused.
    bool SaveGroup(int slot);
    bool HasGroup(int slot) const;
    /// As it was saved; those that are gone since are still in it.
    const std::vector<Match::EntityKey>& Group(int slot) const;

private:
    static bool IsSlot(int slot) { return slot >= 1 && slot <= MaxControlGroups; }

    std::vector<Match::EntityKey> units_;
    std::optional<Match::EntityKey> building_;
    std::array<std::optional<std::vector<Match::EntityKey>>, MaxControlGroups> groups_;
};

}  // namespace Ordovan::Input
