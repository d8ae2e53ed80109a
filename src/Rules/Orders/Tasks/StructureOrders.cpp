#include "Rules/Orders/Tasks/StructureOrders.h"

#include <algorithm>

namespace Ordovan::Rules {
namespace {

/// How far off a structure a player may click.
constexpr double EnterTolerance = 2;
/// Less than to the middle of a wall beside a bridge.
constexpr double AttackTolerance = 3;
/// How long soldiers wait outside for an engineer.
constexpr double WaitSeconds = 15;
/// Between two tries to get to a building that is to be captured.
constexpr double RetrySeconds = 10;

/// What stands at a place; none where there is no building.
std::optional<EntityState> FindBuilding(const MatchState& state, const OccupancyGrid& grid,
                                        const WorldPosition& place) {
    const auto cell = grid.WorldToCell(place);
    const auto building = cell ? grid.TryGetOccupant(*cell) : std::nullopt;
    return building ? state.TryGetLiving({state.MatchUid(), EntityKind::Building, *building}) : std::nullopt;
}

}  // namespace

std::optional<UnitOrder> StructureOrders::TryOrder(const CommandExecution& command, const EntityState& unit) {
    const CommandPayload& payload = command.Request.Payload;
    switch (command.Request.Kind) {
        case CommandKind::EnterStructure:
            return TryEnter(command, unit);
        case CommandKind::AttackStructure:
            return TryAttack(std::get<Payload::UnitsAt>(payload).Position, unit);
        case CommandKind::AttackTarget:
            return TryCapture(std::get<Payload::UnitsTarget>(payload).Target, unit);
        case CommandKind::LoadTransport:
            return TryBoard(std::get<Payload::UnitsTarget>(payload).Target, unit);
        default:
            return std::nullopt;
    }
}

std::optional<UnitOrder> StructureOrders::TryEnter(const CommandExecution& command, const EntityState& unit) {
    const WorldPosition& place = std::get<Payload::UnitsAt>(command.Request.Payload).Position;
    Bridge* bridge = bridges_.Find(place, EnterTolerance);
    if (bridge && bridge->IsDestroyed()) {
        if (!bridges_.CanRepair(unit, *bridge)) {
            return std::nullopt;
        }
        return UnitOrder{Task::RepairBridge{bridge}, Beside(bridge->NearestAnchor(unit.Position), unit)};
    }
    GarrisonStructure* structure = garrisons_.Find(place, EnterTolerance);
    if (!structure) {
        return std::nullopt;
    }
    const auto repairs = [&](const EntityKey& other) {
        const auto engineer = state_.TryGetLiving(other);
        return engineer && garrisons_.UseOf(*structure, *engineer) == GarrisonUse::Repair;
    };
    const GarrisonUse use = garrisons_.UseOf(*structure, unit);
    if (use == GarrisonUse::Nothing || use == GarrisonUse::NoRoom ||
        (use == GarrisonUse::EnterOnceRepaired && std::ranges::none_of(command.OwnedSelection, repairs))) {
        return std::nullopt;
    }
    const UnitTask task =
        use == GarrisonUse::Repair ? UnitTask(Task::RepairStructure{structure}) : Task::Garrison{structure};
    return UnitOrder{task, Beside(*structure, unit)};
}

bool StructureOrders::FindsNoRoom(const CommandExecution& command, const EntityState& unit) {
    const GarrisonStructure* structure =
        command.Request.Kind == CommandKind::EnterStructure
            ? garrisons_.Find(std::get<Payload::UnitsAt>(command.Request.Payload).Position, EnterTolerance)
            : nullptr;
    return structure && garrisons_.UseOf(*structure, unit) == GarrisonUse::NoRoom;
}

std::optional<UnitOrder> StructureOrders::TryAttack(const WorldPosition& place, const EntityState& unit) {
    Bridge* bridge = bridges_.Find(place, AttackTolerance);
    if (!bridge || bridge->IsDestroyed() || !combat_.CanFireAtStructure(unit.Key)) {
        return std::nullopt;
    }
    return UnitOrder{Task::AttackBridge{bridge}, bridge->AimPointFrom(unit.Position)};
}

std::optional<UnitOrder> StructureOrders::TryCapture(const EntityKey& building, const EntityState& unit) const {
    const auto target = state_.TryGetLiving(building);
    if (!target || !neutral_.CanCapture(unit, building)) {
        return std::nullopt;
    }
    return UnitOrder{Task::Capture{building, target->Owner}, Beside(*target, unit)};
}

std::optional<UnitOrder> StructureOrders::TryBoard(const EntityKey& key, const EntityState& unit) const {
    const auto transport = state_.TryGetLiving(key);
    if (!transport || !transports_.CanBoard(unit, key)) {
        return std::nullopt;
    }
    return UnitOrder{Task::Board{key}, Beside(transport->Position, unit)};
}

bool StructureOrders::Follow(UnitRecord& record, const EntityState& unit, double now) {
    UnitOrder& order = *record.Order;
    if (auto* garrison = order.As<Task::Garrison>()) {
        FollowGarrison(*garrison, record, unit, now);
    } else if (const auto* repair = order.As<Task::RepairStructure>()) {
        return !garrisons_.TryRepair(unit.Key, *repair->Structure) && GoOn(record, repair->Structure->IsRuin());
    } else if (const auto* crossing = order.As<Task::RepairBridge>()) {
        return !bridges_.TryRepair(unit.Key, *crossing->Bridge) && GoOn(record, crossing->Bridge->IsDestroyed());
    } else if (const auto* capture = order.As<Task::Capture>()) {
        return FollowCapture(*capture, record, unit, now);
    } else if (const auto* board = order.As<Task::Board>()) {
        return FollowTransport(board->Transport, record, unit, now);
    } else if (const auto* move = order.As<Task::Move>(); move && move->CaptureAt) {
        LookForCapture(*move->CaptureAt, unit);
    }
    return true;
}

EntityKey StructureOrders::BuildingAt(const WorldPosition& place) const {
    return FindBuilding(state_, ground_.Grid(), place).value_or(EntityState()).Key;
}

void StructureOrders::LookForCapture(const WorldPosition& place, const EntityState& unit) {
    const auto building = FindBuilding(state_, ground_.Grid(), place);
    const auto capture = building ? TryCapture(building->Key, unit) : std::nullopt;
    if (capture) {
        book_.Give(unit.Key, *capture);
    }
}

bool StructureOrders::GoOn(UnitRecord& record, bool hasPurpose) {
    if (!hasPurpose || !record.IsMoving()) {
        book_.End(record.Key);
    }
    return true;
}

void StructureOrders::FollowGarrison(Task::Garrison& order, UnitRecord& record, const EntityState& unit, double now) {
    GarrisonStructure& structure = *order.Structure;
    const bool isWaiting = order.WaitUntil && now < *order.WaitUntil;
    if (!structure.IsInReach(unit.Position)) {
        if (!record.IsMoving() && isWaiting) {
            // Others have pushed it away from the door.
            record.GoTo(Beside(structure, unit));
        } else {
            GoOn(record, true);
        }
    } else if (garrisons_.UseOf(structure, unit) == GarrisonUse::EnterOnceRepaired && !order.WaitUntil) {
        order.WaitUntil = now + WaitSeconds;
        record.Stay();
    } else if (!isWaiting || !structure.IsRuin()) {
        garrisons_.TryEnter(unit.Key, structure);
        book_.End(unit.Key);
    }
}

bool StructureOrders::FollowCapture(const Task::Capture& order, UnitRecord& record, const EntityState& unit,
                                    double now) {
    const auto building = state_.TryGetLiving(order.Building);
    if (building && !neutral_.IsInSight(unit, building->Position)) {
        // He goes on, and sees what is left of it.
        const WorldPosition place = building->Position;
        book_.Give(unit.Key, {Task::Move{.Shown = place, .CaptureAt = place}, Beside(place, unit)});
        return true;
    }
    if (!IsCapturing(order, unit)) {
        book_.End(unit.Key);
        return true;
    }
    if (neutral_.TryCapture(unit.Key, order.Building)) {
        return false;
    }
    if (!record.IsMoving() && now >= record.NextChase) {
        // There was no way, or it can't get near enough.
        record.NextChase = now + RetrySeconds;
        record.GoTo(Beside(*building, unit));
    }
    return true;
}

bool StructureOrders::FollowTransport(const EntityKey& transport, UnitRecord& record, const EntityState& unit,
                                      double now) {
    if (!transports_.CanBoard(unit, transport)) {
        book_.End(unit.Key);
        return true;
    }
    if (transports_.TryBoard(unit.Key, transport)) {
        // Whoever is aboard fights nobody, and keeps its stance.
        combat_.Idle(unit.Key);
        book_.End(unit.Key);
        return true;
    }
    // It may drive on in the meantime.
    const WorldPosition place = Beside(state_.TryGetEntity(transport)->Position, unit);
    if (record.IsMoving() ? !ground_.SameCell(*record.Order->TargetPos, place) : now >= record.NextChase) {
        record.GoTo(place);
    }
    return true;
}

bool StructureOrders::IsCapturing(const Task::Capture& order, const EntityState& unit) const {
    const auto building = state_.TryGetLiving(order.Building);
    return building && building->Owner == order.Owner && neutral_.CanCapture(unit, building->Key);
}

std::vector<NeutralCaptureSnapshot> StructureOrders::SnapshotCaptures() const {
    std::vector<NeutralCaptureSnapshot> captures;
    for (const auto& [id, record] : book_.All()) {
        const auto* order = record.Order ? record.Order->As<Task::Capture>() : nullptr;
        const auto engineer = order ? state_.TryGetLiving(record.Key) : std::nullopt;
        if (engineer && IsCapturing(*order, *engineer)) {
            captures.push_back({.Engineer = engineer->Key, .Target = order->Building, .Owner = engineer->Owner});
        }
    }
    return captures;
}

}  // namespace Ordovan::Rules
