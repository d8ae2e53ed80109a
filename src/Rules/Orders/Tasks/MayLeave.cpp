#include "Rules/Orders/Tasks/MayLeave.h"

namespace Ordovan::Rules {
namespace {

bool CanWait(const UnitRecord& record, Urge urge) {
    if (!record.Order) {
        return urge != Urge::Help || record.Next.empty();
    }
    const UnitOrder& order = *record.Order;
    const auto* attack = order.As<Task::Attack>();
    switch (urge) {
        case Urge::Help:
            return order.As<Task::Work>() && record.Next.empty();
        case Urge::Fight:
            return (order.LeavesRoomForFights() && !order.As<Task::GetRepaired>()) ||
                   (attack && attack->IsAutomatic() && !attack->OpensWay);
        case Urge::Danger:
            return order.As<Task::GoBack>() || order.As<Task::TakeCover>() || order.As<Task::HelpOthers>() ||
                   order.IsOwnFight() || record.IsOnWatch();
        case Urge::Poison:
            return record.IsIdle() ||
                   (!record.IsMoving() &&
                    (order.As<Task::Escort>() || order.As<Task::GetRepaired>() || order.As<Task::HelpOthers>()));
    }
    return false;
}

}  // namespace

bool MayLeave(const EntityKey& unit, Urge urge, const OrderBook& book, const OrderHooks& hooks) {
    const UnitRecord* record = book.Find(unit);
    const bool isBound = record && record->Stance != UnitStance::Aggressive && urge != Urge::Poison;
    return !isBound && (!record || CanWait(*record, urge)) && hooks.TakesOrders(unit) &&
           (urge >= Urge::Danger || !hooks.IsImmobile(unit));
}

void LeaveForNow(const EntityKey& unit, OrderBook& book, const OrderHooks& hooks, const std::function<void()>& give) {
    const bool hasSettled = hooks.IsImmobile(unit);
    hooks.PackUp(unit);
    if (hooks.IsImmobile(unit)) {
        return;
    }
    give();
    if (hasSettled) {
        const auto settle = [&hooks, unit] { hooks.SettleDown(unit); };
        book.Find(unit)->Next.push_back({Task::Deed{settle, /*IsLast=*/true}});
    }
}

}  // namespace Ordovan::Rules
