#pragma once

#include <vector>

#include "UI/Battle/Base/Offers.h"
#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// What is in the works: a row for each unit, with how far it is and a button that takes back exactly this one.
class QueueRows {
public:
    QueueRows(const BattleDesk& desk, Engine::Element& column) : desk_(desk), column_(column) {}

    static float RowHeight(const Look& look) { return look.Touch ? 48.0f : 34.0f; }

    /// The rows are as wide as told.
    void Show(std::vector<UnitInWorks> works, float width);
    bool IsEmpty() const { return shown_.empty(); }
    /// Of all units of a kind, the one that was ordered last.
    void TakeBackLast(Name unit) const;

private:
    void Add(std::size_t place, float width);
    void TakeBack(std::size_t place) const;

    const BattleDesk& desk_;
    Engine::Element& column_;
    std::vector<UnitInWorks> shown_;
    std::vector<Meter*> bars_;
};

}  // namespace Ordovan::UI
