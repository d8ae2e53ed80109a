#include "Rules/Orders/UnitCombat.h"

#include <algorithm>
#include <utility>

#include "Base/Angles.h"
#include "Match/Entities/GroundVector.h"
#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Dogs, who have to touch their enemies, go for them from here, also on their way to a fight.
constexpr double LeastLookout = 20;
/// Whoever is sent so near to a building means it, and all that stands around there.
constexpr double SentToBuilding = 24;
constexpr double BaseRadius = 96;
/// Whoever is so near to where somebody was attacked has come with him.
constexpr double CompanionRadius = 24;
/// Between two looks of a unit at its enemy.
constexpr double LookSeconds = 0.5;
/// For how long a unit watches a fight after a look at it.
constexpr double WatchSeconds = 1;
/// Of its shortest range, how far a unit backs off from who is too near.
constexpr double BackOffFactor = 0.7;
/// In seconds: nobody falls behind his army for a building that takes longer.
constexpr double LongestStop = 60;
/// The same for those who together hardly hurt a harvester beside their way.
constexpr double LongestHunt = 30;
/// Whoever is so near to an engineer goes to meet him. Others wait where he will come.
constexpr double MeetingDistance = 64;
constexpr std::size_t MaxPendingRetaliations = 256;

/// Decoys look armed, and are not.
bool OnlyPretends(const EntityState& unit) {
    return UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy);
}

/// The unit's army is far ahead, and alone it would hardly ever shoot that building down.
bool IsHeldUpBy(const EntityState& enemy, const Shooter& shooter, const OrderBook& book, const CombatRules& combat) {
    const UnitRecord* record = book.Find(shooter.Entity.Key);
    const UnitOrder* errand = record && enemy.Key.Kind == EntityKind::Building ? record->Errand() : nullptr;
    const Company* company = errand ? errand->MarchesWith() : nullptr;
    return company && combat.SecondsToKill(shooter, enemy) > LongestStop &&
           company->HasLeftBehind(*record, shooter.Entity.Position);
}

/// The unit and its comrades have somewhere to go, and would stand there for minutes before somebody who harms nobody.
bool WouldDetain(const EntityState& enemy, const Shooter& shooter, const OrderBook& book, const CombatRules& combat) {
    const UnitRecord* record = book.Find(shooter.Entity.Key);
    const UnitOrder* errand = record && enemy.Key.Kind == EntityKind::Unit ? record->Errand() : nullptr;
    const Company* company = errand && errand->As<Task::AttackMove>() ? errand->MarchesWith() : nullptr;
    return company && errand->TargetPos &&
           GroundDistance(*errand->TargetPos, enemy.Position) > UnitCombat::ArrivalRadius &&
           combat.OnlyScratches(shooter, enemy) && combat.UrgencyOf(shooter, enemy) == Urgency::Harmless &&
           combat.SecondsToKill(shooter, enemy) > LongestHunt * static_cast<double>(company->Fighters().size());
}

}  // namespace

void UnitCombat::Tick(const std::vector<BuildingSnapshot>& buildings, const FightShare& share) {
    const double now = authority_.Now();
    combat_.LandBombs();
    ProcessPendingRetaliations(now);
    assaults_.Follow(now);
    std::erase_if(takeovers_, [now](const Takeover& takeover) { return takeover.Until <= now; });
    crowd_.Refill();

    // A shot may end the match, and kill whoever comes later in the list.
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& unit : *entities) {
        if (unit.Key.Kind != EntityKind::Unit || !share.Has(unit.Key, authority_.State().TeamOf(unit.Owner)) ||
            hooks_.IsPassive(unit.Key)) {
            continue;
        }
        const auto shooter = OnlyPretends(unit) ? std::nullopt : combat_.TryShooter(unit.Key);
        const UnitRecord* record = shooter ? nullptr : book_.Find(unit.Key);
        // Who only stands about takes nothing.
        if (record && !record->IsIdle() && UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer)) {
            assaults_.Watch(unit, now);
            NoteTakeover(unit, *record, now);
        }
        if (shooter && withdrawal_.TryEscape(*shooter, now)) {
            combat_.Idle(unit.Key);
            continue;
        }
        if (!shooter || !(hooks_.IsGarrisoned(unit.Key) ? FightFromInside(*shooter, now) : Fight(*shooter, now))) {
            combat_.Idle(unit.Key);
            withdrawal_.Consider(unit, shooter, now);
            if (shooter) {
                StayWithFighters(*shooter, now);
            }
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

void UnitCombat::NoteTakeover(const EntityState& engineer, const UnitRecord& record, double now) {
    const auto* capture = record.Doing<Task::Capture>();
    const auto building = capture ? authority_.State().TryGetLiving(capture->Building) : std::nullopt;
    if (building && !BuildingDefinitions::Has(building->DefinitionId, &BuildingDefinition::IsDefense)) {
        takeovers_.push_back({building->Key, authority_.State().TeamOf(engineer.Owner), now + WatchSeconds});
    }
}

bool UnitCombat::IsBeingTaken(const Shooter& shooter, const EntityKey& building) const {
    return std::ranges::any_of(takeovers_, [&](const Takeover& takeover) {
        return takeover.Building == building && takeover.Team == shooter.Team;
    });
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
    if (const auto building = FindHiddenGoal(shooter);
        building && combat_.CanTarget(shooter, *building) && !IsBeingTaken(shooter, building->Key)) {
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
    if (order->As<Task::Move>()) {
        return BreakThrough(shooter, now);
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
    Engage(soldier.Entity, *enemy);
    return FollowAttack(soldier, now);
}

bool UnitCombat::LookForFight(const Shooter& shooter, double now) {
    const EntityKey& unit = shooter.Entity.Key;
    const UnitRecord* record = book_.Find(unit);
    const UnitStance stance = record ? record->Stance : UnitStance::Aggressive;
    if (stance == UnitStance::Standground && !book_.Doing<Task::AttackMove>(unit)) {
        return false;
    }
    const bool isFree = pursuits_.IsFree(unit, now);
    const double lookout = std::max(shooter.Reach, shooter.Weapon.Range * Pursuits::AcquisitionFactor);
    const bool chases = (!book_.OrderOf(unit) || lookout < LeastLookout) && isFree;
    const double radius = chases ? std::max(lookout, LeastLookout) : shooter.Reach;
    const std::vector<EntityKey> enemies = EnemiesNear(shooter, radius);
    auto target = FindTarget(shooter, enemies);
    if (!target && chases) {
        target = FindQuarry(shooter, enemies, radius);
    } else if (!target && isFree && record && record->IsOnWatch()) {
        std::vector<EntityKey> left = EnemiesNear(shooter, ArrivalRadius);
        std::erase_if(left, [](const EntityKey& enemy) { return enemy.Kind != EntityKind::Building; });
        target = FindQuarry(shooter, left, ArrivalRadius);
    }
    auto enemy = target ? authority_.State().TryGetLiving(*target) : std::nullopt;
    if (isFree && (!enemy || combat_.UrgencyOf(shooter, *enemy) >= Urgency::Harmless)) {
        // Comrades need help, also beside a power plant.
        const auto assailant = FindAssailant(shooter, enemy.has_value(), now);
        target = assailant ? assailant : target;
        enemy = target ? authority_.State().TryGetLiving(*target) : std::nullopt;
    }
    if (!enemy || IsPassedBy(shooter, *enemy) || IsHeldUpBy(*enemy, shooter, book_, combat_) ||
        WouldDetain(*enemy, shooter, book_, combat_)) {
        return false;
    }
    Engage(shooter.Entity, *target);
    return FollowAttack(shooter, now);
}

void UnitCombat::Engage(const EntityState& unit, const EntityKey& enemy) {
    book_.TurnAside(unit, {Task::Attack{enemy, {}, book_.HomeOf(unit)}});
}

bool UnitCombat::FollowAttack(const Shooter& shooter, double now) {
    const EntityState& unit = shooter.Entity;
    UnitRecord& record = *book_.Find(unit.Key);
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    const bool isSentToPlace = !record.Next.empty() && record.Next.front().As<Task::AttackMove>();
    if ((attack.IsAutomatic() || isSentToPlace) && IsBeingTaken(shooter, attack.Target)) {
        EndAttack(unit.Key, now);
        return false;
    }
    auto target = authority_.State().TryGetLiving(attack.Target);
    if (const auto carrier = target ? std::nullopt : hooks_.CarrierOf(attack.Target)) {
        attack.Target = *carrier;
        target = authority_.State().TryGetLiving(*carrier);
    }
    if (const auto rival = target ? FindRival(record, shooter, *target) : std::nullopt) {
        attack.LastSeen = attack.LastSeen ? attack.LastSeen : record.Order->TargetPos;
        Engage(unit, *rival);
        return FollowAttack(shooter, now);
    }
    bool canAttack = target && combat_.CanAttack(shooter, *target);
    if (const auto other = attack.IsAutomatic() ? FindMoreUrgent(shooter, target, canAttack) : std::nullopt) {
        attack.Target = other->Key;
        target = other;
        canAttack = true;
    }
    const bool mayNeverCome = !canAttack && assaults_.IsAwaited(attack.Target);
    if (attack.IsAutomatic() && target && (mayNeverCome || pursuits_.IsFree(unit.Key, now))) {
        // Whoever shoots at comrades matters more than a power plant, and than an engineer before he comes.
        attack.Target = FindAssailant(shooter, !mayNeverCome, now).value_or(attack.Target);
        target = authority_.State().TryGetLiving(attack.Target);
        canAttack = target && combat_.CanAttack(shooter, *target);
    }
    const auto wouldBlowUp = [&] {
        return UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsSupplyTruck) &&
               WouldHarmComrades(shooter, target->Key);
    };
    const bool isLeftAlone =
        canAttack && attack.IsAutomatic() && (IsHeldUpBy(*target, shooter, book_, combat_) || wouldBlowUp());
    if (isLeftAlone) {
        EndAttack(unit.Key, now);
        return false;
    }
    if (canAttack) {
        if (pursuits_.FollowsClosely(record, shooter, *target, now)) {
            SendTo(record, unit, NextPlaceOf(*target));
        } else if (record.IsMoving()) {
            record.Stay();
        }
        attack.LastSeen = target->Position;
        NoteBase(record, *target);
        if (hooks_.Carriers) {
            hooks_.Carriers->SendIntoFight(unit, *target);
        }
        FireAt(unit.Key, *target, now);
        return true;
    }
    if (!target || !combat_.CouldTarget(shooter, *target)) {
        // Perhaps a comrade is still fighting somebody.
        if (!TryJoinOthers(record, shooter)) {
            EndAttack(unit.Key, now);
        }
        return Fight(shooter, now);
    }
    if (combat_.CanTarget(shooter, *target)) {
        const bool isNear = GroundDistance(unit.Position, target->Position) <= MeetingDistance;
        attack.LastSeen = isNear ? NextPlaceOf(*target) : assaults_.PlaceToMeet(*target);
        if (BackOff(record, shooter, target->Position)) {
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
    // Whoever is near sees them himself.
    if (!place || GroundDistance(shooter.Entity.Position, *place) <= shooter.Reach + CompanionRadius) {
        return false;
    }
    Shooter there = shooter;
    there.Entity.Position = *place;
    std::vector<EntityKey> others = EnemiesNear(there, CompanionRadius);
    std::erase_if(others, [](const EntityKey& enemy) { return enemy.Kind == EntityKind::Building; });
    const auto next = FindQuarry(there, others);
    const auto enemy = next ? authority_.State().TryGetLiving(*next) : std::nullopt;
    if (!enemy || combat_.UrgencyOf(shooter, *enemy) >= Urgency::Harmless) {
        return false;
    }
    book_.Change(shooter.Entity.Key, {Task::AttackMove{.Shown = *place, .Company = attack.Company}, place});
    return true;
}

std::optional<EntityKey> UnitCombat::FindRival(const UnitRecord& record, const Shooter& shooter,
                                               const EntityState& target) const {
    const auto& attack = std::get<Task::Attack>(record.Order->Task);
    const auto isDangerous = [&](const EntityKey& comrade) {
        const auto fighter = combat_.TryShooter(comrade);
        return fighter && combat_.CouldTarget(*fighter, target) && !combat_.OnlyScratches(*fighter, target);
    };
    if (!attack.Company || record.Stance == UnitStance::Standground || !combat_.OnlyScratches(shooter, target) ||
        std::ranges::none_of(attack.Company->Fighters(), isDangerous)) {
        return std::nullopt;
    }
    const auto rival = FindTarget(shooter, EnemiesNear(shooter, shooter.Reach));
    const auto enemy = rival ? authority_.State().TryGetLiving(*rival) : std::nullopt;
    return enemy && combat_.UrgencyOf(shooter, *enemy) < combat_.UrgencyOf(shooter, target) ? rival : std::nullopt;
}

bool UnitCombat::FireInPassing(const UnitRecord& record, const Shooter& shooter, double now) {
    const EntityState& unit = shooter.Entity;
    if (!record.IsMoving() || shooter.Weapon.MinRange > 0 || record.Stance == UnitStance::Standground) {
        return false;
    }
    const auto way = GroundVector::Between(unit.Position, *record.Order->TargetPos);
    // When it gets there, it has to be ready to fire.
    if (way.Length() < shooter.Reach + UnitDefinitions::Get(unit.DefinitionId).Speed * shooter.Weapon.Rate) {
        return false;
    }
    std::vector<EntityKey> enemies = EnemiesNear(shooter, shooter.Reach);
    // Nobody fires back at pursuers while he runs. Others may have shot somebody dead a moment ago.
    std::erase_if(enemies, [&](const EntityKey& key) {
        const auto enemy = authority_.State().TryGetLiving(key);
        return !enemy || way.Dot(GroundVector::Between(unit.Position, enemy->Position)) < 0;
    });
    const auto target = FindTarget(shooter, enemies);
    const auto enemy = target ? authority_.State().TryGetLiving(*target) : std::nullopt;
    if (!enemy || combat_.UrgencyOf(shooter, *enemy) >= Urgency::Harmless) {
        return false;
    }
    FireAt(unit.Key, *enemy, now);
    return true;
}

void UnitCombat::NoteBase(const UnitRecord& record, const EntityState& building) const {
    const auto* march = building.Key.Kind == EntityKind::Building && !record.Next.empty()
                            ? record.Next.front().As<Task::AttackMove>()
                            : nullptr;
    if (march && march->Company && !march->Company->Base() &&
        GroundDistance(march->Shown, building.Position) <= SentToBuilding + EdgeOf(building)) {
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
    std::vector<EntityKey> left;
    crowd_.Buildings().ForEachNear(*base, BaseRadius, [&](const SpatialBody& body) {
        if (body.Team != 0 && body.Team != shooter.Team && GroundDistance(*base, body.Position) <= BaseRadius &&
            !IsBeingTaken(shooter, body.Key)) {
            left.push_back(body.Key);
        }
    });
    const auto next = FindQuarry(shooter, left);
    const auto building = next ? authority_.State().TryGetLiving(*next) : std::nullopt;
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
    const auto target = FindTarget(building, EnemiesNear(building, building.Reach), current);
    if (!target) {
        defenseTargets_.erase(key);
        return false;
    }
    defenseTargets_[key] = *target;
    Shoot(key, authority_.State().TryGetLiving(*target).value());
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
    if (!receipt || target.Key.Kind != EntityKind::Unit) {
        return;
    }
    if (!receipt->LastImpactAt) {
        Retaliate(target.Key, unit, target.HitPoints, now);
    } else if (pendingRetaliations_.size() < MaxPendingRetaliations) {
        pendingRetaliations_.push_back({target.Key, unit, target.HitPoints, *receipt->LastImpactAt});
    }
}

void UnitCombat::ProcessPendingRetaliations(double now) {
    const auto isPending = [now](const PendingRetaliation& answer) { return answer.Deadline > now; };
    const auto due = std::stable_partition(pendingRetaliations_.begin(), pendingRetaliations_.end(), isPending);
    for (auto answer = due; answer != pendingRetaliations_.end(); ++answer) {
        Retaliate(answer->Victim, answer->Attacker, answer->HitPointsAtFire, now);
    }
    pendingRetaliations_.erase(due, pendingRetaliations_.end());
}

void UnitCombat::Retaliate(const EntityKey& victimKey, const EntityKey& attackerKey, double hitPointsBefore,
                           double now) {
    const MatchState& state = authority_.State();
    const auto victim = combat_.TryShooter(victimKey);
    const auto attacker = state.TryGetLiving(attackerKey);
    if (!victim || !attacker || victim->Entity.HitPoints >= hitPointsBefore || OnlyPretends(victim->Entity) ||
        !hooks_.TakesOrders(victimKey)) {
        return;
    }
    UnitRecord* record = book_.Find(victimKey);
    UnitOrder* order = record && record->Order ? &*record->Order : nullptr;
    auto* attack = order ? order->As<Task::Attack>() : nullptr;
    const UnitStance stance = record ? record->Stance : UnitStance::Aggressive;
    if (hooks_.Carriers && stance != UnitStance::Standground && !combat_.CouldTarget(*victim, *attacker)) {
        // Perhaps its soldiers can do something about it.
        hooks_.Carriers->SendIntoFight(victim->Entity, *attacker);
    }
    const bool isFree = attack ? attack->IsAutomatic() && IsMoreUrgent(*victim, *attacker, attack->Target)
                               : !order || order->LeavesRoomForFights();
    const bool chases = stance == UnitStance::Aggressive && (!record || now >= record->NextChase) &&
                        !(order && order->As<Task::GetRepaired>());
    if (!isFree || stance == UnitStance::Standground || combat_.UrgencyOf(*victim, *attacker) == Urgency::None ||
        IsHeldUpBy(*attacker, *victim, book_, combat_) ||
        !(chases ? combat_.CanTarget(*victim, *attacker) : combat_.CanAttack(*victim, *attacker))) {
        return;
    }
    if (attack) {
        attack->Target = attackerKey;
        attack->LastSeen = attacker->Position;
    } else {
        Engage(victim->Entity, attackerKey);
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
