#include "Rules/Orders/UnitCombat.h"

#include <algorithm>
#include <utility>

#include "Base/Angles.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
#include "Rules/Orders/Tasks/FindBuilding.h"
#include "Rules/Orders/Tasks/StructureOrders.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Whoever is sent so near to a building means it, and all that stands around there.
constexpr double SentToBuilding = 24;
constexpr double BaseRadius = 96;
/// Between two looks of a unit at its enemy.
constexpr double LookSeconds = 0.5;
/// For how long a unit watches a fight after a look at it.
constexpr double WatchSeconds = 1;
/// Of its shortest range, how far a unit backs off from who is too near.
constexpr double BackOffFactor = 0.7;
/// Whoever is so near to an engineer goes to meet him. Others wait where he will come.
constexpr double MeetingDistance = 64;

}  // namespace

void UnitCombat::Tick(const std::vector<BuildingSnapshot>& buildings, const FightShare& share) {
    const double now = authority_.Now();
    combat_.LandBombs();
    retaliation_.Follow(now);
    assaults_.Follow(now);
    lookout_.ForgetTakeovers(now);
    crowd_.Refill();

    // A shot may end the match, and kill whoever comes later in the list.
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& unit : *entities) {
        if (unit.Key.Kind == EntityKind::Unit && share.Has(unit.Key, authority_.State().TeamOf(unit.Owner)) &&
            !hooks_.IsPassive(unit.Key)) {
            TakeTurn(unit, now);
        }
    }
    for (const BuildingSnapshot& building : buildings) {
        if (!share.Has(building.Key, building.Team)) {
            continue;
        }
        const auto shooter = building.IsBuilt ? combat_.TryShooter(building.Key) : std::nullopt;
        if (shooter && !Defend(*shooter)) {
            combat_.Idle(building.Key);
        }
    }
}

void UnitCombat::TakeTurn(const EntityState& unit, double now) {
    const bool isDecoy = UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy);
    const auto shooter = isDecoy ? std::nullopt : combat_.TryShooter(unit.Key);
    const UnitRecord* record = shooter ? nullptr : book_.Find(unit.Key);
    // Who only stands about takes nothing.
    if (record && !record->IsIdle() && UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer)) {
        assaults_.Watch(unit, now);
    }
    if (shooter && withdrawal_.TryEscape(*shooter, now)) {
        combat_.Idle(unit.Key);
    } else if (!shooter || !(hooks_.IsGarrisoned(unit.Key) ? FightFromInside(*shooter, now) : Fight(*shooter, now))) {
        combat_.Idle(unit.Key);
        withdrawal_.Consider(unit, shooter, now);
        if (shooter) {
            StayWithFighters(*shooter, now);
        }
    }
}

void UnitCombat::EndAttack(const EntityKey& unit, double now) {
    book_.Finish(unit);
    if (auto* back = book_.Doing<Task::GoBack>(unit)) {
        back->StaysUntil = now;
    }
}

void UnitCombat::StayWithFighters(const Shooter& shooter, double now) {
    auto* back = book_.Doing<Task::GoBack>(shooter.Entity.Key);
    if (!back || !back->StaysUntil) {
        return;
    }
    const auto cell = ground_.Grid().WorldToCell(shooter.Entity.Position);
    const HarmfulGround harmful{UnitDefinitions::Get(shooter.Entity.DefinitionId).IsPoisonedByCrystal(), shooter.Team};
    if (cell && !harmful.Includes(ground_.Grid(), *cell) && pursuits_.IsFightNear(shooter, now)) {
        back->StaysUntil = now + WatchSeconds;
    }
}

bool UnitCombat::Fight(const Shooter& shooter, double now) {
    const EntityKey& unit = shooter.Entity.Key;
    GoForHiddenGoal(shooter);
    const UnitOrder* order = book_.OrderOf(unit);
    if (const auto* board = order ? order->As<Task::Board>() : nullptr; board && board->Fight) {
        return FightBeside(board->Transport, shooter, now);
    }
    if (!order || order->LeavesRoomForFights()) {
        const bool isFighting = LookForFight(shooter, now) || BreakThrough(shooter, now);
        if (!isFighting) {
            GoOnThroughBase(shooter, now);
        }
        return isFighting;
    }
    if (const auto* move = order->As<Task::Move>()) {
        // Whoever drives backwards still faces those whom it leaves.
        return BreakThrough(shooter, now) ||
               (move->Reverse && FireAhead(shooter, GroundVector::Facing(shooter.Entity.HeadingRadians), now));
    }
    if (order->As<Task::AttackBridge>()) {
        return FollowBridgeAttack(shooter);
    }
    if (order->As<Task::Garrison>() && !order->TargetPos) {
        // Who waits at the door fights as if he were inside.
        return FightFromInside(shooter, now);
    }
    return order->As<Task::Attack>() && FollowAttack(shooter, now);
}

void UnitCombat::GoForHiddenGoal(const Shooter& shooter) {
    const EntityKey& unit = shooter.Entity.Key;
    const auto building = lookout_.FindHiddenGoal(shooter);
    if (!building || !combat_.CanTarget(shooter, *building) || lookout_.IsBeingTaken(shooter, building->Key) ||
        (hooks_.Structures && hooks_.Structures->CanTake(shooter.Entity, building->Key))) {
        return;
    }
    if (book_.Doing<Task::Attack>(unit)) {
        book_.Finish(unit);
    }
    UnitOrder attack{Task::Attack{building->Key, building->Position}};
    if (book_.Find(unit)->Next.empty()) {
        // Then it fights on for the place.
        UnitOrder then = *book_.OrderOf(unit);
        std::get<Task::AttackMove>(then.Task).UnseenPlace.reset();
        then.TargetPos = then.TargetPos.value_or(shooter.Entity.Position);
        book_.Interrupt(unit, std::move(attack), std::move(then));
    } else {
        book_.Change(unit, std::move(attack));
    }
}

bool UnitCombat::FightBeside(const EntityKey& carrier, const Shooter& soldier, double now) {
    const EntityKey& unit = soldier.Entity.Key;
    const bool isFighting = LookForFight(soldier, now);
    if (isFighting || book_.TargetOf(unit)) {
        return isFighting;
    }
    const auto enemy = hooks_.Carriers->FightOf(carrier);
    if (!enemy) {
        const auto place = authority_.State().TryGetLiving(carrier);
        if (place) {
            book_.Change(unit, {Task::Board{carrier}, place->Position});
        }
        return false;
    }
    if (!combat_.CanTarget(unit, *enemy)) {
        return false;
    }
    book_.Engage(soldier.Entity, *enemy);
    return FollowAttack(soldier, now);
}

bool UnitCombat::LookForFight(const Shooter& shooter, double now) {
    const auto enemy = lookout_.FindFight(shooter, now);
    if (!enemy) {
        return false;
    }
    book_.Engage(shooter.Entity, enemy->Key);
    return FollowAttack(shooter, now);
}

bool UnitCombat::FollowAttack(const Shooter& shooter, double now) {
    const EntityState& unit = shooter.Entity;
    UnitRecord& record = *book_.Find(unit.Key);
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    const bool isSentToPlace = !record.Next.empty() && record.Next.front().As<Task::AttackMove>();
    const bool isCalledOff = attack.IsAutomatic() && !attack.OpensWay && record.HoldsFire();
    if (isCalledOff || ((attack.IsAutomatic() || isSentToPlace) && lookout_.IsBeingTaken(shooter, attack.Target))) {
        EndAttack(unit.Key, now);
        return false;
    }
    auto target = authority_.State().TryGetLiving(attack.Target);
    if (const auto carrier = target ? std::nullopt : hooks_.CarrierOf(attack.Target)) {
        attack.Target = *carrier;
        target = authority_.State().TryGetLiving(*carrier);
    }
    if (const auto rival = target ? lookout_.FindRival(shooter, *target) : std::nullopt) {
        attack.LastSeen = attack.LastSeen ? attack.LastSeen : record.Order->TargetPos;
        book_.Engage(unit, rival->Key);
        return FollowAttack(shooter, now);
    }
    if (attack.IsAutomatic()) {
        target = Reconsider(attack, shooter, target, now);
    }
    if (target && combat_.CanAttack(shooter, *target)) {
        return ShootAt(record, shooter, *target, now);
    }
    if (!target || !combat_.CouldTarget(shooter, *target)) {
        // Perhaps a comrade is still fighting somebody.
        if (!TryJoinOthers(record, shooter)) {
            EndAttack(unit.Key, now);
        }
        return Fight(shooter, now);
    }
    return GoAfter(record, shooter, *target, now);
}

std::optional<EntityState> UnitCombat::Reconsider(Task::Attack& attack, const Shooter& shooter,
                                                  std::optional<EntityState> target, double now) {
    const auto choose = [&](const std::optional<EntityState>& other) {
        if (other) {
            attack.Target = other->Key;
            target = other;
        }
    };
    bool canAttack = target && combat_.CanAttack(shooter, *target);
    const auto urgent = lookout_.FindMoreUrgent(shooter, target, canAttack);
    choose(urgent);
    canAttack |= urgent.has_value();
    const bool mayNeverCome = !canAttack && assaults_.IsAwaited(attack.Target);
    if (target && (mayNeverCome || pursuits_.IsFree(shooter.Entity.Key, now))) {
        // Whoever shoots at comrades matters more than a power plant, and than an engineer before he comes.
        choose(lookout_.FindAssailant(shooter, mayNeverCome ? std::nullopt : target, now));
    }
    return target;
}

bool UnitCombat::ShootAt(UnitRecord& record, const Shooter& shooter, const EntityState& target, double now) {
    const EntityState& unit = shooter.Entity;
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    if (attack.IsAutomatic() && lookout_.IsLeftAlone(shooter, target)) {
        EndAttack(unit.Key, now);
        return false;
    }
    if (pursuits_.FollowsClosely(record, shooter, target, now)) {
        SendTo(record, unit, NextPlaceOf(target));
    } else if (record.IsMoving()) {
        record.Stay();
    }
    attack.LastSeen = target.Position;
    NoteBase(record, target);
    if (hooks_.Carriers) {
        hooks_.Carriers->SendIntoFight(unit, target);
    }
    FireAt(unit.Key, target, now);
    return true;
}

bool UnitCombat::GoAfter(UnitRecord& record, const Shooter& shooter, const EntityState& target, double now) {
    const EntityState& unit = shooter.Entity;
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    if (combat_.CanTarget(shooter, target)) {
        const bool isNear = GroundDistance(unit.Position, target.Position) <= MeetingDistance;
        attack.LastSeen = isNear ? NextPlaceOf(target) : assaults_.PlaceToMeet(target);
        if (BackOff(record, shooter, target.Position)) {
            return false;
        }
    }
    if (BreakThrough(shooter, now)) {
        return true;
    }
    if (pursuits_.GivesUp(record, shooter, now) || (!attack.LastSeen && !record.IsMoving())) {
        EndAttack(unit.Key, now);
        return false;
    }
    if (attack.LastSeen && now >= record.NextChase) {
        SendTo(record, unit, *std::exchange(attack.LastSeen, {}));
    }
    return !attack.IsAutomatic() && FireInPassing(record, shooter, now);
}

bool UnitCombat::TryJoinOthers(const UnitRecord& record, const Shooter& shooter) {
    const auto& attack = std::get<Task::Attack>(record.Order->Task);
    const auto place = attack.IsAutomatic() || !record.Next.empty() ? std::nullopt : record.Order->TargetPos;
    if (!place || !lookout_.IsFightAt(shooter, *place)) {
        return false;
    }
    book_.Change(shooter.Entity.Key, {Task::AttackMove{.Shown = *place, .Company = attack.Company}, place});
    return true;
}

bool UnitCombat::FireInPassing(const UnitRecord& record, const Shooter& shooter, double now) {
    if (!record.IsMoving()) {
        return false;
    }
    const EntityState& unit = shooter.Entity;
    const auto way = GroundVector::Between(unit.Position, *record.Order->TargetPos);
    // When it gets there, it has to be ready to fire.
    return way.Length() >= shooter.Reach + UnitDefinitions::Get(unit.DefinitionId).Speed * shooter.Weapon.Rate &&
           FireAhead(shooter, way, now);
}

bool UnitCombat::FireAhead(const Shooter& shooter, const GroundVector& way, double now) {
    const EntityKey& unit = shooter.Entity.Key;
    const bool mayFire = shooter.Weapon.MinRange == 0 && book_.Find(unit)->Stance != UnitStance::Standground;
    const auto enemy = mayFire ? lookout_.FindAhead(shooter, way) : std::nullopt;
    if (enemy) {
        FireAt(unit, *enemy, now);
    }
    return enemy.has_value();
}

void UnitCombat::NoteBase(const UnitRecord& record, const EntityState& building) const {
    const auto* march = building.Key.Kind == EntityKind::Building && !record.Next.empty()
                            ? record.Next.front().As<Task::AttackMove>()
                            : nullptr;
    if (march && march->Company && !march->Company->Base() &&
        GroundDistance(march->Shown, building.Position) <= SentToBuilding + combat_.EdgeOf(building)) {
        march->Company->FindBase(march->Shown);
    }
}

void UnitCombat::GoOnThroughBase(const Shooter& shooter, double now) {
    const EntityState& unit = shooter.Entity;
    const UnitRecord* record = book_.Find(unit.Key);
    const auto* march = record && record->Next.empty() ? record->Doing<Task::AttackMove>() : nullptr;
    const auto base = march && march->Company ? march->Company->Base() : std::nullopt;
    if (!base || GroundDistance(unit.Position, *base) > BaseRadius || !pursuits_.IsFree(unit.Key, now)) {
        return;
    }
    const auto building = lookout_.FindBuildingAt(shooter, *base, BaseRadius);
    if (building) {
        const Hull body = UnitGround::HullOf(*FactionCatalog::TryUnitFor(authority_.State(), unit));
        book_.TurnAside(
            unit, {Task::AttackMove{building->Position}, ground_.Sanitize(building->Position, body, unit.Position)});
    }
}

bool UnitCombat::FollowBridgeAttack(const Shooter& shooter) {
    const EntityState& unit = shooter.Entity;
    UnitRecord& record = *book_.Find(unit.Key);
    Bridge* bridge = std::get<Task::AttackBridge>(record.Order->Task).Bridge;
    if (bridge->IsDestroyed()) {
        book_.Finish(unit.Key);
        return false;
    }
    if (bridge->Carries(unit.Position) && !UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsAir)) {
        // It would fall with it.
        if (!record.IsMoving()) {
            SendTo(record, unit, bridge->NearestAnchor(unit.Position));
        }
        return false;
    }
    const WorldPosition aim = bridge->AimPointFrom(unit.Position);
    if (BackOff(record, shooter, aim)) {
        return false;
    }
    if (GroundDistance(unit.Position, aim) > shooter.Reach) {
        SendTo(record, unit, aim);
        return false;
    }
    if (record.IsMoving()) {
        record.Stay();
    }
    combat_.TryFireAtStructure(unit.Key, aim, 0, [bridge](double damage) { bridge->TakeHit(damage); });
    return true;
}

bool UnitCombat::BreakThrough(const Shooter& shooter, double now) {
    const EntityState& unit = shooter.Entity;
    const UnitRecord* record = book_.Find(unit.Key);
    const auto barrier = record && record->Order ? FindBarrier(unit, *record) : std::nullopt;
    if (!barrier || !combat_.CanAttack(shooter, *barrier)) {
        return false;
    }
    book_.TurnAside(unit, {Task::Attack{.Target = barrier->Key, .Post = book_.HomeOf(unit), .OpensWay = true}});
    return FollowAttack(shooter, now);
}

std::optional<EntityState> UnitCombat::FindBarrier(const EntityState& unit, const UnitRecord& record) const {
    const MatchState& state = authority_.State();
    if (record.Journey.Barrier) {
        return state.TryGetLiving({state.MatchUid(), EntityKind::Building, *record.Journey.Barrier});
    }
    const auto* attack = record.Order->As<Task::Attack>();
    const auto target = attack ? state.TryGetLiving(attack->Target) : std::nullopt;
    if (!target) {
        return std::nullopt;
    }
    const Hull body = UnitGround::HullOf(*FactionCatalog::TryUnitFor(state, unit));
    if (body.IsAir || !HasArrived(unit.Position, ground_.Sanitize(target->Position, body, unit.Position))) {
        return std::nullopt;
    }
    // Nobody gets nearer to it: whatever stands between is packed tight.
    const auto way = GroundVector::Between(unit.Position, target->Position);
    for (double part = 0; part < 1; part += ground_.Grid().GridSize() / 2 / way.Length()) {
        const auto building = FindBuilding(state, ground_.Grid(), way.Scaled(part).From(unit.Position));
        if (building && building->Key != target->Key) {
            return building;
        }
    }
    return std::nullopt;
}

WorldPosition UnitCombat::NextPlaceOf(const EntityState& enemy) const {
    const UnitRecord* record = book_.Find(enemy.Key);
    const UnitDefinition* unit =
        record && record->IsMoving() ? FactionCatalog::TryUnitFor(authority_.State(), enemy) : nullptr;
    const GroundVector step = GroundVector::Facing(enemy.HeadingRadians).Scaled(unit ? unit->Speed * LookSeconds : 0);
    return step.From(enemy.Position);
}

void UnitCombat::SendTo(UnitRecord& record, const EntityState& unit, const WorldPosition& place) {
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(authority_.State(), unit);
    const WorldPosition goal = ground_.Sanitize(place, UnitGround::HullOf(*definition), unit.Position);
    if (!record.IsMoving() || !ground_.SameCell(*record.Order->TargetPos, goal)) {
        record.GoTo(goal);
    }
}

bool UnitCombat::BackOff(UnitRecord& record, const Shooter& shooter, const WorldPosition& target) {
    const EntityState& unit = shooter.Entity;
    const double distance = GroundDistance(unit.Position, target);
    if (distance >= shooter.Weapon.MinRange) {
        return false;
    }
    if (distance > 0.1) {
        const Hull body = UnitGround::HullOf(*FactionCatalog::TryUnitFor(authority_.State(), unit));
        const GroundVector away =
            GroundVector::Between(target, unit.Position).Scaled(BackOffFactor * shooter.Weapon.MinRange / distance);
        // Straight back, or past whatever stands behind it.
        WorldPosition farthest = unit.Position;
        for (const double degrees : {0, 45, -45, 90, -90}) {
            const WorldPosition place =
                ground_.Sanitize(away.Turned(ToRadians(degrees)).From(unit.Position), body, unit.Position);
            if (GroundDistance(place, target) > GroundDistance(farthest, target) + 1) {
                farthest = place;
            }
        }
        SendTo(record, unit, farthest);
    }
    return true;
}

bool UnitCombat::FightFromInside(const Shooter& soldier, double now) {
    const EntityKey& unit = soldier.Entity.Key;
    const UnitRecord* record = book_.Find(unit);
    const auto* attack = book_.Doing<Task::Attack>(unit);
    const auto target = attack ? authority_.State().TryGetLiving(attack->Target) : std::nullopt;
    if (target && combat_.CanAttack(soldier, *target)) {
        FireAt(unit, *target, now);
        return true;
    }
    if (attack) {
        book_.Finish(unit);
    }
    return (!record || record->Stance != UnitStance::Standground) && Defend(soldier);
}

bool UnitCombat::Defend(const Shooter& building) {
    const EntityKey& key = building.Entity.Key;
    const auto last = defenseTargets_.find(key);
    const auto current = last != defenseTargets_.end() ? std::optional(last->second) : std::nullopt;
    const auto target = lookout_.FindInReach(building, current);
    if (!target) {
        defenseTargets_.erase(key);
        return false;
    }
    defenseTargets_[key] = target->Key;
    Shoot(key, *target);
    return true;
}

std::optional<CombatFireReceipt> UnitCombat::Shoot(const EntityKey& attacker, const EntityState& target) {
    const auto receipt = combat_.TryFire(attacker, target.Key);
    if (receipt) {
        assaults_.Report(attacker, target, book_.SceneOf(target), receipt->LastImpactAt.value_or(authority_.Now()));
    }
    return receipt;
}

void UnitCombat::FireAt(const EntityKey& unit, const EntityState& target, double now) {
    const auto receipt = Shoot(unit, target);
    if (receipt && target.Key.Kind == EntityKind::Unit) {
        retaliation_.Note(target, unit, receipt->LastImpactAt, now);
    }
}

std::optional<Threat> UnitCombat::FindThreat(EntityState harvester, const WorldPosition& place) {
    harvester.Position = place;
    const auto enemies = withdrawal_.FindThreats(harvester);
    if (!enemies) {
        return std::nullopt;
    }
    const double now = authority_.Now();
    const bool hasHelp = !enemies->empty() && pursuits_.CanDriveOff(enemies->front(), harvester, now);
    WorldPosition nearest = place;
    double distance = std::numeric_limits<double>::infinity();
    double strength = 0;
    for (const Shooter& enemy : *enemies) {
        const EntityKey& key = enemy.Entity.Key;
        strength += 1 / combat_.SecondsToKill(enemy, harvester);
        if (GroundDistance(enemy.Entity.Position, place) < distance) {
            nearest = enemy.Entity.Position;
            distance = GroundDistance(nearest, place);
        }
        // Whoever is shooting at others is their business.
        if (hasHelp && assaults_.VictimOf(key).value_or(harvester.Key) == harvester.Key) {
            assaults_.Report(key, harvester, assaults_.SceneOf(key).value_or(place), now);
        }
    }
    return Threat{nearest, 1 / strength};
}

std::optional<EntityKey> UnitCombat::GetTarget(const EntityKey& attacker) const {
    const MatchState& state = authority_.State();
    if (!state.TryGetLiving(attacker)) {
        return std::nullopt;
    }
    if (attacker.Kind == EntityKind::Unit) {
        return book_.TargetOf(attacker);
    }
    const auto target = defenseTargets_.find(attacker);
    return target != defenseTargets_.end() && combat_.CanAttack(attacker, target->second)
               ? std::optional(target->second)
               : std::nullopt;
}

}  // namespace Ordovan::Rules
