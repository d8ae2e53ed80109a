#include "Rules/Orders/Tasks/CarrierOrders.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Ordovan::Rules {
namespace {

/// Between carriers that take in a group together.
constexpr double BesideDistance = 30;
/// In seconds: who clicks twice so fast gives one order.
constexpr double DoubleClick = 1;
/// In seconds, until whoever gets out has the weapon at hand: carriers could else burn a yard down under the eyes of
/// its guard.
constexpr double GetReadyTime = 3;

}  // namespace

std::vector<EntityState> CarrierOrders::CrewOf(const EntityState& carrier) const {
    std::vector<EntityState> crew;
    if (UnitDefinitions::Has(carrier.DefinitionId, &UnitDefinition::IsTransport)) {
        std::ranges::copy(PassengersOf(carrier.Key), std::back_inserter(crew));
        for (const EntityKey& unit : ThoseWhoBoard(carrier.Key)) {
            if (const auto soldier = state_.TryGetLiving(unit)) {
                crew.push_back(*soldier);
            }
        }
    }
    return crew;
}

/// Beside it: nobody gets to its middle.
UnitOrder CarrierOrders::WayTo(const EntityState& carrier) const {
    return {Task::Board{carrier.Key}, ground_.Sanitize(carrier.Position, {.IsVehicle = true})};
}

bool CarrierOrders::HasSeatFor(const EntityState& unit, const EntityState& carrier) const {
    const std::vector<EntityKey> others = ThoseWhoBoard(carrier.Key);
    return transports_.CanBoard(unit, carrier.Key) &&
           others.size() - std::ranges::count(others, unit.Key) < transports_.FreeSeats(carrier);
}

std::optional<EntityState> CarrierOrders::FindOther(const EntityState& unit, const EntityState& carrier) const {
    return state_.FindNearest(unit.Position, [&](const EntityState& other) {
        return UnitDefinitions::Has(other.DefinitionId, &UnitDefinition::IsTransport) &&
               GroundDistance(other.Position, carrier.Position) <= BesideDistance && HasSeatFor(unit, other);
    });
}

std::optional<UnitOrder> CarrierOrders::TryBoard(const EntityKey& key, const EntityState& unit) const {
    const auto carrier = state_.TryGetLiving(key);
    if (!carrier || !transports_.CanBoard(unit, key)) {
        return std::nullopt;
    }
    const auto other = HasSeatFor(unit, *carrier) ? std::nullopt : FindOther(unit, *carrier);
    return WayTo(other ? *other : *carrier);
}

void CarrierOrders::Follow(const Task::Board& order, UnitRecord& record, const EntityState& unit) {
    const EntityKey key = order.Transport;
    const auto fight = order.Fight;
    if (!transports_.CanBoard(unit, key)) {
        const auto carrier = state_.TryGetLiving(key);
        if (const auto other = carrier && !fight ? FindOther(unit, *carrier) : std::nullopt) {
            return book_.Change(unit.Key, WayTo(*other));
        }
        return fight ? book_.GoOnWith(unit.Key, *fight) : book_.Finish(unit.Key);
    }
    if (fight) {
        return;
    }
    if (transports_.TryBoard(unit.Key, key)) {
        // Whoever is aboard fights nobody, and keeps what it knows and is to do later.
        combat_.Idle(unit.Key);
        return book_.Finish(unit.Key);
    }
    // It may drive on in the meantime.
    const WorldPosition place = *WayTo(*state_.TryGetEntity(key)).TargetPos;
    if (record.IsMoving() ? !ground_.SameCell(*record.Order->TargetPos, place) : state_.Now() >= record.NextChase) {
        record.GoTo(place);
    }
}

void CarrierOrders::Halt(const EntityKey& key, std::span<const EntityKey> units) {
    UnitRecord* record = book_.Find(key);
    const auto carrier = state_.TryGetLiving(key);
    const auto unit = state_.TryGetLiving(units.front());
    if (!record || !carrier || !unit) {
        return;
    }
    const bool comesNearer = record->IsMoving() && GroundDistance(*record->Order->TargetPos, unit->Position) <
                                                       GroundDistance(carrier->Position, unit->Position);
    record->HasBegun &= comesNearer;
    record->HeldSince.reset();
}

std::vector<EntityKey> CarrierOrders::ThoseWhoBoard(const EntityKey& carrier) const {
    std::vector<EntityKey> units;
    for (const auto& [id, record] : book_.All()) {
        const UnitOrder* order = record.Errand();
        const auto* board = order ? order->As<Task::Board>() : nullptr;
        if (board && board->Transport == carrier) {
            units.push_back(record.Key);
        }
    }
    return units;
}

bool CarrierOrders::IsAwaited(const EntityKey& carrier) const {
    return std::ranges::any_of(ThoseWhoBoard(carrier), [&](const EntityKey& key) {
        const UnitOrder* order = book_.Find(key)->Errand();
        const auto unit = state_.TryGetLiving(key);
        // Not for whom no way leads here.
        return (order->TargetPos || order->As<Task::Board>()->Fight) && unit && transports_.CanBoard(*unit, carrier);
    });
}

void CarrierOrders::TurnBack(const EntityKey& unit) {
    if (!book_.Doing<Task::Board>(unit)) {
        book_.Finish(unit);
    }
}

void CarrierOrders::Leave(const EntityKey& key) {
    for (const EntityKey& unit : ThoseWhoBoard(key)) {
        TurnBack(unit);
        book_.Change(unit, WayTo(*state_.TryGetEntity(key)));
    }
    UnitRecord& record = *book_.Find(key);
    record.HeldSince = record.HeldSince.value_or(state_.Now());
    record.HasBegun = state_.Now() > *record.HeldSince + DoubleClick;
}

void CarrierOrders::CallOff(const EntityKey& carrier) {
    for (const EntityKey& unit : ThoseWhoBoard(carrier)) {
        TurnBack(unit);
        book_.Finish(unit);
    }
}

std::vector<EntityKey> CarrierOrders::LetOut(const EntityKey& carrier, const Leaves& leaves) {
    std::vector<EntityKey> outside = transports_.Unload(carrier, leaves);
    for (const EntityKey& soldier : outside) {
        combat_.HoldFire(soldier, GetReadyTime);
    }
    return outside;
}

std::map<EntityKey, UnitOrder> CarrierOrders::ErrandsOf(const EntityState& carrier, const OrderFor& orderFor) const {
    std::map<EntityKey, UnitOrder> errands;
    for (EntityState passenger : CrewOf(carrier)) {
        passenger.Position = carrier.Position;
        if (auto order = orderFor(passenger)) {
            errands.emplace(passenger.Key, std::move(*order));
        }
    }
    return errands;
}

void CarrierOrders::KeepEngineers(const EntityKey& carrier, std::map<EntityKey, UnitOrder>& errands) const {
    bool hasOne = false;
    for (const EntityState& passenger : PassengersOf(carrier)) {
        if (errands.contains(passenger.Key) &&
            UnitDefinitions::Has(passenger.DefinitionId, &UnitDefinition::IsEngineer) && std::exchange(hasOne, true)) {
            errands.erase(passenger.Key);
        }
    }
}

std::optional<UnitOrder> CarrierOrders::TryBring(const EntityState& carrier, const OrderFor& orderFor) {
    const auto errands = ErrandsOf(carrier, orderFor);
    if (errands.empty()) {
        return std::nullopt;
    }
    const auto letOut = [this, key = carrier.Key, orderFor] {
        auto orders = ErrandsOf(*state_.TryGetEntity(key), orderFor);
        KeepEngineers(key, orders);
        const auto leaves = [&](const EntityState& passenger) { return orders.contains(passenger.Key); };
        for (const EntityKey& soldier : LetOut(key, leaves)) {
            book_.Give(soldier, orders.at(soldier));
        }
    };
    return UnitOrder{Task::Deed{letOut}, errands.begin()->second.TargetPos};
}

void CarrierOrders::SendIntoFight(const EntityState& carrier, const EntityState& enemy) {
    if (transports_.IsEmpty(carrier.Key)) {
        return;
    }
    UnitRecord* record = book_.Find(carrier.Key);
    const UnitOrder* errand = record ? record->Errand() : nullptr;
    const bool isOrdered = errand && errand->As<Task::Attack>();
    const bool isWorthIt = !UnitDefinitions::Has(enemy.DefinitionId, &UnitDefinition::IsHarvester);
    if (!isOrdered && (!isWorthIt || (errand && !errand->LeavesRoomForFights()))) {
        return;
    }
    const auto canHelp = [&](const EntityState& passenger) {
        const auto shooter = combat_.TryShooter(passenger);
        return shooter && combat_.CouldTarget(*shooter, enemy);
    };
    std::vector<UnitOrder> errands{errand ? *errand : UnitOrder{Task::GoBack{}, carrier.Position}};
    if (record) {
        // What only the carrier can do, such as unload, ends with it.
        std::ranges::copy_if(record->Next, std::back_inserter(errands),
                             [&](const UnitOrder& order) { return &order != errand && !order.As<Task::Deed>(); });
    }
    const auto fight = std::make_shared<const std::vector<UnitOrder>>(std::move(errands));
    for (const EntityKey& soldier : LetOut(carrier.Key, canHelp)) {
        const UnitOrder board{Task::Board{carrier.Key, fight}};
        if (const UnitOrder* later = book_.OrderOf(soldier)) {
            book_.Interrupt(soldier, board, *later);
        } else {
            book_.Give(soldier, board);
        }
        if (record) {
            // It waits for them, whoever it was that made them get out.
            record->HasBegun = false;
        }
    }
}

std::optional<EntityKey> CarrierOrders::FightOf(const EntityKey& carrier) const {
    const auto enemy = book_.TargetOf(carrier);
    if (enemy && combat_.CanAttack(carrier, *enemy)) {
        return enemy;
    }
    for (const EntityKey& soldier : ThoseWhoBoard(carrier)) {
        if (const auto target = book_.TargetOf(soldier)) {
            return target;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan::Rules
