#include "Rules/Orders/Tasks/StructureOrders.h"

#include <algorithm>

#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {
namespace {

/// How far off a structure a player may click.
constexpr double EnterTolerance = 2;
constexpr double AttackTolerance = 4;
/// How long soldiers wait outside for an engineer.
constexpr double WaitSeconds = 15;
/// How long they stay outside at least once it has burnt.
constexpr double FireSeconds = 5;

}  // namespace

std::optional<UnitOrder> StructureOrders::TryOrder(const CommandExecution& command, const EntityState& unit) {
    const CommandPayload& payload = command.Request.Payload;
    switch (command.Request.Kind) {
        case CommandKind::EnterStructure:
            return TryEnter(std::get<Payload::UnitsAt>(payload).Position, command.OwnedSelection, unit);
        case CommandKind::AttackStructure:
            return TryAttack(command, unit);
        case CommandKind::AttackTarget:
            return captures_.TryOrder(std::get<Payload::UnitsTarget>(payload).Target, unit);
        case CommandKind::LoadTransport:
            return carriers_.TryBoard(std::get<Payload::UnitsTarget>(payload).Target, unit);
        default:
            return std::nullopt;
    }
}

std::optional<UnitOrder> StructureOrders::TryEnter(const WorldPosition& place, std::span<const EntityKey> group,
                                                   const EntityState& unit) {
    if (!carriers_.CrewOf(unit).empty()) {
        return carriers_.TryBring(unit, [this, place, all = std::vector(group.begin(), group.end())](
                                            const EntityState& passenger) { return TryEnter(place, all, passenger); });
    }
    Bridge* bridge = bridges_.Find(place, EnterTolerance);
    if (bridge && bridge->IsDestroyed()) {
        return bridges_.CanRepair(unit, *bridge)
                   ? std::optional(UnitOrder{Task::RepairBridge{bridge},
                                             ground_.Beside(bridge->NearestAnchor(unit.Position), unit.Position)})
                   : std::nullopt;
    }
    GarrisonStructure* structure = garrisons_.Find(place, EnterTolerance);
    return structure ? TryUse(*structure, group, unit) : TryReclaim(place, unit);
}

std::optional<UnitOrder> StructureOrders::TryUse(GarrisonStructure& structure, std::span<const EntityKey> group,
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

std::optional<UnitOrder> StructureOrders::TryReclaim(const WorldPosition& place, const EntityState& unit) const {
    if (!UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer)) {
        return std::nullopt;
    }
    const auto wrecks = wrecks_.Snapshot();
    const WreckSnapshot* wreck = SpoilsConfig::FindReclaimable(wrecks, place);
    return wreck ? std::optional(Reclaim(*wreck, unit)) : std::nullopt;
}

bool StructureOrders::FindsNoRoom(const CommandExecution& command, const EntityState& unit) {
    const GarrisonStructure* structure =
        command.Request.Kind == CommandKind::EnterStructure
            ? garrisons_.Find(std::get<Payload::UnitsAt>(command.Request.Payload).Position, EnterTolerance)
            : nullptr;
    const auto isShutOut = [&](const EntityState& soldier) {
        return garrisons_.UseOf(*structure, soldier) == GarrisonUse::NoRoom;
    };
    return structure && (isShutOut(unit) || std::ranges::any_of(carriers_.PassengersOf(unit.Key), isShutOut));
}

std::optional<UnitOrder> StructureOrders::TryAttack(const CommandExecution& command, const EntityState& unit) {
    const auto& attackAt = std::get<Payload::UnitsAt>(command.Request.Payload);
    Bridge* bridge = bridges_.Find(attackAt.Position, AttackTolerance);
    if (!bridge || bridge->IsDestroyed()) {
        return std::nullopt;
    }
    const bool canFire = combat_.CanFireAtStructure(unit.Key);
    const UnitOrder* now = book_.OrderOf(unit.Key);
    const auto* attack = now ? now->As<Task::AttackBridge>() : nullptr;
    if (attack && attack->Bridge == bridge) {
        return *now;
    }
    if (bridge->Carries(unit.Position) && !attackAt.AfterRest) {
        // Everybody gets off first, to the same bank.
        const WorldPosition& bank = bridge->NearestAnchor(MiddleOf(command.OwnedSelection));
        return UnitOrder{canFire ? UnitTask(Task::AttackBridge{bridge}) : Task::Move{.Shown = bank}, bank};
    }
    return canFire ? std::optional(UnitOrder{Task::AttackBridge{bridge}, bridge->AimPointFrom(unit.Position)})
                   : std::nullopt;
}

WorldPosition StructureOrders::MiddleOf(std::span<const EntityKey> group) const {
    GroundVector sum;
    double count = 0;
    for (const EntityKey& key : group) {
        if (const auto unit = state_.TryGetLiving(key)) {
            sum = {sum.X + unit->Position.X, sum.Z + unit->Position.Z};
            ++count;
        }
    }
    return sum.Scaled(1 / count).From({});
}

void StructureOrders::SendOut(const CommandExecution& command) {
    const CommandKind kind = command.Request.Kind;
    const auto* goal = std::get_if<Payload::UnitsAt>(&command.Request.Payload);
    const auto* target = std::get_if<Payload::UnitsTarget>(&command.Request.Payload);
    const GarrisonStructure* entered =
        kind == CommandKind::EnterStructure ? garrisons_.Find(goal->Position, EnterTolerance) : nullptr;
    for (const EntityKey& unit : command.OwnedSelection) {
        const bool shootsFromInside = kind == CommandKind::AttackTarget && combat_.CanAttack(unit, target->Target);
        const bool isThere = entered && std::ranges::binary_search(entered->Occupants, unit);
        if ((goal || target || kind == CommandKind::Scatter) && !shootsFromInside && !isThere) {
            garrisons_.Release(unit);
        }
    }
}

void StructureOrders::LookForShorterWays(int team) {
    for (const auto& [id, record] : book_.All()) {
        const auto unit = record.IsMoving() ? state_.TryGetLiving(record.Key) : std::nullopt;
        if (unit && state_.TeamOf(unit->Owner) == team) {
            book_.Find(record.Key)->Journey.NeedsWay = true;
        }
    }
}

void StructureOrders::AwaitEndOfFire(const EntityKey& soldier, GarrisonStructure& structure) {
    const auto outside = state_.TryGetLiving(soldier);
    if (outside && !book_.OrderOf(soldier)) {
        book_.Interrupt(soldier, {Task::GoBack{state_.Now() + FireSeconds}, outside->Position},
                        {Task::Garrison{&structure}, ground_.Beside(structure.Center(), outside->Position)});
    }
}

bool StructureOrders::Follow(UnitRecord& record, const EntityState& unit) {
    UnitOrder& order = *record.Order;
    if (auto* garrison = order.As<Task::Garrison>()) {
        FollowGarrison(*garrison, record, unit);
    } else if (const auto* repair = order.As<Task::RepairStructure>()) {
        if (garrisons_.TryRepair(unit.Key, *repair->Structure)) {
            return false;
        }
        GoOn(record, repair->Structure->IsRuin());
    } else if (const auto* crossing = order.As<Task::RepairBridge>()) {
        if (bridges_.TryRepair(unit.Key, *crossing->Bridge)) {
            LookForShorterWays(state_.TeamOf(unit.Owner));
            return false;
        }
        GoOn(record, crossing->Bridge->IsDestroyed());
    } else if (const auto* reclaim = order.As<Task::Reclaim>()) {
        FollowReclaim(*reclaim, record, unit);
    } else if (const auto* board = order.As<Task::Board>()) {
        carriers_.Follow(*board, record, unit);
    } else {
        return captures_.Follow(record, unit);
    }
    return true;
}

void StructureOrders::GoOn(UnitRecord& record, bool hasPurpose) {
    if (!hasPurpose || !record.IsMoving()) {
        book_.Finish(record.Key);
    }
}

void StructureOrders::FollowGarrison(Task::Garrison& order, UnitRecord& record, const EntityState& unit) {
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
            GoOn(record, true);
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

bool StructureOrders::IsBeingRebuilt(const GarrisonStructure& structure, const EntityState& unit) const {
    return std::ranges::any_of(book_.All(), [&](const auto& entry) {
        const UnitRecord& record = entry.second;
        const auto* repair = record.Doing<Task::RepairStructure>();
        const auto engineer =
            repair && repair->Structure == &structure ? state_.TryGetLiving(record.Key) : std::nullopt;
        return engineer && state_.TeamOf(engineer->Owner) == state_.TeamOf(unit.Owner);
    });
}

std::optional<EntityKey> StructureOrders::FindDefender(const GarrisonStructure& structure,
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

void StructureOrders::FollowReclaim(const Task::Reclaim& order, UnitRecord& record, const EntityState& engineer) {
    const Wreck* wreck = wrecks_.Find(order.Wreck);
    if (!wreck || !wrecks_.IsInReach(*wreck, engineer.Position)) {
        GoOn(record, wreck != nullptr);
    } else if (record.IsMoving()) {
        record.Stay();
    }
}

std::vector<Reclaimer> StructureOrders::Reclaimers() const {
    std::vector<Reclaimer> reclaimers;
    for (const auto& [id, record] : book_.All()) {
        if (const auto* reclaim = record.Doing<Task::Reclaim>()) {
            reclaimers.push_back({record.Key, reclaim->Wreck});
        }
    }
    return reclaimers;
}

}  // namespace Ordovan::Rules
