#pragma once

// Who has been told what. One record for each unit that has an order, or a stance of its own.
//
//     book.Give(tank, {Task::Move{place}, place});
//     book.Append(tank, {Task::AttackMove{farther}, farther});
//     book.End(tank);       // it stops, and keeps its stance
//     book.Forget(tank);    // it left the match
//
// Records are good until their unit is forgotten. After any call into other rules, find them again.

#include <cstddef>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <vector>

#include "Match/Commands/Commands.h"
#include "Match/Picture/ViewLimits.h"
#include "Rules/Orders/Tasks/Journey.h"
#include "Rules/Orders/Tasks/UnitOrder.h"

namespace Ordovan::Rules {

using namespace Match;

struct UnitRecord {
    EntityKey Key;
    std::optional<UnitOrder> Order{};
    /// What the unit does after that, in turn.
    std::deque<UnitOrder> Next{};
    UnitStance Stance = UnitStance::Aggressive;
    Rules::Journey Journey{};
    Rules::Progress Progress{};
    /// The unit has begun with its order. A carrier first waits for those who are on their way to it.
    bool HasBegun = false;
    /// Since when its player wants a carrier to go that waits; in seconds of the match clock.
    std::optional<double> HeldSince{};
    /// Until when the unit doesn't go after enemies, since it found no way to the last one; in seconds of the match
    /// clock.
    double NextChase = 0;

    /// What the unit does now if it is of this kind, else null.
    template <typename Kind>
    const Kind* Doing() const {
        return Order ? Order->As<Kind>() : nullptr;
    }
    template <typename Kind>
    Kind* Doing() {
        return Order ? Order->As<Kind>() : nullptr;
    }
    /// Nothing in it is worth keeping: the unit needs no record any more.
    bool IsBlank(double now) const;
    bool IsMoving() const { return Order && Order->TargetPos; }
    /// What the unit carries out, also while it fights somebody on its way or scatters; else null.
    const UnitOrder* Errand() const;
    /// The unit has come as near as it gets to where it is to go next, and goes on as soon as a way leads there.
    bool AwaitsWay() const;
    /// The unit fires at somebody, or has chosen whom it goes for.
    bool IsFighting() const;
    /// The unit attacks, or will.
    bool IsAttacking() const;
    /// The unit has fought its way to where it was sent, and looks around there.
    bool IsOnWatch() const { return Doing<Task::AttackMove>() && !Order->TargetPos; }
    /// The unit does nothing, or has done what it was told.
    bool IsIdle() const { return !Order || IsOnWatch(); }
    /// The unit shoots at nobody whom it chooses itself, unless it has been sent to fight.
    bool HoldsFire() const;
    /// A harvester does its work here before it goes on.
    bool IsAtWork() const { return Doing<Task::Work>() && !Next.empty(); }
    /// Changes where its order leads. It goes on along the old way until it knows the new one.
    void GoTo(const WorldPosition& place);
    /// The unit's order no longer needs it to move.
    void Stay();
};

class OrderBook {
public:
    /// The most orders that can wait for others.
    static constexpr std::size_t MaxNext = ViewLimits::Waypoints;

    /// The records of all units, by id: so they take their turns.
    const std::map<std::int64_t, UnitRecord>& All() const { return records_; }
    /// What is known of a unit; null for one without a record.
    UnitRecord* Find(const EntityKey& unit);
    const UnitRecord* Find(const EntityKey& unit) const;
    /// What a unit has been told; null for one without an order.
    const UnitOrder* OrderOf(const EntityKey& unit) const;
    /// The errand of a unit; null for one without an order.
    const UnitOrder* ErrandOf(const EntityKey& unit) const;
    /// What a unit does now if it is of this kind, else null.
    template <typename Kind>
    const Kind* Doing(const EntityKey& unit) const {
        const UnitRecord* record = Find(unit);
        return record ? record->Doing<Kind>() : nullptr;
    }
    template <typename Kind>
    Kind* Doing(const EntityKey& unit) {
        UnitRecord* record = Find(unit);
        return record ? record->Doing<Kind>() : nullptr;
    }
    bool IsMoving(const EntityKey& unit) const;
    /// The unit does nothing, or has done what it was told.
    bool IsIdle(const EntityKey& unit) const;
    /// Whom the unit attacks.
    std::optional<EntityKey> TargetOf(const EntityKey& unit) const;
    /// Where the unit belongs, however far it has gone after an enemy, or out of his way.
    WorldPosition HomeOf(const EntityState& unit) const;
    /// Where others help the unit: whoever has come to help somebody doesn't take the fight home.
    WorldPosition SceneOf(const EntityState& unit) const;
    /// Where the unit will be when it has done all that it has been told.
    WorldPosition LastPlaceOf(const EntityState& unit) const;
    /// Whether the unit drives backwards.
    bool IsReversing(const EntityKey& unit) const;

    /// Gives the unit an order, in place of all that it was to do.
    void Give(const EntityKey& unit, UnitOrder order);
    /// Gives a unit an order that may already be on its way. It doesn't stop to think: however often somebody clicks,
    /// it goes on unless it has to turn back.
    void Redirect(const EntityState& unit, UnitOrder order);
    /// The unit carries it out after all that it has been told. True when that is nothing, and so it begins at once.
    bool Append(const EntityKey& unit, UnitOrder order);
    /// Whether the unit can be told to do something after the rest.
    bool TakesMore(const EntityKey& unit) const;
    /// The unit carries it out after what it does now, in place of all else.
    void ReplaceRest(const EntityKey& unit, UnitOrder order);
    /// In place of what the unit does now. What it was to do then, stays.
    void Change(const EntityKey& unit, UnitOrder order);
    /// The same for several in turn.
    void GoOnWith(const EntityKey& unit, const std::vector<UnitOrder>& orders);
    /// What the unit does now goes on after that.
    void Interrupt(const EntityKey& unit, UnitOrder order, UnitOrder then);
    /// The unit does this by itself. Then it goes on to where it was going, or back to where it stood.
    void TurnAside(const EntityState& unit, UnitOrder order);
    /// The unit turns aside to attack an enemy whom nobody has told it to attack.
    void Engage(const EntityState& unit, const EntityKey& enemy);
    /// The unit is done with its order, and goes on with the next.
    void Finish(const EntityKey& unit);
    /// The same for a unit whose order has no purpose any more, or that has come as near as it gets.
    void GoOn(const UnitRecord& record, bool hasPurpose);
    /// No way leads where the unit is sent. If it has nothing to do elsewhere, it waits for one, free to fight
    /// meanwhile.
    void AwaitWay(const EntityKey& unit);
    /// The unit stops until it is to Finish that. Then it goes on with what it has been told, or with its carrier, and
    /// with nothing else.
    void PutOff(const EntityKey& unit);
    /// Whoever is to attack the one attacks the other: it has become that.
    void Retarget(const EntityKey& from, const EntityKey& to);
    /// The unit stops, whatever it has been told.
    void End(const EntityKey& unit);
    void SetStance(const EntityKey& unit, UnitStance stance);
    /// The unit has left the match, or starts afresh.
    void Forget(const EntityKey& unit);

private:
    UnitRecord& Of(const EntityKey& unit);
    static void Begin(UnitRecord& record, std::optional<UnitOrder> order);

    std::map<std::int64_t, UnitRecord> records_;
    /// The same records, found at once: every unit asks for its own many times in a step.
    std::vector<UnitRecord*> byId_;
};

}  // namespace Ordovan::Rules
