#include "Rules/Orders/Tasks/BridgeOrders.h"

#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {
namespace {

/// How far off a bridge a player may click.
constexpr double AttackTolerance = 4;
constexpr double RepairTolerance = 2;

}  // namespace

std::optional<UnitOrder> BridgeOrders::TryAttack(const CommandExecution& command, const EntityState& unit) const {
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

Bridge* BridgeOrders::FindFallen(const WorldPosition& place) const {
    Bridge* bridge = bridges_.Find(place, RepairTolerance);
    return bridge && bridge->IsDestroyed() ? bridge : nullptr;
}

std::optional<UnitOrder> BridgeOrders::TryRepair(Bridge& bridge, const EntityState& unit) const {
    return bridges_.CanRepair(unit, bridge)
               ? std::optional(UnitOrder{Task::RepairBridge{&bridge},
                                         ground_.Beside(bridge.NearestAnchor(unit.Position), unit.Position)})
               : std::nullopt;
}

bool BridgeOrders::Follow(const Task::RepairBridge& order, UnitRecord& record, const EntityState& engineer) {
    if (bridges_.TryRepair(engineer.Key, *order.Bridge)) {
        LookForShorterWays(state_.TeamOf(engineer.Owner));
        return false;
    }
    book_.GoOn(record, order.Bridge->IsDestroyed());
    return true;
}

WorldPosition BridgeOrders::MiddleOf(std::span<const EntityKey> group) const {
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

void BridgeOrders::LookForShorterWays(int team) {
    for (const auto& [id, record] : book_.All()) {
        const auto unit = record.IsMoving() ? state_.TryGetLiving(record.Key) : std::nullopt;
        if (unit && state_.TeamOf(unit->Owner) == team) {
            book_.Find(record.Key)->Journey.NeedsWay = true;
        }
    }
}

}  // namespace Ordovan::Rules
