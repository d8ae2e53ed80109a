#include "Rules/Orders/Tasks/CaptureOrders.h"

#include <algorithm>

#include "Match/Entities/GroundVector.h"
#include "Rules/Orders/Tasks/FindBuilding.h"

namespace Ordovan::Rules {
namespace {

/// Between two tries to get to the building.
constexpr double RetrySeconds = 10;
/// Between the places at which somebody looks whether his way is safe.
constexpr double LookAhead = 12;
/// Whoever is so near to the building that he is to take turns back for nobody.
constexpr double LastSteps = 40;

}  // namespace

bool CaptureOrders::CanTake(const EntityState& unit, const EntityKey& building) const {
    const auto takes = [&](const EntityState& engineer) { return neutral_.CanCapture(engineer, building); };
    return takes(unit) || std::ranges::any_of(carriers_.CrewOf(unit), takes);
}

std::optional<UnitOrder> CaptureOrders::TryOrder(const EntityKey& building, const EntityState& unit) const {
    const auto target = CanTake(unit, building) ? state_.TryGetLiving(building) : std::nullopt;
    if (!target) {
        return std::nullopt;
    }
    auto back = std::make_shared<const UnitOrder>(UnitOrder{Task::GetAway{}, unit.Position});
    return UnitOrder{Task::Capture{building, target->Owner, target->Position, std::move(back)},
                     ground_.Beside(target->Position, unit.Position)};
}

bool CaptureOrders::Follow(UnitRecord& record, const EntityState& unit) {
    UnitOrder& order = *record.Order;
    const UnitOrder& errand = *record.Errand();
    if (auto* capture = order.As<Task::Capture>()) {
        return Take(*capture, record, unit);
    }
    if (order.As<Task::Move>() && order.BuildingAt) {
        LookForBuilding(record, unit);
    } else if (order.As<Task::Escort>() && order.BuildingAt) {
        const bool hasPurpose = AwaitSafeWay(*order.BuildingAt, unit);
        if (!hasPurpose && !record.Next.empty() && record.Next.front().As<Task::Escort>()) {
            // The same army goes on to the next building, where he may be needed.
            book_.Finish(unit.Key);
        }
    } else if (errand.As<Task::AttackMove>() && errand.BuildingAt && !carriers_.PassengersOf(unit.Key).empty()) {
        AwaitSafeWay(*errand.BuildingAt, unit);
    }
    return true;
}

void CaptureOrders::LookForBuilding(UnitRecord& record, const EntityState& unit) {
    const WorldPosition& place = *record.Order->BuildingAt;
    const auto ifGone = record.Order->As<Task::Move>()->IfGone;
    const auto building = FindBuilding(state_, ground_.Grid(), place);
    if (auto capture = building ? TryOrder(building->Key, unit) : std::nullopt) {
        auto& task = std::get<Task::Capture>(capture->Task);
        task.IfGone = ifGone ? ifGone : task.IfGone;
        book_.Change(unit.Key, std::move(*capture));
    } else if (!building && ifGone && neutral_.IsInSight(unit, place)) {
        LeaveOff(record, *ifGone, /*isGone=*/true);
    }
}

bool CaptureOrders::AwaitSafeWay(const WorldPosition& place, const EntityState& unit) {
    const auto building = FindBuilding(state_, ground_.Grid(), place);
    auto capture = building ? TryOrder(building->Key, unit) : std::nullopt;
    if (!capture) {
        return false;
    }
    Claim(building->Key, state_.TeamOf(unit.Owner));
    const UnitOrder& now = *book_.OrderOf(unit.Key);
    if (!now.IsOwnFight() && IsWaySafe(unit, *building)) {
        std::get<Task::Capture>(capture->Task).IfGone = std::make_shared<const UnitOrder>(now);
        book_.Change(unit.Key, std::move(*capture));
    }
    return true;
}

bool CaptureOrders::IsWaySafe(const EntityState& unit, const EntityState& building) const {
    const auto way = GroundVector::Between(unit.Position, building.Position);
    for (double done = 0; done < way.Length(); done += LookAhead) {
        const WorldPosition place = way.AtMost(done).From(unit.Position);
        if (neutral_.IsInReach(building.Key, place)) {
            break;
        }
        if (!IsSafe(unit, place)) {
            return false;
        }
    }
    return true;
}

bool CaptureOrders::Take(Task::Capture& order, UnitRecord& record, const EntityState& unit) {
    if (!neutral_.IsInSight(unit, order.Place)) {
        // He goes on, and sees what is left of it.
        const WorldPosition place = order.Place;
        book_.Change(unit.Key, {.Task = Task::Move{.Shown = place, .IfGone = order.IfGone},
                                .TargetPos = ground_.Beside(place, unit.Position),
                                .BuildingAt = place});
        return true;
    }
    if (!IsTaking(order, unit)) {
        LeaveOff(record, *order.IfGone, !state_.TryGetLiving(order.Building));
        return true;
    }
    Claim(order.Building, state_.TeamOf(unit.Owner));
    if (neutral_.TryCapture(unit.Key, order.Building)) {
        return false;
    }
    const EntityState building = *state_.TryGetEntity(order.Building);
    if (order.IfGone->As<Task::Escort>() && GroundDistance(unit.Position, order.Place) > LastSteps &&
        !IsWaySafe(unit, building)) {
        // Somebody has come out to meet the army that he was with.
        book_.Change(unit.Key, UnitOrder(*order.IfGone));
    } else if (neutral_.IsInReach(order.Building, unit.Position)) {
        record.Stay();
        LetEngineerOut(order, unit);
    } else if (!record.IsMoving() && state_.Now() >= record.NextChase) {
        // There was no way, or it can't get near enough.
        record.NextChase = state_.Now() + RetrySeconds;
        record.GoTo(ground_.Beside(building.Position, unit.Position));
    }
    return true;
}

bool CaptureOrders::IsTaking(const Task::Capture& order, const EntityState& unit) const {
    const auto building = state_.TryGetLiving(order.Building);
    return building && building->Owner == order.Owner && CanTake(unit, building->Key);
}

void CaptureOrders::LetEngineerOut(Task::Capture& order, const EntityState& carrier) {
    if (order.Engineer && book_.Doing<Task::Capture>(*order.Engineer)) {
        return;
    }
    const auto aboard = carriers_.PassengersOf(carrier.Key);
    const auto engineer = std::ranges::find_if(
        aboard, [&](const EntityState& passenger) { return neutral_.CanCapture(passenger, order.Building); });
    if (engineer == aboard.end()) {
        // He is still on his way to the carrier.
        return;
    }
    order.Engineer = engineer->Key;
    const auto leaves = [&](const EntityState& passenger) { return passenger.Key == order.Engineer; };
    for (const EntityKey& outside : carriers_.LetOut(carrier.Key, leaves)) {
        book_.Give(outside, *TryOrder(order.Building, *state_.TryGetEntity(outside)));
    }
}

void CaptureOrders::LeaveOff(UnitRecord& record, const UnitOrder& then, bool isGone) {
    const bool isAlone = then.As<Task::GetAway>() != nullptr;
    if (isAlone && (!isGone || !record.Next.empty())) {
        book_.Finish(record.Key);
    } else {
        book_.Change(record.Key, then);
    }
}

std::vector<NeutralCaptureSnapshot> CaptureOrders::Snapshot() const {
    std::vector<NeutralCaptureSnapshot> captures;
    for (const auto& [id, record] : book_.All()) {
        const auto* order = record.Doing<Task::Capture>();
        const auto unit = order ? state_.TryGetLiving(record.Key) : std::nullopt;
        if (unit && IsTaking(*order, *unit)) {
            captures.push_back({.Engineer = unit->Key, .Target = order->Building, .Owner = unit->Owner});
        }
    }
    return captures;
}

}  // namespace Ordovan::Rules
