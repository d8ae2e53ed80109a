#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {

bool UnitRecord::IsBlank(double now) const {
    return !Order && Stance == UnitStance::Aggressive && Progress.StuckSeconds == 0 && now >= NextChase;
}

void UnitRecord::GoTo(const WorldPosition& place) {
    Order->TargetPos = place;
    Journey.NeedsWay = true;
    Journey.IsAsking = false;
    Journey.Request.reset();
}

void UnitRecord::Stay() {
    Order->TargetPos.reset();
    Journey = {};
}

UnitRecord* OrderBook::Find(const EntityKey& unit) {
    const auto id = static_cast<std::size_t>(unit.Id);
    UnitRecord* record = id < byId_.size() ? byId_[id] : nullptr;
    return record && record->Key == unit ? record : nullptr;
}

const UnitRecord* OrderBook::Find(const EntityKey& unit) const {
    return const_cast<OrderBook*>(this)->Find(unit);
}

const UnitOrder* OrderBook::OrderOf(const EntityKey& unit) const {
    const UnitRecord* record = Find(unit);
    return record && record->Order ? &*record->Order : nullptr;
}

bool OrderBook::IsReversing(const EntityKey& unit) const {
    const UnitOrder* order = OrderOf(unit);
    const auto* move = order ? order->As<Task::Move>() : nullptr;
    return move && move->Reverse;
}

UnitRecord& OrderBook::Of(const EntityKey& unit) {
    if (UnitRecord* known = Find(unit)) {
        return *known;
    }
    UnitRecord& record = records_[unit.Id] = {.Key = unit};
    const auto id = static_cast<std::size_t>(unit.Id);
    if (id >= byId_.size()) {
        byId_.resize(id + 1);
    }
    byId_[id] = &record;
    return record;
}

void OrderBook::Give(const EntityKey& unit, UnitOrder order) {
    UnitRecord& record = Of(unit);
    record.Order = std::move(order);
    record.Journey = {};
    record.Progress = {};
}

void OrderBook::Redirect(const EntityKey& unit, UnitOrder order) {
    /// Nearer to each other than this, two goals are the same.
    constexpr double sameGoal = 2;
    UnitRecord& record = Of(unit);
    Journey journey;
    if (record.IsMoving() && order.TargetPos && record.Order->Task.index() == order.Task.index() &&
        GroundDistance(*record.Order->TargetPos, *order.TargetPos) <= sameGoal) {
        order.TargetPos = record.Order->TargetPos;
        journey = std::move(record.Journey);
    }
    Give(unit, std::move(order));
    record.Journey = std::move(journey);
}

void OrderBook::End(const EntityKey& unit) {
    if (UnitRecord* record = Find(unit)) {
        record->Order.reset();
        record->Journey = {};
        record->Progress = {};
    }
}

void OrderBook::Resume(const EntityKey& unit) {
    const UnitOrder* order = OrderOf(unit);
    const auto* attack = order ? order->As<Task::Attack>() : nullptr;
    // Whoever waits for somebody has nowhere to go, and waits on.
    if (attack && (attack->ResumePos || attack->Interrupted.Sought)) {
        Give(unit, {Task::AttackMove(attack->Interrupted), attack->ResumePos});
    } else {
        End(unit);
    }
}

void OrderBook::SetStance(const EntityKey& unit, UnitStance stance) {
    UnitRecord& record = Of(unit);
    record.Stance = stance;
    const auto* attack = record.Order ? record.Order->As<Task::Attack>() : nullptr;
    const auto* attackMove = record.Order ? record.Order->As<Task::AttackMove>() : nullptr;
    const bool isOnGuard = attackMove && !attackMove->Sought && !record.IsMoving();
    if (stance == UnitStance::Standground && (isOnGuard || (attack && attack->Automatic))) {
        Resume(unit);
    }
}

void OrderBook::Forget(const EntityKey& unit) {
    if (Find(unit)) {
        byId_[static_cast<std::size_t>(unit.Id)] = nullptr;
        records_.erase(unit.Id);
    }
}

}  // namespace Ordovan::Rules
