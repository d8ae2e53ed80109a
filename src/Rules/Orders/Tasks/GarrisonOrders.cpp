#include "Rules/Orders/Tasks/GarrisonOrders.h"

#include <algorithm>

namespace Ordovan::Rules {
namespace {

/// How far off a building a player may click.
constexpr double EnterTolerance = 2;
/// How long soldiers wait outside for an engineer.
constexpr double WaitSeconds = 15;
/// How long they stay outside at least once it has burnt.
constexpr double FireSeconds = 5;

}  // namespace

GarrisonStructure* GarrisonOrders::Find(const WorldPosition& place) const {
    return garrisons_.Find(place, EnterTolerance);
}

std::optional<UnitOrder> GarrisonOrders::TryUse(GarrisonStructure& structure, std::span<const EntityKey> group,
                                                const EntityState& unit) const {
    const auto repairs = [&](const EntityState& other) {
        return garrisons_.UseOf(structure, other) == GarrisonUse::Repair;
    };
    const auto bringsEngineer = [&](const EntityKey& other) {
        const auto member = state_.TryGetLiving(other);
        return member && (repairs(*member) || std::ranges::any_of(carriers_.PassengersOf(other), repairs));
    };
    const GarrisonUse use = garrisons_.UseOf(structure, unit);
    // On foot, soldiers wait for an engineer who may be sent next. For nobody, they don't get out.
    const bool waitsInVain = use == GarrisonUse::EnterOnceRepaired && !state_.TryGetLiving(unit.Key) &&
                             std::ranges::none_of(group, bringsEngineer) && !IsBeingRebuilt(structure, unit);
    if (use == GarrisonUse::Nothing || use == GarrisonUse::NoRoom || waitsInVain) {
        return std::nullopt;
    }
    const UnitTask task =
        use == GarrisonUse::Repair ? UnitTask(Task::RepairStructure{&structure}) : Task::Garrison{&structure};
    return UnitOrder{task, ground_.Beside(structure.Center(), unit.Position)};
}

bool GarrisonOrders::FindsNoRoom(const CommandExecution& command, const EntityState& unit) const {
    const GarrisonStructure* structure = command.Request.Kind == CommandKind::EnterStructure
                                             ? Find(std::get<Payload::UnitsAt>(command.Request.Payload).Position)
                                             : nullptr;
    const auto isShutOut = [&](const EntityState& soldier) {
        return garrisons_.UseOf(*structure, soldier) == GarrisonUse::NoRoom;
    };
    return structure && (isShutOut(unit) || std::ranges::any_of(carriers_.PassengersOf(unit.Key), isShutOut));
}

void GarrisonOrders::Follow(Task::Garrison& order, UnitRecord& record, const EntityState& unit) {
    GarrisonStructure& structure = *order.Structure;
    const bool isWaiting = order.WaitUntil && (state_.Now() < *order.WaitUntil || IsBeingRebuilt(structure, unit));
    const GarrisonUse use = garrisons_.UseOf(structure, unit);
    const auto isAlive = [this](const EntityKey& soldier) { return state_.TryGetLiving(soldier).has_value(); };
    // The last of its defenders has just fallen.
    const bool isAboutToOpen = use == GarrisonUse::EnterOnceLeft && std::ranges::none_of(structure.Occupants, isAlive);
    if (!structure.IsInReach(unit.Position)) {
        if (!record.IsMoving() && isWaiting) {
            // Others have pushed it away from the door.
            record.GoTo(ground_.Beside(structure.Center(), unit.Position));
        } else {
            book_.GoOn(record, true);
        }
    } else if (use == GarrisonUse::EnterOnceRepaired && record.Next.empty()) {
        book_.AwaitWay(unit.Key);
    } else if (use == GarrisonUse::EnterOnceRepaired && !order.WaitUntil) {
        order.WaitUntil = state_.Now() + WaitSeconds;
        record.Stay();
    } else if (const auto enemy = use == GarrisonUse::EnterOnceLeft ? FindDefender(structure, unit) : std::nullopt) {
        // It fights for the house, and then goes in.
        book_.Interrupt(unit.Key, {Task::Attack{*enemy, {}, unit.Position}},
                        {order, ground_.Beside(structure.Center(), unit.Position)});
    } else if (!isAboutToOpen && (!isWaiting || !structure.IsRuin())) {
        garrisons_.TryEnter(unit.Key, structure);
        book_.Finish(unit.Key);
    }
}

bool GarrisonOrders::Follow(const Task::RepairStructure& order, UnitRecord& record, const EntityState& engineer) {
    if (garrisons_.TryRepair(engineer.Key, *order.Structure)) {
        return false;
    }
    book_.GoOn(record, order.Structure->IsRuin());
    return true;
}

void GarrisonOrders::SendOut(const CommandExecution& command) {
    const CommandKind kind = command.Request.Kind;
    const auto* goal = std::get_if<Payload::UnitsAt>(&command.Request.Payload);
    const auto* target = std::get_if<Payload::UnitsTarget>(&command.Request.Payload);
    const GarrisonStructure* entered = kind == CommandKind::EnterStructure ? Find(goal->Position) : nullptr;
    for (const EntityKey& unit : command.OwnedSelection) {
        const bool shootsFromInside = kind == CommandKind::AttackTarget && combat_.CanAttack(unit, target->Target);
        const bool isThere = entered && std::ranges::binary_search(entered->Occupants, unit);
        if ((goal || target || kind == CommandKind::Scatter) && !shootsFromInside && !isThere) {
            garrisons_.Release(unit);
        }
    }
}

void GarrisonOrders::AwaitEndOfFire(const EntityKey& soldier, GarrisonStructure& structure) {
    const auto outside = state_.TryGetLiving(soldier);
    if (outside && !book_.OrderOf(soldier)) {
        book_.Interrupt(soldier, {Task::GoBack{state_.Now() + FireSeconds}, outside->Position},
                        {Task::Garrison{&structure}, ground_.Beside(structure.Center(), outside->Position)});
    }
}

bool GarrisonOrders::IsBeingRebuilt(const GarrisonStructure& structure, const EntityState& unit) const {
    return std::ranges::any_of(book_.All(), [&](const auto& entry) {
        const UnitRecord& record = entry.second;
        const auto* repair = record.Doing<Task::RepairStructure>();
        const auto engineer =
            repair && repair->Structure == &structure ? state_.TryGetLiving(record.Key) : std::nullopt;
        return engineer && state_.TeamOf(engineer->Owner) == state_.TeamOf(unit.Owner);
    });
}

std::optional<EntityKey> GarrisonOrders::FindDefender(const GarrisonStructure& structure,
                                                      const EntityState& unit) const {
    std::optional<EntityKey> nearest;
    double least = 0;
    for (const EntityKey& key : structure.Occupants) {
        const auto enemy = state_.TryGetLiving(key);
        const double distance = enemy ? GroundDistance(enemy->Position, unit.Position) : 0;
        if (enemy && (!nearest || distance < least) && combat_.CanTarget(unit.Key, key)) {
            nearest = key;
            least = distance;
        }
    }
    return nearest;
}

}  // namespace Ordovan::Rules
