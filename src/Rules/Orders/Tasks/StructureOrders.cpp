#include "Rules/Orders/Tasks/StructureOrders.h"

namespace Ordovan::Rules {

std::optional<UnitOrder> StructureOrders::TryOrder(const CommandExecution& command, const EntityState& unit) {
    const CommandPayload& payload = command.Request.Payload;
    switch (command.Request.Kind) {
        case CommandKind::EnterStructure:
            return TryEnter(std::get<Payload::UnitsAt>(payload).Position, command.OwnedSelection, unit);
        case CommandKind::AttackStructure:
            return bridges_.TryAttack(command, unit);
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
    if (Bridge* fallen = bridges_.FindFallen(place)) {
        return bridges_.TryRepair(*fallen, unit);
    }
    GarrisonStructure* building = garrisons_.Find(place);
    return building ? garrisons_.TryUse(*building, group, unit) : wrecks_.TryOrder(place, unit);
}

bool StructureOrders::Follow(UnitRecord& record, const EntityState& unit) {
    UnitOrder& order = *record.Order;
    if (const auto* repair = order.As<Task::RepairStructure>()) {
        return garrisons_.Follow(*repair, record, unit);
    }
    if (const auto* crossing = order.As<Task::RepairBridge>()) {
        return bridges_.Follow(*crossing, record, unit);
    }
    if (auto* garrison = order.As<Task::Garrison>()) {
        garrisons_.Follow(*garrison, record, unit);
    } else if (const auto* reclaim = order.As<Task::Reclaim>()) {
        wrecks_.Follow(*reclaim, record, unit);
    } else if (const auto* board = order.As<Task::Board>()) {
        carriers_.Follow(*board, record, unit);
    } else {
        return captures_.Follow(record, unit);
    }
    return true;
}

}  // namespace Ordovan::Rules
