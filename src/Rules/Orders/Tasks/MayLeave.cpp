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
            return order.As<Task::HarvestAuto>() && record.Next.empty();
        case Urge::Fight:
            return (order.LeavesRoomForFights() && !order.As<Task::GetRepaired>()) ||
                   (attack && attack->IsAutomatic() && !attack->OpensWay);
        case Urge::Danger:
            return order.As<Task::GoBack>() || order.As<Task::TakeCover>() || order.As<Task::HelpOthers>() ||
                   order.IsOwnFight() || record.IsOnWatch();
    }
    return false;
}

}  // namespace

bool MayLeave(const EntityKey& unit, Urge urge, const OrderBook& book, const OrderHooks& hooks) {
    const UnitRecord* record = book.Find(unit);
    return (!record || (record->Stance == UnitStance::Aggressive && CanWait(*record, urge))) &&
           hooks.TakesOrders(unit) && (urge == Urge::Danger || !hooks.IsImmobile(unit));
}

}  // namespace Ordovan::Rules
