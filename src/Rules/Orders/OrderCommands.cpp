#include "Rules/Orders/OrderCommands.h"

#include <algorithm>
#include <cmath>

#include "Base/Angles.h"
#include "Base/Numbers.h"
#include "Base/Trigonometry.h"
#include "Match/Economy/Takeover.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Ground/Reversing.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Navigation/Formation.h"
#include "Rules/Orders/Marching/GatheringGround.h"
#include "Rules/Orders/Tasks/StructureOrders.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Between two units of a group that has arrived.
constexpr double FormationSpacing = 6;
constexpr double ScatterDistance = 12;
constexpr double ScatterDegrees = 137.5;

/// The goal lies so near and so far behind the vehicle that it backs up instead of turning.
bool ShouldAutoReverse(const EntityState& unit, const WorldPosition& goal) {
    const auto way = GroundVector::Between(unit.Position, goal);
    const double distance = way.Length();
    if (distance < 1e-6 || distance > Reversing::MaxDistance) {
        return false;
    }
    return GroundVector::Facing(unit.HeadingRadians).Dot(way) / distance <= Reversing::ConeCos;
}

}  // namespace

SafeRefusal OrderCommands::Validate(const CommandExecution& execution) {
    const CommandKind kind = execution.Request.Kind;
    if (execution.OwnedSelection.empty() || kind == CommandKind::Stop || kind == CommandKind::SetStance ||
        kind == CommandKind::ExitStructure) {
        return SafeRefusal::None;
    }
    // Those who are inside something choose their targets themselves.
    const bool isAttack = kind == CommandKind::AttackTarget || kind == CommandKind::AttackStructure;
    SafeRefusal refusal = isAttack ? SafeRefusal::ProducerUnavailable : SafeRefusal::OutOfTheirPower;
    for (const Member& member : MembersOf(execution.OwnedSelection)) {
        refusal = Check(member, execution);
        if (refusal == SafeRefusal::None) {
            break;
        }
    }
    return refusal;
}

SafeRefusal OrderCommands::Check(const Member& member, const CommandExecution& execution) const {
    const EntityState& unit = member.Unit;
    const bool isDecoy = member.Definition.IsDecoy;
    if (hooks_.Structures && hooks_.Structures->TryOrder(execution, unit)) {
        return SafeRefusal::None;
    }
    if (GoesAnyway(member, execution)) {
        const bool findsNoRoom = hooks_.Structures && hooks_.Structures->FindsNoRoom(execution, unit);
        return isDecoy || hooks_.IsImmobile(unit.Key) ? SafeRefusal::OutOfTheirPower
               : findsNoRoom                          ? SafeRefusal::UnitLimit
                                                      : SafeRefusal::None;
    }
    const EntityKey* key = TargetOf(execution.Request.Payload);
    if (key && !isDecoy && combat_.CouldTarget(unit.Key, *key)) {
        return SafeRefusal::None;
    }
    const auto target = key ? authority_.State().TryGetEntity(*key) : std::nullopt;
    const BuildingDefinition* building = target ? BuildingDefinitions::TryGet(target->DefinitionId) : nullptr;
    return member.Definition.IsEngineer && building && !IsForTaking(*building) ? SafeRefusal::NotForTaking
                                                                               : SafeRefusal::OutOfTheirPower;
}

bool OrderCommands::GoesAnyway(const Member& member, const CommandExecution& execution) const {
    const CommandPayload& payload = execution.Request.Payload;
    if (execution.Request.Kind != CommandKind::AttackStructure) {
        return !std::holds_alternative<Payload::UnitsTarget>(payload);
    }
    // Nobody walks onto a bridge that others shoot down.
    const bool isBridge =
        hooks_.Structures && hooks_.Structures->IsOnBridge(std::get<Payload::UnitsAt>(payload).Position);
    return !isBridge && (member.Definition.IsEngineer || combat_.CanFireAtStructure(member.Unit.Key));
}

EntityKey OrderCommands::PreyOf(const CommandExecution& execution) const {
    const CommandPayload& payload = execution.Request.Payload;
    switch (execution.Request.Kind) {
        case CommandKind::AttackTarget:
            return std::get<Payload::UnitsTarget>(payload).Target;
        case CommandKind::AttackStructure:
            return hooks_.Structures ? hooks_.Structures->BuildingAt(std::get<Payload::UnitsAt>(payload).Position)
                                     : EntityKey();
        default:
            return {};
    }
}

void OrderCommands::Commit(const CommandExecution& execution) {
    const CommandPayload& payload = execution.Request.Payload;
    const CommandKind kind = execution.Request.Kind;
    if (kind == CommandKind::ExitStructure) {
        return Leave(execution.OwnedSelection);
    }
    const auto* order = std::get_if<Payload::UnitsAt>(&payload);
    std::vector<Member> group;
    // An engineer goes to take what is attacked.
    bool isForTaking = false;
    for (const Member& member : MembersOf(execution.OwnedSelection)) {
        const bool isSent = TrySendToStructure(member, execution);
        if (!isSent && (!order || GoesAnyway(member, execution))) {
            group.push_back(member);
        }
        isForTaking |= member.Definition.IsEngineer && (isSent || order);
    }
    WorldPosition groupGoal;
    if (order && !group.empty()) {
        groupGoal = Gather(group, order->Position);
    }
    EntityKey prey = PreyOf(execution);
    const auto target = authority_.State().TryGetLiving(prey);
    if (isForTaking && target && target->Owner == 0) {
        // Nobody defends a neutral building: the others leave it whole.
        std::ranges::for_each(group, [&](const Member& member) { Spare(member, target->Key); });
        prey = {};
    }
    for (const Member& member : group) {
        switch (kind) {
            case CommandKind::QueueMove:
                QueueMove(member, groupGoal);
                break;
            case CommandKind::Scatter:
                Scatter(member);
                break;
            case CommandKind::AttackTarget:
                Attack(member, prey);
                break;
            case CommandKind::LoadTransport:
                // Whoever can't ride stays.
                break;
            case CommandKind::Stop:
                Stop(member);
                break;
            case CommandKind::SetStance:
                book_.SetStance(member.Unit.Key, std::get<Payload::UnitsStance>(payload).Stance);
                break;
            case CommandKind::Move:
            case CommandKind::AttackMove:
            case CommandKind::ReverseMove:
            case CommandKind::EnterStructure:
            case CommandKind::AttackStructure:
                Move(member, execution, groupGoal, prey);
                break;
            case CommandKind::ExitStructure:
            case CommandKind::UnloadTransport:
            case CommandKind::UseUnitAbility:
            case CommandKind::PlaceBuilding:
            case CommandKind::ProduceUnit:
            case CommandKind::CancelProduction:
            case CommandKind::SetRallyPoint:
            case CommandKind::SellBuilding:
            case CommandKind::RepairBuilding:
            case CommandKind::IonStrike:
            case CommandKind::Airdrop:
            case CommandKind::RequestFullSnapshot:
                break;  // Not for each unit.
        }
    }
}

std::optional<OrderCommands::Member> OrderCommands::TryMember(const EntityKey& unit) const {
    const MatchState& state = authority_.State();
    const auto entity = state.TryGetLiving(unit);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state, entity);
    if (!definition || !hooks_.TakesOrders(unit)) {
        return std::nullopt;
    }
    return Member{*entity, *definition, UnitGround::HullOf(*definition)};
}

std::vector<OrderCommands::Member> OrderCommands::MembersOf(std::span<const EntityKey> selection) const {
    std::vector<Member> members;
    for (const EntityKey& unit : selection) {
        if (const auto member = TryMember(unit)) {
            members.push_back(*member);
        }
    }
    return members;
}

WorldPosition OrderCommands::Gather(std::span<Member> group, const WorldPosition& center) const {
    std::vector<EntityKey> keys;
    for (const Member& member : group) {
        keys.push_back(member.Unit.Key);
    }
    // As a whole on the map, so that nobody is squeezed against its edge.
    const double reach = (std::ceil(std::sqrt(group.size())) - 1) * FormationSpacing / 2;
    const OccupancyGrid& grid = ground_.Grid();
    const WorldPosition middle{Clamp(center.X, reach, grid.MapWidth() - reach), center.Y,
                               Clamp(center.Z, reach, grid.MapHeight() - reach)};
    const std::vector<FormationSlot> slots = CreateFormation(keys, middle, FormationSpacing);

    const WorldPosition groupGoal = ground_.Sanitize(center, {.IsVehicle = true}, group.front().Unit.Position);
    const auto place = [&](WorldPosition Member::*goal, const GatheringGround::CellTest& isFree) {
        GatheringGround gathering(grid, groupGoal, isFree);
        std::vector<Member*> crowdedOut;
        for (Member& member : group) {
            member.*goal = std::ranges::find(slots, member.Unit.Key, &FormationSlot::Key)->Goal;
            if (!member.Body.IsAir && !gathering.TryTake(member.*goal)) {
                crowdedOut.push_back(&member);
            }
        }
        for (Member* member : crowdedOut) {
            member->*goal = gathering.TakeNearest(member->*goal);
        }
    };
    place(&Member::Goal, [&](CellCoordinate cell) { return grid.IsWalkableFor(cell, true); });
    // By the land alone, as all know it, whatever stands there.
    place(&Member::Shown, [&](CellCoordinate cell) { return grid.IsStaticWalkable(cell); });
    for (Member& member : group) {
        member.Goal = ground_.Sanitize(member.Goal, member.Body);
    }
    return groupGoal;
}

void OrderCommands::Leave(std::span<const EntityKey> selection) {
    const auto isPassive = [this](const EntityKey& unit) { return hooks_.IsPassive(unit); };
    if (hooks_.Structures && std::ranges::none_of(selection, isPassive)) {
        hooks_.Structures->Leave(selection);
    }
}

bool OrderCommands::TrySendToStructure(const Member& member, const CommandExecution& execution) {
    const auto order = hooks_.Structures ? hooks_.Structures->TryOrder(execution, member.Unit) : std::nullopt;
    if (order) {
        Send(member, *order);
    }
    return order.has_value();
}

void OrderCommands::Move(const Member& member, const CommandExecution& execution, const WorldPosition& groupGoal,
                         const EntityKey& prey) {
    const CommandKind kind = execution.Request.Kind;
    const UnitDefinition& unit = member.Definition;
    const bool seeks = kind == CommandKind::AttackStructure;
    const bool attacks = seeks || kind == CommandKind::AttackMove;
    if (attacks && unit.Damage > 0 && unit.AttackRate > 0) {
        // Also when nothing stands there, so that nobody learns it from them.
        const auto sought = seeks ? std::optional(prey) : std::nullopt;
        Send(member, {Task::AttackMove{member.Shown, sought}, member.Goal, groupGoal});
        return;
    }
    const bool reverses =
        kind == CommandKind::ReverseMove || (kind == CommandKind::Move && ShouldAutoReverse(member.Unit, member.Goal));
    Task::Move move{.Shown = member.Shown, .Reverse = reverses && unit.IsGroundVehicle()};
    if (attacks && unit.IsEngineer) {
        move.CaptureAt = std::get<Payload::UnitsAt>(execution.Request.Payload).Position;
    }
    Send(member, {move, member.Goal, groupGoal});
}

void OrderCommands::QueueMove(const Member& member, const WorldPosition& groupGoal) {
    UnitRecord* record = book_.Find(member.Unit.Key);
    auto* move = record && record->Order ? record->Order->As<Task::Move>() : nullptr;
    if (!move) {
        Send(member, {Task::Move{member.Shown}, member.Goal, groupGoal});
    } else if (move->Waypoints.size() < Task::Move::MaxWaypoints) {
        move->Waypoints.push_back({member.Goal, member.Shown});
    }
}

void OrderCommands::Scatter(Member member) {
    const double angle = ToRadians(static_cast<double>(member.Unit.Key.Id % 360) * ScatterDegrees);
    const WorldPosition& from = member.Unit.Position;
    Gather({&member, 1}, {from.X + ScatterDistance * Cos(angle), from.Y, from.Z + ScatterDistance * Sin(angle)});
    Send(member, {Task::Move{member.Shown}, member.Goal});
}

void OrderCommands::Attack(const Member& member, const EntityKey& target) {
    const MatchState& state = authority_.State();
    const EntityState& unit = member.Unit;
    const auto entity = state.TryGetLiving(target);
    const auto shooter = combat_.TryShooter(unit.Key);
    if (!entity || !shooter || !combat_.CouldTarget(*shooter, *entity)) {
        return;
    }
    if (!combat_.CanTarget(*shooter, *entity)) {
        if (const auto seen = hooks_.LastSeen(shooter->Team, target)) {
            Send(member, {Task::AttackMove{*seen, target}, ground_.Sanitize(*seen, member.Body)});
        }
        return;
    }
    UnitOrder order{Task::Attack{target}};
    // Whoever is near enough stays, however often somebody clicks.
    if (GroundDistance(unit.Position, entity->Position) >= shooter->Weapon.MinRange &&
        !combat_.CanAttack(*shooter, *entity)) {
        order.TargetPos = ground_.Sanitize(entity->Position, member.Body, unit.Position);
    }
    Send(member, std::move(order));
}

void OrderCommands::Spare(const Member& member, const EntityKey& target) {
    const UnitOrder* order = book_.OrderOf(member.Unit.Key);
    const auto* attack = order ? order->As<Task::Attack>() : nullptr;
    const auto* way = attack ? &attack->Interrupted : order ? order->As<Task::AttackMove>() : nullptr;
    if ((attack && attack->Target == target) || (way && way->Sought == target)) {
        book_.End(member.Unit.Key);
    }
}

void OrderCommands::Stop(const Member& member) {
    book_.End(member.Unit.Key);
    if (member.Definition.IsHarvester && hooks_.Harvesters) {
        hooks_.Harvesters->NotifyStop(member.Unit.Key);
    }
}

void OrderCommands::Send(const Member& member, UnitOrder order) {
    const EntityKey& unit = member.Unit.Key;
    if (member.Definition.IsHarvester && hooks_.Harvesters) {
        hooks_.Harvesters->NotifyManualMove(unit);
    }
    book_.Redirect(unit, std::move(order));
}

void OrderCommands::SendTo(const EntityKey& unit, const WorldPosition& place) {
    if (auto member = TryMember(unit)) {
        Gather({&*member, 1}, place);
        book_.Give(unit, {Task::Move{member->Shown}, member->Goal});
    }
}

}  // namespace Ordovan::Rules
