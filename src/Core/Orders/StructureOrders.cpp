/*
 * Makes and carries out the orders that have to do with bridges, garrisons, captures and
 * transports. TryOrder turns a player's command into an order for one unit, or none; Follow then
 * carries such an order on, call by call, until it succeeds or is ended in the book. What a unit
 * may do is decided by the rules for each kind of structure, and they are asked again on the way,
 * because buildings change hands, ruins get repaired and transports drive off.
 */
#include "Core/Orders/StructureOrders.h"

#include <algorithm>

namespace Ordovan::Core {
namespace {

/// How far off a structure a player may click.
constexpr double EnterTolerance = 2;
constexpr double AttackTolerance = 4;
/// How long soldiers wait outside for an engineer.
constexpr double WaitSeconds = 15;

}  // namespace

std::optional<UnitOrder> StructureOrders::TryOrder(const CommandExecution& command, const EntityState& unit) {
    const CommandPayload& payload = command.Request.Payload;
    switch (command.Request.Kind) {
        case CommandKind::EnterStructure:
            return TryEnter(command, unit);
        case CommandKind::AttackStructure:
            return TryAttack(std::get<Payload::UnitsAt>(payload).Position, unit);
        // An attack on a building becomes a capture if this unit can take it over. Otherwise there
        // is no order from here.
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
    // A destroyed bridge settles the matter: whoever can't repair it gets no order, even if a
    // building is near. An intact bridge is passed over, and the search goes on for a building.
    if (bridge && bridge->IsDestroyed()) {
        return bridges_.CanRepair(unit, *bridge)
                   ? std::optional(UnitOrder{.Kind = UnitOrderKind::RepairBridge,
                                             .TargetPos = Beside(bridge->NearestAnchor(unit.Position)),
                                             .Bridge = bridge})
                   : std::nullopt;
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
    // Soldiers are sent to a ruin only along with somebody who can repair it. Three soldiers alone
    // get nothing; with an engineer in the selection they get Garrison and the engineer gets
    // RepairStructure.
    if (use == GarrisonUse::Nothing ||
        (use == GarrisonUse::EnterOnceRepaired && std::ranges::none_of(command.OwnedSelection, repairs))) {
        return std::nullopt;
    }
    return UnitOrder{
        .Kind = use == GarrisonUse::Repair ? UnitOrderKind::RepairStructure : UnitOrderKind::Garrison,
        .TargetPos = Beside(structure->Center()),
        .Structure = structure,
    };
}

std::optional<UnitOrder> StructureOrders::TryAttack(const WorldPosition& place, const EntityState& unit) {
    Bridge* bridge = bridges_.Find(place, AttackTolerance);
    if (!bridge || bridge->IsDestroyed() || !combat_.CanFireAtStructure(state_.Stamp(), unit.Key)) {
        return std::nullopt;
    }
    return UnitOrder{
        .Kind = UnitOrderKind::AttackStructure, .TargetPos = bridge->AimPointFrom(unit.Position), .Bridge = bridge};
}

std::optional<UnitOrder> StructureOrders::TryCapture(const EntityKey& building, const EntityState& unit) const {
    const auto target = state_.TryGetLiving(building);
    if (!target || !neutral_.CanCapture(unit, building)) {
        return std::nullopt;
    }
    // The owner is noted so that IsCapturing can tell when the building has changed hands since.
    return UnitOrder{.Kind = UnitOrderKind::Capture,
                     .TargetPos = Beside(target->Position),
                     .Target = building,
                     .TargetOwner = target->Owner};
}

std::optional<UnitOrder> StructureOrders::TryBoard(const EntityKey& key, const EntityState& unit) const {
    const auto transport = state_.TryGetLiving(key);
    if (!transport || !transports_.CanBoard(unit, key)) {
        return std::nullopt;
    }
    return UnitOrder{.Kind = UnitOrderKind::Load, .TargetPos = Beside(transport->Position), .Target = key};
}

// False once a repair, capture or boarding has succeeded. Those paths return at once and neither
// end the order in the book nor touch the record again. In all other cases the answer is true,
// whether the order goes on or has just been ended.
bool StructureOrders::Follow(UnitRecord& record, const EntityState& unit, double now) {
    switch (record.Order->Kind) {
        case UnitOrderKind::Garrison:
        case UnitOrderKind::RepairStructure:
            return FollowStructure(record, unit, now);
        case UnitOrderKind::RepairBridge:
            return FollowRepair(record, unit);
        case UnitOrderKind::Capture:
            return FollowCapture(record, unit);
        case UnitOrderKind::Load:
            return FollowTransport(record, unit);
        default:
            return true;
    }
}

bool StructureOrders::FollowStructure(UnitRecord& record, const EntityState& unit, double now) {
    GarrisonStructure& structure = *record.Order->Structure;
    // Out of reach, a unit that is moving is left alone. One that stands still has failed to get
    // there, and its order ends, unless it was already waiting at the door and its time is not up.
    if (!structure.IsInReach(unit.Position)) {
        if (!record.IsMoving() && record.Order->WaitUntil && now < *record.Order->WaitUntil) {
            // Others have pushed it away from the door.
            record.GoTo(Beside(structure.Center()));
        } else if (!record.IsMoving()) {
            book_.End(unit.Key);
        }
        return true;
    }
    // Asked anew at the door, since the use may have changed since the order was given. A repair
    // that fails leaves the order in place for the next call; an attempt to enter ends it either
    // way.
    switch (garrisons_.UseOf(structure, unit)) {
        case GarrisonUse::Repair:
            return !garrisons_.TryRepair(unit.Key, structure);
        case GarrisonUse::EnterOnceRepaired:
            WaitOutside(record, now);
            return true;
        case GarrisonUse::Enter:
            garrisons_.TryEnter(unit.Key, structure);
            break;
        case GarrisonUse::Nothing:
            break;
    }
    book_.End(unit.Key);
    return true;
}

// The first call sets the deadline and halts the unit, later ones only compare. Arriving at 100
// sets 115: at 114 it still waits, at 115 the order ends. Being pushed away and coming back does
// not extend the time.
void StructureOrders::WaitOutside(UnitRecord& record, double now) {
    UnitOrder& order = *record.Order;
    if (!order.WaitUntil) {
        order.WaitUntil = now + WaitSeconds;
        record.Stay();
    } else if (now >= *order.WaitUntil) {
        book_.End(record.Key);
    }
}

bool StructureOrders::FollowRepair(UnitRecord& record, const EntityState& unit) {
    Bridge& bridge = *record.Order->Bridge;
    if (bridges_.TryRepair(unit.Key, bridge)) {
        return false;
    }
    // A failed attempt is normal on the way. The order ends when the bridge stands again, or when
    // the unit has stopped and still can't repair it.
    if (!bridge.IsDestroyed() || !record.IsMoving()) {
        book_.End(unit.Key);
    }
    return true;
}

bool StructureOrders::FollowCapture(UnitRecord& record, const EntityState& unit) {
    const EntityKey building = *record.Order->Target;
    const bool goesOn = IsCapturing(*record.Order, unit);
    // The capture is tried only while the order still holds, so a building that has changed hands
    // meanwhile is not taken.
    if (goesOn && neutral_.TryCapture(unit.Key, building)) {
        return false;
    }
    if (!goesOn || !record.IsMoving()) {
        book_.End(unit.Key);
    }
    return true;
}

bool StructureOrders::FollowTransport(UnitRecord& record, const EntityState& unit) {
    const EntityKey transport = *record.Order->Target;
    if (!transports_.CanBoard(unit, transport)) {
        book_.End(unit.Key);
        return true;
    }
    if (transports_.TryBoard(unit.Key, transport)) {
        return false;
    }
    // It may drive on in the meantime.
    const WorldPosition place = Beside(state_.TryGetEntity(transport)->Position);
    // A new way is sought only when the transport has reached another cell; otherwise every call
    // would start one. A unit that has stopped is sent again rather than given up, and is tested
    // first because its order may then have no TargetPos.
    if (!record.IsMoving() || !ground_.SameCell(*record.Order->TargetPos, place)) {
        record.GoTo(place);
    }
    return true;
}

bool StructureOrders::IsCapturing(const UnitOrder& order, const EntityState& unit) const {
    // The kind comes first: SnapshotCaptures passes orders of every kind, and only a capture is
    // sure to have a Target.
    const auto building = order.Kind == UnitOrderKind::Capture ? state_.TryGetLiving(*order.Target) : std::nullopt;
    return building && building->Owner == order.TargetOwner && neutral_.CanCapture(unit, building->Key);
}

// Engineers still on their way are listed too, not just those at the building.
std::vector<NeutralCaptureSnapshot> StructureOrders::SnapshotCaptures() const {
    std::vector<NeutralCaptureSnapshot> captures;
    for (const auto& [id, record] : book_.All()) {
        const auto engineer = record.Order ? state_.TryGetLiving(record.Key) : std::nullopt;
        if (engineer && IsCapturing(*record.Order, *engineer)) {
            captures.push_back({.Stamp = state_.Stamp(),
                                .Engineer = engineer->Key,
                                .Target = *record.Order->Target,
                                .Owner = engineer->Owner});
        }
    }
    return captures;
}

}  // namespace Ordovan::Core
