#pragma once

#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// What a building has in the works: a row for each unit, with how far it is and a button that takes back exactly this
/// one.
class QueueRows {
public:
    QueueRows(const BattleDesk& desk, Engine::Element& column) : desk_(desk), column_(column) {}

    static float RowHeight(const Look& look) { return look.Touch ? 48.0f : 34.0f; }

    /// Null for none. The rows are as wide as told.
    void Show(const Match::ProductionQueueSnapshot* queue, float width);
    /// Of all units of a kind, the one that was ordered last.
    void TakeBackLast(Name unit) const;

private:
    void Add(std::size_t place, float width);
    void TakeBack(std::size_t place) const;

    const BattleDesk& desk_;
    Engine::Element& column_;
    Match::ProductionQueueSnapshot shown_;
    std::vector<Meter*> bars_;
};

}  // namespace Ordovan::UI
