#pragma once

// Finds what the player points at and selects it: by click, double click, box, type and control group.

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "Definitions/UnitDefinitions.h"
#include "Input/Contracts.h"
#include "Input/SelectionState.h"

namespace Ordovan::Input {

class Selector {
public:
    /// Within which a second click on the same type selects all of it.
    double DoubleClickSeconds = 0.35;

    using Filter = std::function<bool(const VisibleEntity&)>;

    /// Both must outlive it.
    Selector(const PlayerBinding& player, SelectionState& selection) : player_(player), selection_(selection) {}

    /// Dots per inch of the screen; 0 when unknown.
    float Dpi = 0;

    /// What the pointer is on, units before the buildings behind them; else the nearest within a fingertip. Null for
    /// none.
    const VisibleEntity* PickAt(const Engine::Vector2& pointer, const Filter& filter = {}) const;
    void Click(const Engine::Vector2& pointer, double now, bool additive, bool fromTouch);
    void Box(const Engine::Vector2& from, const Engine::Vector2& to, bool additive);
    /// Answers how many it selected.
    int SelectAllOwnUnits();
    /// The same; a group never saved leaves the selection as it is.
    int RecallGroup(int slot);
    /// Those of a control group, each once, until the next call. Whoever rides is found in the carrier.
    const std::vector<Match::EntityKey>& MembersOf(int slot);
    void ForgetLastClick() { lastType_ = {}; }

    /// Lets go of what died or changed sides.
    void Reconcile();
    bool IsOwn(const VisibleEntity& entity) const;
    bool IsAnySelected(const std::function<bool(const UnitDefinition& kind)>& isMeant) const;
    /// Only they can get into a carrier: to everybody else, it is a vehicle like others.
    bool SoldiersAreSelected() const;
    /// The player's living units, by key.
    std::unordered_map<Match::EntityKey, const VisibleEntity*> OwnUnits() const;
    /// Of the unit that was selected first.
    std::optional<Match::WorldPosition> SelectionPosition() const;
    /// The construction yard, else the oldest building.
    std::optional<Match::WorldPosition> HomePosition() const;

private:
    /// The oldest first.
    std::vector<Match::EntityKey> OwnUnitsWhere(const Filter& filter) const;
    SelectionState::KeyTest OwnAndAlive() const;

    const PlayerBinding& player_;
    SelectionState& selection_;
    /// What the last click hit; empty once it can't become a double click.
    Name lastType_;
    double lastClick_ = 0;
    /// What MembersOf has last answered: panels ask several times a second.
    std::vector<Match::EntityKey> members_;
};

}  // namespace Ordovan::Input
