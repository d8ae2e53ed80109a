#include "Rules/Orders/UnitCombat.h"

#include <algorithm>
#include <utility>

#include "Match/Entities/GroundVector.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Half the longest side of the largest building: bodies are found by their middle, ranges count to their edge.
constexpr double MaxBuildingReach = 24;
/// Idle units go for enemies this much beyond their range.
constexpr double AcquisitionFactor = 1.5;
/// Of its shortest range, how far a unit backs off from who is too near.
constexpr double BackOffFactor = 0.7;
/// Between two looks of a unit at its enemy.
constexpr double LookSeconds = 0.5;
/// How long a unit waits for an enemy who isn't where they were seen.
constexpr double WaitSeconds = 10;
constexpr std::size_t MaxPendingRetaliations = 256;

/// Decoys look armed, and are not.
bool OnlyPretends(const EntityState& unit) {
    return UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy);
}

/// A fight that nobody has ordered. The attack-move that it interrupts goes on after it; `order` is null when the unit
/// had nothing to do.
Task::Attack Interrupt(const UnitOrder* order, const EntityKey& target) {
    Task::Attack attack{target, true};
    if (const auto* before = order ? order->As<Task::Attack>() : nullptr) {
        attack.ResumePos = before->ResumePos;
        attack.Interrupted = before->Interrupted;
    } else if (order) {
        attack.ResumePos = order->TargetPos;
        attack.Interrupted = *order->As<Task::AttackMove>();
    }
    return attack;
}

}  // namespace

void UnitCombat::Tick(const std::vector<BuildingSnapshot>& buildings, const FightShare& share) {
    const double now = authority_.Now();
    combat_.LandBombs();
    ProcessPendingRetaliations(now);
    crowd_.Refill();

    // A shot may end the match, and kill whoever comes later in the list.
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& unit : *entities) {
        if (unit.Key.Kind != EntityKind::Unit || !share.Has(unit.Key, authority_.State().TeamOf(unit.Owner)) ||
            hooks_.IsPassive(unit.Key)) {
            continue;
        }
        const auto shooter = OnlyPretends(unit) ? std::nullopt : combat_.TryShooter(unit.Key);
        if (!shooter || !(hooks_.IsGarrisoned(unit.Key) ? Defend(*shooter) : Fight(*shooter, now))) {
            combat_.Idle(unit.Key);
        }
    }
    for (const BuildingSnapshot& building : buildings) {
        if (!share.Has(building.Key, building.Team)) {
            continue;
        }
        defenseTargets_.erase(building.Key);
        const auto shooter = building.IsBuilt ? combat_.TryShooter(building.Key) : std::nullopt;
        if (shooter && !Defend(*shooter)) {
            combat_.Idle(building.Key);
        }
    }
}

bool UnitCombat::Fight(const Shooter& shooter, double now) {
    const UnitOrder* order = book_.OrderOf(shooter.Entity.Key);
    if (!order || order->As<Task::AttackMove>()) {
        return LookForFight(shooter, now);
    }
    if (order->As<Task::AttackBridge>()) {
        return FollowBridgeAttack(shooter);
    }
    return order->As<Task::Attack>() && FollowAttack(shooter, now);
}

bool UnitCombat::LookForFight(const Shooter& shooter, double now) {
    const EntityKey& unit = shooter.Entity.Key;
    const UnitRecord* record = book_.Find(unit);
    const UnitOrder* attackMove = book_.OrderOf(unit);
    const UnitStance stance = record ? record->Stance : UnitStance::Aggressive;
    const auto sought = attackMove ? FindSought(shooter, *attackMove) : std::nullopt;
    const auto attackSought = [&] {
        book_.Find(unit)->Order->Task = Task::Attack{*sought};
        return FollowAttack(shooter, now);
    };
    const bool isOnItsWay = attackMove && attackMove->TargetPos;
    // On its way to a building, it first deals with those who defend that.
    const bool soughtCanWait = sought && isOnItsWay && sought->Kind == EntityKind::Building;
    if (sought && !soughtCanWait && combat_.CanTarget(unit, *sought)) {
        return attackSought();
    }
    const bool isWaiting = sought && !isOnItsWay;
    if (isWaiting) {
        // Perhaps they come back.
        auto& waitUntil = book_.Find(unit)->Order->As<Task::AttackMove>()->WaitUntil;
        waitUntil = waitUntil.value_or(now + WaitSeconds);
        if (now >= *waitUntil) {
            book_.End(unit);
            return false;
        }
    }
    if ((!attackMove || isWaiting) && stance == UnitStance::Standground) {
        return false;
    }
    // Whoever has arrived guards the place as if nobody had sent them.
    const bool chases = !isOnItsWay && stance == UnitStance::Aggressive && (!record || now >= record->NextChase) &&
                        !hooks_.IsImmobile(unit);
    const double radius = chases ? std::max(shooter.Reach, shooter.Weapon.Range * AcquisitionFactor) : shooter.Reach;
    // Whoever is after somebody deals only with those who can shoot back. But a building that is gone never comes back.
    const bool isAfterSomebody = sought && (isOnItsWay || sought->Kind == EntityKind::Unit);
    const auto enemies = isAfterSomebody ? DangersNear(shooter, radius) : EnemiesNear(shooter, radius);
    auto target = combat_.TryFindTarget(shooter, enemies);
    if (!target && soughtCanWait && combat_.CanAttack(unit, *sought)) {
        return attackSought();
    }
    if (!target && chases) {
        // It goes for them, or gets away from who is too near.
        Shooter farther = shooter;
        farther.Reach = radius;
        farther.Weapon.MinRange = 0;
        target = combat_.TryFindTarget(farther, enemies);
    }
    if (!target) {
        return false;
    }
    book_.Give(unit, {Interrupt(attackMove, *target)});
    return FollowAttack(shooter, now);
}

std::optional<EntityKey> UnitCombat::FindSought(const Shooter& shooter, const UnitOrder& attackMove) const {
    const auto& sought = attackMove.As<Task::AttackMove>()->Sought;
    const bool isBarred =
        sought && attackMove.TargetPos &&
        !ground_.IsWay(shooter.Entity.Position, *attackMove.TargetPos, UnitGround::HullOf(*shooter.Traits->Unit));
    return isBarred ? std::nullopt : sought;
}

bool UnitCombat::FollowAttack(const Shooter& shooter, double now) {
    const EntityState& unit = shooter.Entity;
    UnitRecord& record = *book_.Find(unit.Key);
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    const auto target = authority_.State().TryGetLiving(attack.Target);
    if (!target || !combat_.CanTarget(shooter, *target)) {
        if (target && !attack.Automatic && combat_.CouldTarget(shooter, *target)) {
            // It goes on to where they were seen.
            const WorldPosition place = hooks_.LastSeen(shooter.Team, target->Key).value_or(target->Position);
            record.Order->Task = Task::AttackMove{place, target->Key};
            TrySendTo(record, unit, place);
        } else {
            book_.Resume(unit.Key);
        }
        return false;
    }
    attack.Intruder = attack.Automatic ? FindIntruder(shooter, *target) : std::nullopt;
    const auto prey = attack.Intruder ? authority_.State().TryGetLiving(*attack.Intruder) : target;
    if (combat_.CanAttack(shooter, *prey)) {
        if (record.IsMoving()) {
            record.Stay();
        }
        combat_.TryFire(unit.Key, prey->Key);
        return true;
    }
    const auto retreat = RetreatFrom(target->Position, shooter);
    const WorldPosition next = NextPlaceOf(*target);
    if (!retreat && attack.Automatic && (record.Stance != UnitStance::Aggressive || now < record.NextChase)) {
        book_.Resume(unit.Key);
    } else if (!TrySendTo(record, unit, retreat.value_or(next)) && (attack.Automatic || next == target->Position)) {
        // It stands before whatever protects the other one, or with its back to a wall. Only who is on the move may
        // still come to where it can shoot them.
        if (!attack.Automatic) {
            shutOut_.Raise(unit);
        }
        book_.Resume(unit.Key);
        record.NextChase = now + UnitRecord::RestFromChases;
    }
    return false;
}

std::optional<EntityKey> UnitCombat::FindIntruder(const Shooter& shooter, const EntityState& target) const {
    const bool isHarvester = UnitDefinitions::Has(target.DefinitionId, &UnitDefinition::IsHarvester);
    const bool canWait = isHarvester || target.Key.Kind == EntityKind::Building;
    if (!canWait || combat_.CouldTarget(target.Key, shooter.Entity.Key)) {
        return std::nullopt;
    }
    std::vector<EntityKey> enemies = DangersNear(shooter, shooter.Reach);
    if (isHarvester) {
        // It would get away while they fight towers.
        std::erase_if(enemies, [](const EntityKey& enemy) { return enemy.Kind == EntityKind::Building; });
    }
    return combat_.TryFindTarget(shooter, enemies);
}

WorldPosition UnitCombat::NextPlaceOf(const EntityState& enemy) const {
    // Players also dodge: whoever looks too far ahead runs past them.
    if (const auto steered = hooks_.SteeredPlaceIn(enemy.Key, LookSeconds / 3)) {
        return *steered;
    }
    const UnitRecord* record = book_.Find(enemy.Key);
    const UnitDefinition* unit =
        record && record->IsMoving() ? FactionCatalog::TryUnitFor(authority_.State(), enemy) : nullptr;
    const GroundVector step = GroundVector::Facing(enemy.HeadingRadians).Scaled(unit ? unit->Speed * LookSeconds : 0);
    return step.From(enemy.Position);
}

bool UnitCombat::FollowBridgeAttack(const Shooter& shooter) {
    const EntityState& unit = shooter.Entity;
    UnitRecord& record = *book_.Find(unit.Key);
    Bridge* bridge = std::get<Task::AttackBridge>(record.Order->Task).Bridge;
    if (bridge->IsDestroyed()) {
        book_.End(unit.Key);
        return false;
    }
    const WorldPosition aim = bridge->AimPointFrom(unit.Position);
    const auto retreat = RetreatFrom(aim, shooter);
    if (retreat || GroundDistance(unit.Position, aim) > shooter.Reach) {
        TrySendTo(record, unit, retreat.value_or(aim));
        return false;
    }
    if (record.IsMoving()) {
        record.Stay();
    }
    combat_.TryFireAtStructure(unit.Key, aim, 0, [bridge](double damage) { bridge->TakeHit(damage); });
    return true;
}

bool UnitCombat::TrySendTo(UnitRecord& record, const EntityState& unit, const WorldPosition& place) {
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(authority_.State(), unit);
    // Of two places as good, it keeps to the one that it has chosen, also where the way there leads past the other.
    const WorldPosition from = record.Order->TargetPos.value_or(unit.Position);
    const WorldPosition goal = ground_.Sanitize(place, UnitGround::HullOf(*definition), from);
    if (!record.IsMoving() && HasArrived(unit.Position, goal)) {
        return false;
    }
    if (!record.IsMoving() || !ground_.SameCell(*record.Order->TargetPos, goal)) {
        record.GoTo(goal);
    }
    return true;
}

std::optional<WorldPosition> UnitCombat::RetreatFrom(const WorldPosition& target, const Shooter& shooter) {
    const WorldPosition& here = shooter.Entity.Position;
    const GroundVector away = GroundVector::Between(target, here);
    const double distance = away.Length();
    if (distance >= shooter.Weapon.MinRange) {
        return std::nullopt;
    }
    return distance > 0.1 ? away.Scaled(BackOffFactor * shooter.Weapon.MinRange / distance).From(here) : here;
}

bool UnitCombat::Defend(const Shooter& building) {
    const EntityKey& key = building.Entity.Key;
    const auto target = combat_.TryFindTarget(building, EnemiesNear(building, building.Reach));
    if (!target) {
        return false;
    }
    defenseTargets_[key] = *target;
    combat_.TryFire(key, *target);
    return true;
}

std::vector<EntityKey> UnitCombat::EnemiesNear(const Shooter& shooter, double radius) const {
    using Found = std::pair<double, EntityKey>;
    std::vector<Found> found;
    const WorldPosition& here = shooter.Entity.Position;
    const auto collect = [&](const SpatialIndex& bodies, double reach) {
        bodies.ForEachNear(here, reach, [&](const SpatialBody& body) {
            const double distance = GroundDistance(here, body.Position);
            if (body.Team != 0 && body.Team != shooter.Team && distance <= reach) {
                found.emplace_back(distance, body.Key);
            }
        });
    };
    collect(crowd_.Units(), radius);
    collect(crowd_.Buildings(), radius + MaxBuildingReach);
    if (found.size() > CombatRules::MaxAcquireCandidates) {
        std::ranges::nth_element(found, found.begin() + CombatRules::MaxAcquireCandidates);
        found.resize(CombatRules::MaxAcquireCandidates);
    }
    std::vector<EntityKey> enemies;
    enemies.reserve(found.size());
    for (const Found& enemy : found) {
        enemies.push_back(enemy.second);
    }
    return enemies;
}

std::vector<EntityKey> UnitCombat::DangersNear(const Shooter& shooter, double radius) const {
    std::vector<EntityKey> enemies = EnemiesNear(shooter, radius);
    std::erase_if(enemies, [&](const EntityKey& enemy) { return !combat_.CouldTarget(enemy, shooter.Entity.Key); });
    return enemies;
}

void UnitCombat::Answer(const EntityKey& attacker, const CombatFireReceipt& shots) {
    if (attacker.Kind != EntityKind::Unit || shots.Target.Kind != EntityKind::Unit) {
        return;
    }
    if (!shots.LastImpactAt) {
        Retaliate(shots.Target, attacker, shots.HitPointsBefore, authority_.Now());
    } else if (pendingRetaliations_.size() < MaxPendingRetaliations) {
        pendingRetaliations_.push_back({shots.Target, attacker, shots.HitPointsBefore, *shots.LastImpactAt});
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
    const UnitRecord* record = book_.Find(victimKey);
    const UnitOrder* order = book_.OrderOf(victimKey);
    const UnitStance stance = record ? record->Stance : UnitStance::Aggressive;
    const auto* attack = order ? order->As<Task::Attack>() : nullptr;
    // Buildings can wait.
    const bool isFree = !order || order->As<Task::AttackMove>() ||
                        (attack && attack->Automatic && attack->Target.Kind == EntityKind::Building);
    const bool chases = stance == UnitStance::Aggressive && (!record || now >= record->NextChase);
    if (isFree && stance != UnitStance::Standground &&
        (chases ? combat_.CanTarget(*victim, *attacker) : combat_.CanAttack(*victim, *attacker))) {
        book_.Give(victimKey, {Interrupt(order, attackerKey)});
    }
}

std::optional<EntityKey> UnitCombat::GetTarget(const EntityKey& attacker) const {
    const MatchState& state = authority_.State();
    if (!state.TryGetLiving(attacker)) {
        return std::nullopt;
    }
    if (attacker.Kind == EntityKind::Unit) {
        const UnitOrder* order = book_.OrderOf(attacker);
        const auto* attack = order ? order->As<Task::Attack>() : nullptr;
        return attack ? std::optional(attack->ShootsAt()) : std::nullopt;
    }
    const auto target = defenseTargets_.find(attacker);
    return target != defenseTargets_.end() && combat_.CanAttack(attacker, target->second)
               ? std::optional(target->second)
               : std::nullopt;
}

}  // namespace Ordovan::Rules
