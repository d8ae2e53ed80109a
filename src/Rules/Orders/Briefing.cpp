#include "Rules/Orders/Briefing.h"

#include <algorithm>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Economy/Takeover.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Ground/Reversing.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Orders/Marching/Escorts.h"
#include "Rules/Orders/Tasks/CaptureOrders.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
#include "Rules/Orders/Tasks/FindBuilding.h"
#include "Rules/Orders/Tasks/StructureOrders.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Dogs stay that far from an enemy whom they can't hurt.
constexpr double LookOnDistance = 28;
/// An aircraft goes on fighting so near to where it was sent from.
constexpr double PatrolRadius = 64;
/// Whoever is hurt so near to where a medic is sent is meant.
constexpr double PatientRadius = 6;
/// Whoever can't ride stays when the others get into a carrier so near, and else comes along.
constexpr double CarrierRadius = 48;
/// World units a second.
constexpr double LeastHeadway = 8;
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

/// Harvesters and others without a weapon run away from an army, and don't wait for it.
bool CanOnlyFlee(const EntityState& enemy) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(enemy.DefinitionId);
    return unit && unit->Damage <= 0;
}

/// Whoever goes after a dog or a light vehicle that gains so much on them only runs into the arms of others. A tank
/// that flees is worth the way.
bool Outruns(const UnitDefinition& enemy, const UnitDefinition& unit) {
    return enemy.ArmorType != ArmorType::HeavyVehicle && enemy.Speed - unit.Speed >= LeastHeadway;
}

}  // namespace

bool Briefing::TrySendToStructure(const Member& member, const Mission& mission) {
    const auto order = hooks_.Structures->TryOrder(mission.Command, member.Unit);
    if (order) {
        Send(member, mission, *order);
    }
    return order.has_value();
}

void Briefing::Tell(const Member& member, const Mission& mission, std::ptrdiff_t number) {
    switch (mission.Kind()) {
        case CommandKind::Scatter:
            return Scatter(member, number);
        case CommandKind::AttackTarget:
            return Attack(member, mission);
        case CommandKind::Stop:
            return Stop(member, mission);
        case CommandKind::AttackMove:
            return AttackMove(member, mission);
        case CommandKind::Move:
        case CommandKind::ReverseMove:
        case CommandKind::EnterStructure:
            return Move(member, mission);
        case CommandKind::AttackStructure:
            // They shoot a bridge down, or go for the building that was last seen there.
            if (!hooks_.IsOnBridge(mission.Place())) {
                AttackMove(member, mission);
            } else if (member.Definition.Damage <= 0) {
                // A dog can't help, and stays off what the others shoot down.
                ComeBehind(member, mission, {mission.Company, member.Unit.Position, mission.Meeting});
            }
            return;
        case CommandKind::LoadTransport:
            return ComeToCarrier(member, mission);
        default:
            return;
    }
}

void Briefing::ComeToCarrier(const Member& member, const Mission& mission) {
    const bool isFar = GroundDistance(member.Unit.Position, mission.Meeting) > CarrierRadius;
    if (isFar && !mission.IsAfterRest() && !member.Definition.IsTransport && !member.Definition.IsHarvester) {
        Send(member, mission, {Task::Move{.Shown = member.Shown}, member.Goal, mission.Meeting});
    }
}

void Briefing::Stop(const Member& member, const Mission& mission) {
    book_.End(member.Unit.Key);
    // Orders to an army stop no harvester for good that was selected with it.
    if (member.Definition.IsHarvester && mission.Company->Fighters().empty()) {
        hooks_.Harvesters->NotifyStop(member.Unit.Key);
    }
}

void Briefing::Move(const Member& member, const Mission& mission) {
    const CommandKind kind = mission.Kind();
    // Where it will stand after the rest, nobody knows yet.
    const bool reverses = kind == CommandKind::ReverseMove || (kind == CommandKind::Move && !mission.IsAfterRest() &&
                                                               ShouldAutoReverse(member.Unit, member.Goal));
    const WorldPosition& place = mission.Place();
    const auto building = FindBuilding(state_, ground_.Grid(), place);
    const bool isToDepot = building && IsDepotOf(member.Unit, *building);
    // Whoever flees or comes home waits for nobody.
    const bool isIntoDark = kind == CommandKind::Move && !hooks_.IsInSight(mission.Team(), place);
    const Task::Move move{.Shown = member.Shown,
                          .Reverse = reverses && member.Definition.IsGroundVehicle(),
                          .Depot = isToDepot ? std::optional(building->Key) : std::nullopt,
                          .Patient = isToDepot ? std::nullopt : FindPatient(member, mission),
                          .Group = mission.Company};
    Send(member, mission, {move, member.Goal, mission.Meeting, isIntoDark ? mission.Company : nullptr});
    // One that is sent to a depot with others may need no repair.
    const bool isForOthers = isToDepot || !mission.Company->Fighters().empty();
    if (member.Definition.IsHarvester && isForOthers && !mission.IsAfterRest()) {
        hooks_.Harvesters->NotifyCalledAlong(member.Unit.Key);
    }
}

std::optional<EntityKey> Briefing::FindPatient(const Member& member, const Mission& mission) const {
    const bool isHelper = member.Definition.Heals || member.Definition.Repairs;
    if (!isHelper || mission.Kind() != CommandKind::Move || !mission.Company->Fighters().empty()) {
        return std::nullopt;
    }
    const auto patient = state_.FindNearest(mission.Place(), [&](const EntityState& unit) {
        return unit.Key.Kind == EntityKind::Unit && unit.IsAlive() && unit.Key != member.Unit.Key &&
               state_.TeamOf(unit.Owner) == mission.Team() && NeedsHelpOf(unit, member.Definition);
    });
    return patient && GroundDistance(patient->Position, mission.Place()) < PatientRadius ? std::optional(patient->Key)
                                                                                         : std::nullopt;
}

void Briefing::AttackMove(const Member& member, const Mission& mission) {
    const WorldPosition& place = mission.Place();
    const bool isForBuilding = mission.Kind() == CommandKind::AttackStructure;
    const auto building = isForBuilding ? FindBuilding(state_, ground_.Grid(), place) : std::nullopt;
    if (building && member.Definition.IsTransport && mission.Company->IsOnGround() &&
        hooks_.Captures->CanTake(member.Unit, building->Key)) {
        // The others fight: it would lose its engineer.
        return ComeBehind(member, mission, {mission.Company, member.Unit.Position, member.Shown}, place);
    }
    if (member.Definition.Damage > 0) {
        UnitOrder order{Task::AttackMove{member.Shown}, member.Goal, mission.Meeting, mission.Company,
                        isForBuilding ? std::optional(place) : std::nullopt};
        // Whoever is shooting at somebody on its way goes on with that: it would meet them again at its next step.
        return IsInFight(member.Unit.Key) && !mission.IsAfterRest()
                   ? book_.ReplaceRest(member.Unit.Key, std::move(order))
                   : Send(member, mission, std::move(order));
    }
    const auto buildingAt = member.Definition.IsEngineer ? std::optional(place) : std::nullopt;
    if (mission.Company->Fighters().empty()) {
        const auto back = std::make_shared<const UnitOrder>(UnitOrder{Task::GetAway{}, member.Unit.Position});
        const Task::Move move{.Shown = member.Shown, .IfGone = isForBuilding ? back : nullptr};
        Send(member, mission, {move, member.Goal, mission.Meeting, nullptr, buildingAt});
    } else {
        ComeBehind(member, mission, {mission.Company, member.Unit.Position, member.Shown}, buildingAt);
    }
}

void Briefing::ComeBehind(const Member& member, const Mission& mission, Task::Escort escort,
                          const std::optional<WorldPosition>& buildingAt) {
    // A harvester would be there before them: it goes on with its work.
    if (!member.Definition.IsHarvester) {
        Send(member, mission, {.Task = std::move(escort), .BuildingAt = buildingAt});
    }
}

bool Briefing::IsInFight(const EntityKey& unit) const {
    const auto* attack = book_.Doing<Task::Attack>(unit);
    return attack && attack->IsAutomatic() && combat_.CanAttack(unit, attack->Target);
}

/// Apart in all directions, the same each time. Afterwards, everybody goes on with what they were doing.
void Briefing::Scatter(const Member& member, std::ptrdiff_t number) {
    const double angle = ToRadians(static_cast<double>(number) * ScatterDegrees);
    const WorldPosition& from = member.Unit.Position;
    const WorldPosition place{from.X + ScatterDistance * Cos(angle), from.Y, from.Z + ScatterDistance * Sin(angle)};
    book_.PutOff(member.Unit.Key);
    book_.Change(member.Unit.Key, {Task::GetAway{}, ground_.Sanitize(place, member.Body)});
}

void Briefing::Attack(const Member& member, const Mission& mission) {
    const EntityState& unit = member.Unit;
    const auto target = state_.TryGetLiving(std::get<Payload::UnitsTarget>(mission.Command.Request.Payload).Target);
    const UnitDefinition& definition = member.Definition;
    if (target && CanOnlyFlee(*target)) {
        mission.Company->Hurry();
    }
    if (target && definition.Damage <= 0 && !mission.Company->Fighters().empty()) {
        return ComeBehind(member, mission, {mission.Company, unit.Position, target->Position});
    }
    const auto shooter = target ? combat_.TryShooter(unit.Key) : std::nullopt;
    if (!shooter) {
        return;
    }
    if (!combat_.CouldTarget(*shooter, *target)) {
        if (definition.TargetsOnly && !UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsAir)) {
            ComeAlong(member, mission, hooks_.LastSeen(shooter->Team, target->Key).value_or(target->Position));
        }
        return;
    }
    const auto seen = combat_.CanTarget(*shooter, *target) ? std::optional(target->Position)
                                                           : hooks_.LastSeen(shooter->Team, target->Key);
    if (!seen) {
        return;
    }
    const bool isNear = !mission.IsAfterRest() && (combat_.CanAttack(*shooter, *target) ||
                                                   GroundDistance(unit.Position, *seen) < shooter->Weapon.MinRange);
    const auto goal = isNear || hooks_.IsGarrisoned(unit.Key)
                          ? std::nullopt
                          : std::optional(ground_.Sanitize(*seen, member.Body, unit.Position));
    const bool isAboveUs = !member.Body.IsAir && UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsAir);
    const UnitDefinition* enemy = FactionCatalog::TryUnitFor(state_, *target);
    const bool getsAway = isAboveUs || (enemy && Outruns(*enemy, definition));
    const Task::Attack attack{.Target = target->Key, .LastSeen = seen, .FoundAt = getsAway ? seen : std::nullopt};
    // Dogs run for their prey.
    const bool goesAlone = isAboveUs || definition.TargetsOnly;
    Send(member, mission, {.Task = attack, .TargetPos = goal, .Company = goesAlone ? nullptr : mission.Company});
}

void Briefing::ComeAlong(const Member& member, const Mission& mission, const WorldPosition& enemy) {
    const WorldPosition place = GroundVector::Between(enemy, member.Unit.Position).AtMost(LookOnDistance).From(enemy);
    Send(member, mission,
         {.Task = Task::AttackMove{ground_.OnLand(place, member.Body)},
          .TargetPos = ground_.Sanitize(place, member.Body),
          .Company = mission.Company});
}

void Briefing::MarchTogether(const Member& member, const std::shared_ptr<Company>& company) {
    UnitRecord* record = book_.Find(member.Unit.Key);
    const UnitOrder* last = record && !record->Next.empty() ? &record->Next.back() : nullptr;
    const auto goal = last && company->Includes(*last) ? last->Goal() : std::nullopt;
    if (!goal) {
        return;
    }
    const auto join = [&](UnitOrder& order) {
        const auto* move = order.As<Task::Move>();
        // Whoever withdraws first, or needs repair, waits for nobody.
        if (move && !move->Reverse && !move->Depot && order.TargetPos &&
            GroundDistance(*order.TargetPos, *goal) < GroundDistance(member.Unit.Position, *goal)) {
            order.Company = company;
        }
    };
    join(*record->Order);
    std::ranges::for_each(record->Next, join);
}

void Briefing::Send(const Member& member, const Mission& mission, UnitOrder order) {
    const EntityKey& unit = member.Unit.Key;
    const auto place = order.SharedGoal ? order.SharedGoal : order.TargetPos;
    const WorldPosition home = book_.LastPlaceOf(member.Unit);
    const bool isWithArmy = order.Company && order.Company->IsOnGround();
    const auto* attack = order.As<Task::Attack>();
    const auto target = attack ? state_.TryGetEntity(attack->Target) : std::nullopt;
    const bool isForAircraft = target && UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsAir);
    bool hasBegun = true;
    if (!mission.IsAfterRest()) {
        book_.Redirect(member.Unit, std::move(order));
    } else {
        // To take the control point where it stands is also something that it does.
        const bool mayTakePoint = !member.Body.IsAir && !member.Definition.IsHarvester && book_.IsIdle(unit);
        const WorldPosition& here = member.Unit.Position;
        if (mayTakePoint && hooks_.IsTakingPoint(here, mission.Team()).value_or(false)) {
            book_.Give(unit, {Task::TakePoint{here, state_.Now()}});
        }
        hasBegun = book_.Append(unit, std::move(order));
    }
    const bool isForAttack =
        mission.Kind() == CommandKind::AttackTarget || mission.Kind() == CommandKind::AttackStructure;
    if (member.Body.IsAir && !isWithArmy && isForAttack) {
        // Over the enemy's base, it wouldn't last long. Near its own, there may be others to shoot, and wherever
        // aircraft are.
        const bool mayFight = !place || GroundDistance(*place, home) <= PatrolRadius || isForAircraft;
        book_.Append(unit, {mayFight ? UnitTask(Task::GoBack{}) : Task::GetAway{}, home});
    }
    if (!hasBegun) {
        return;
    }
    if (member.Definition.IsHarvester) {
        hooks_.Harvesters->NotifyManualMove(unit, *place);
    }
    if (member.Definition.IsTransport) {
        hooks_.Carriers->Leave(unit);
    }
}

}  // namespace Ordovan::Rules
