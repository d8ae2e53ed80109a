#include "Rules/Orders/Tasks/OrderBook.h"

#include <algorithm>
#include <utility>

#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {
namespace {

/// Nearer to each other than this, two goals are the same.
constexpr double SameGoal = 2;

bool IsWayBack(const UnitOrder& order) {
    return order.As<Task::GoBack>() || order.As<Task::GetAway>();
}

/// The unit has got out of its carrier to fight.
bool IsToRideOn(const UnitOrder& order) {
    const auto* board = order.As<Task::Board>();
    return board && board->Fight;
}

/// Somebody has told the unit to do this, and it isn't done: units also do things by themselves.
bool IsTold(const UnitOrder& order) {
    return !IsWayBack(order) && !order.As<Task::TakeCover>() && !order.As<Task::Work>() && !order.IsOwnFight() &&
           !IsToRideOn(order) && (order.TargetPos || !order.As<Task::AttackMove>());
}

}  // namespace

bool UnitRecord::IsBlank(double now) const {
    return !Order && Next.empty() && Stance == UnitStance::Aggressive && Progress.StuckSeconds == 0 && now >= NextChase;
}

const UnitOrder* UnitRecord::Errand() const {
    if (!Order) {
        return nullptr;
    }
    const bool isAside = Order->IsOwnFight() || Order->As<Task::GetAway>();
    return isAside && !Next.empty() ? &Next.front() : &*Order;
}

bool UnitRecord::AwaitsWay() const {
    return !Next.empty() && IsIdle();
}

bool UnitRecord::IsFighting() const {
    return Doing<Task::Attack>() && (Order->IsOwnFight() || !Order->TargetPos);
}

bool UnitRecord::IsAttacking() const {
    const auto isAttack = [](const UnitOrder& order) {
        return order.As<Task::AttackMove>() || order.As<Task::Attack>() || order.As<Task::AttackBridge>();
    };
    return (Order && isAttack(*Order)) || std::ranges::any_of(Next, isAttack);
}

bool UnitRecord::HoldsFire() const {
    const UnitOrder* errand = Errand();
    return Stance == UnitStance::Standground && !(errand && errand->As<Task::AttackMove>());
}

void UnitRecord::GoTo(const WorldPosition& place) {
    Order->TargetPos = place;
    Journey.EndsShort = false;
    Journey.Barrier.reset();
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

const UnitOrder* OrderBook::ErrandOf(const EntityKey& unit) const {
    const UnitRecord* record = Find(unit);
    return record ? record->Errand() : nullptr;
}

bool OrderBook::IsMoving(const EntityKey& unit) const {
    const UnitRecord* record = Find(unit);
    return record && record->IsMoving();
}

bool OrderBook::IsIdle(const EntityKey& unit) const {
    const UnitRecord* record = Find(unit);
    return !record || record->IsIdle();
}

std::optional<EntityKey> OrderBook::TargetOf(const EntityKey& unit) const {
    const auto* attack = Doing<Task::Attack>(unit);
    return attack ? std::optional(attack->Target) : std::nullopt;
}

WorldPosition OrderBook::HomeOf(const EntityState& unit) const {
    if (const auto* attack = Doing<Task::Attack>(unit.Key); attack && attack->IsAutomatic()) {
        return *attack->Post;
    }
    if (const auto* cover = Doing<Task::TakeCover>(unit.Key)) {
        return cover->Post;
    }
    return Doing<Task::GoBack>(unit.Key) ? OrderOf(unit.Key)->TargetPos.value_or(unit.Position) : unit.Position;
}

WorldPosition OrderBook::SceneOf(const EntityState& unit) const {
    const auto* attack = Doing<Task::Attack>(unit.Key);
    return attack && attack->Scene ? *attack->Scene : HomeOf(unit);
}

WorldPosition OrderBook::LastPlaceOf(const EntityState& unit) const {
    const UnitRecord* record = Find(unit.Key);
    const UnitOrder* last = record && !record->Next.empty() ? &record->Next.back() : OrderOf(unit.Key);
    return last && last->TargetPos ? *last->TargetPos : unit.Position;
}

bool OrderBook::IsReversing(const EntityKey& unit) const {
    const auto* move = Doing<Task::Move>(unit);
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

void OrderBook::Begin(UnitRecord& record, std::optional<UnitOrder> order) {
    record.Order = std::move(order);
    record.Journey = {};
    record.Progress = {};
    record.HasBegun = false;
}

void OrderBook::Give(const EntityKey& unit, UnitOrder order) {
    UnitRecord& record = Of(unit);
    record.Next.clear();
    Begin(record, std::move(order));
}

void OrderBook::Redirect(const EntityState& unit, UnitOrder order) {
    UnitRecord& record = Of(unit.Key);
    Journey journey;
    if (record.IsMoving() && order.TargetPos) {
        const WorldPosition& goal = *record.Order->TargetPos;
        if (IsTold(*record.Order) && record.Order->Task.index() == order.Task.index() &&
            GroundDistance(goal, *order.TargetPos) <= SameGoal) {
            order.TargetPos = goal;
            journey = std::move(record.Journey);
        } else if (GroundVector::Between(unit.Position, goal)
                       .Dot(GroundVector::Between(unit.Position, *order.TargetPos)) > 0) {
            journey.Path = std::move(record.Journey.Path);
            journey.PathIndex = record.Journey.PathIndex;
            journey.IsFormer = true;
        }
    }
    Give(unit.Key, std::move(order));
    record.Journey = std::move(journey);
}

bool OrderBook::Append(const EntityKey& unit, UnitOrder order) {
    UnitRecord& record = Of(unit);
    if (!record.Next.empty() && IsWayBack(record.Next.back())) {
        record.Next.pop_back();
    }
    const bool isBusy = (record.Order && IsTold(*record.Order)) || std::ranges::any_of(record.Next, IsTold);
    const auto* fight = record.Doing<Task::Attack>();
    if (!isBusy && fight && fight->Target.Kind == EntityKind::Unit) {
        // Nobody turns his back on an enemy for what can wait. Buildings don't come after him.
        ReplaceRest(unit, std::move(order));
        return false;
    }
    if (!isBusy || record.AwaitsWay()) {
        Give(unit, std::move(order));
        return true;
    }
    if (record.Next.size() < MaxNext) {
        record.Next.push_back(std::move(order));
    }
    return false;
}

bool OrderBook::TakesMore(const EntityKey& unit) const {
    const UnitRecord* record = Find(unit);
    if (!record || !record->Order) {
        return true;
    }
    const auto* deed = (record->Next.empty() ? *record->Order : record->Next.back()).As<Task::Deed>();
    return record->Next.size() < MaxNext && !(deed && deed->IsLast);
}

void OrderBook::ReplaceRest(const EntityKey& unit, UnitOrder order) {
    UnitRecord& record = Of(unit);
    record.Next.clear();
    record.Next.push_back(std::move(order));
}

void OrderBook::Change(const EntityKey& unit, UnitOrder order) {
    Begin(Of(unit), std::move(order));
}

void OrderBook::GoOnWith(const EntityKey& unit, const std::vector<UnitOrder>& orders) {
    UnitRecord& record = Of(unit);
    record.Next.insert(record.Next.begin(), orders.begin(), orders.end());
    Finish(unit);
}

void OrderBook::Interrupt(const EntityKey& unit, UnitOrder order, UnitOrder then) {
    UnitRecord& record = Of(unit);
    record.Next.push_front(std::move(then));
    Begin(record, std::move(order));
}

void OrderBook::TurnAside(const EntityState& unit, UnitOrder order) {
    const UnitOrder* now = OrderOf(unit.Key);
    UnitOrder then = now ? *now : UnitOrder{Task::GoBack{}};
    if (!then.TargetPos) {
        then.TargetPos = unit.Position;
    }
    Interrupt(unit.Key, std::move(order), std::move(then));
}

void OrderBook::Engage(const EntityState& unit, const EntityKey& enemy) {
    TurnAside(unit, {Task::Attack{.Target = enemy, .Post = HomeOf(unit)}});
}

void OrderBook::Finish(const EntityKey& unit) {
    UnitRecord* record = Find(unit);
    if (!record || record->Next.empty()) {
        return End(unit);
    }
    UnitOrder next = std::move(record->Next.front());
    record->Next.pop_front();
    Begin(*record, std::move(next));
}

void OrderBook::GoOn(const UnitRecord& record, bool hasPurpose) {
    if (!hasPurpose || !record.IsMoving()) {
        Finish(record.Key);
    }
}

void OrderBook::AwaitWay(const EntityKey& unit) {
    UnitRecord& record = *Find(unit);
    // What it is to do there, such as unload, it doesn't do elsewhere.
    const bool hasOtherGoal = !record.Next.empty() && !record.Next.front().As<Task::Deed>();
    if (hasOtherGoal || !IsTold(*record.Order)) {
        return Finish(unit);
    }
    record.Next.push_front(*record.Order);
    if (record.Order->As<Task::AttackMove>()) {
        // It looks around as whoever has arrived does.
        record.Stay();
    } else {
        Begin(record, std::nullopt);
    }
}

void OrderBook::PutOff(const EntityKey& unit) {
    UnitRecord* record = Find(unit);
    if (record && record->Order) {
        record->Next.push_front(std::move(*record->Order));
        while (!record->Next.empty() && !IsTold(record->Next.front()) && !IsToRideOn(record->Next.front())) {
            record->Next.pop_front();
        }
        Begin(*record, std::nullopt);
    }
}

void OrderBook::Retarget(const EntityKey& from, const EntityKey& to) {
    const auto retarget = [&](UnitOrder& order) {
        if (auto* attack = order.As<Task::Attack>(); attack && attack->Target == from) {
            attack->Target = to;
        }
    };
    for (auto& [id, record] : records_) {
        if (record.Order) {
            retarget(*record.Order);
        }
        std::ranges::for_each(record.Next, retarget);
    }
}

void OrderBook::End(const EntityKey& unit) {
    if (UnitRecord* record = Find(unit)) {
        record->Next.clear();
        Begin(*record, std::nullopt);
    }
}

void OrderBook::SetStance(const EntityKey& unit, UnitStance stance) {
    Of(unit).Stance = stance;
}

void OrderBook::Forget(const EntityKey& unit) {
    if (Find(unit)) {
        byId_[static_cast<std::size_t>(unit.Id)] = nullptr;
        records_.erase(unit.Id);
    }
}

}  // namespace Ordovan::Rules
