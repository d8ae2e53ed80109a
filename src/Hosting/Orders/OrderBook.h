#pragma once

// Who has been told what. One record for each unit that has an order, or a stance of its own.
//
//     book.Give(tank, {.Kind = UnitOrderKind::Move, .TargetPos = place});
//     book.End(tank);       // it stops, and keeps its stance
//     book.Forget(tank);    // it left the match
//
// References to records are good until the unit is forgotten: after any call into other rules, find them again.

#include <cstdint>
#include <map>

#include "Core/Match/Commands.h"
#include "Core/Match/MatchState.h"
#include "Hosting/Orders/Journey.h"
#include "Hosting/Orders/UnitOrder.h"

namespace Ordovan::Hosting {

struct UnitRecord {
    EntityKey Key;
    std::optional<UnitOrder> Order{};
    UnitStance Stance = UnitStance::Aggressive;
    Hosting::Journey Journey{};
    Hosting::Progress Progress{};

    bool IsMoving() const { return Order && Order->TargetPos; }
};

class OrderBook {
public:
    /// By id: the order in which units take their turns.
    using Records = std::map<std::int64_t, UnitRecord>;

    explicit OrderBook(const MatchState& state) : state_(state) {}

    const Records& All() const { return records_; }
    /// Null for a unit without orders.
    UnitRecord* Find(const EntityKey& unit);
    const UnitRecord* Find(const EntityKey& unit) const { return const_cast<OrderBook*>(this)->Find(unit); }
    /// Whom the unit has been told to attack, or attacks by itself.
    std::optional<EntityKey> TargetOf(const EntityKey& unit) const;

    /// In place of what it was doing.
    void Give(const EntityKey& unit, UnitOrder order);
    void End(const EntityKey& unit);
    /// False for what is no living unit.
    bool SetStance(const EntityKey& unit, UnitStance stance);
    /// The unit is gone, or starts afresh.
    void Forget(const EntityKey& unit);
    /// Nobody can attack it any more: interrupted attack-moves go on, others stop. Answers how many orders that were.
    int DropOrdersTargeting(const EntityKey& removed);

private:
    UnitRecord& Of(const EntityKey& unit);

    const MatchState& state_;
    Records records_;
};

}  // namespace Ordovan::Hosting
