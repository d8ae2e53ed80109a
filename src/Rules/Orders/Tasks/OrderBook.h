#pragma once

// Who has been told what. One record for each unit that has an order, or a stance of its own.
//
//     book.Give(tank, {Task::Move{place}, place});
//     book.End(tank);       // it stops, and keeps its stance
//     book.Forget(tank);    // it left the match
//
// Records are good until their unit is forgotten. After any call into other rules, find them again.

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "Match/Commands/Commands.h"
#include "Rules/Orders/Tasks/Journey.h"
#include "Rules/Orders/Tasks/UnitOrder.h"

namespace Ordovan::Rules {

using namespace Match;

struct UnitRecord {
    /// So many seconds after it found no way to an enemy, a unit doesn't go after any.
    static constexpr double RestFromChases = 10;

    EntityKey Key;
    std::optional<UnitOrder> Order{};
    UnitStance Stance = UnitStance::Aggressive;
    Rules::Journey Journey{};
    Rules::Progress Progress{};
    /// Until when the unit doesn't go after enemies, since it found no way to the last one; in seconds of the match
    /// clock.
    double NextChase = 0;

    /// Nothing in it is worth keeping: the unit needs no record any more.
    bool IsBlank(double now) const;
    bool IsMoving() const { return Order && Order->TargetPos; }
    /// Changes where its order leads. It goes on along the old way until it knows the new one.
    void GoTo(const WorldPosition& place);
    /// The unit's order no longer needs it to move.
    void Stay();
};

class OrderBook {
public:
    /// The records of all units, by id: so they take their turns.
    const std::map<std::int64_t, UnitRecord>& All() const { return records_; }
    /// What is known of a unit; null for one without a record.
    UnitRecord* Find(const EntityKey& unit);
    const UnitRecord* Find(const EntityKey& unit) const;
    /// What a unit has been told; null for one without an order.
    const UnitOrder* OrderOf(const EntityKey& unit) const;
    /// Whether the unit drives backwards.
    bool IsReversing(const EntityKey& unit) const;

    /// Gives the unit an order, in place of what it was doing.
    void Give(const EntityKey& unit, UnitOrder order);
    /// Gives a unit an order that may already be on its way: however often somebody clicks, it goes on.
    void Redirect(const EntityKey& unit, UnitOrder order);
    void End(const EntityKey& unit);
    /// Ends an attack. The attack-move that it has interrupted goes on.
    void Resume(const EntityKey& unit);
    /// Whoever is to hold its fire also leaves those alone whom it has chosen itself, and no longer guards the place to
    /// which an attack-move has led it.
    void SetStance(const EntityKey& unit, UnitStance stance);
    /// The unit has left the match, or starts afresh.
    void Forget(const EntityKey& unit);

private:
    UnitRecord& Of(const EntityKey& unit);

    std::map<std::int64_t, UnitRecord> records_;
    /// The same records, found at once: every unit asks for its own many times in a step.
    std::vector<UnitRecord*> byId_;
};

}  // namespace Ordovan::Rules
