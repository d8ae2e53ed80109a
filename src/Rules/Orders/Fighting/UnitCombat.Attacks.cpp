// How units carry out an attack, whoever has ordered it.

#include "Rules/Orders/Fighting/UnitCombat.h"

#include <utility>

#include "Match/Entities/GroundVector.h"
#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"

namespace Ordovan::Rules {
namespace {

/// Whoever is sent so near to a building means it, and all that stands around there.
constexpr double SentToBuilding = 24;
/// Whoever is so near to an engineer goes to meet him. Others wait where he will come.
constexpr double MeetingDistance = 64;

}  // namespace

// Needs a unit whose current order is an attack: the record and the task are taken without a
// check. True means that the unit is busy fighting; false lets TakeTurn idle the weapon and
// consider a withdrawal.
bool UnitCombat::FollowAttack(const Shooter& shooter) {
    const EntityState& unit = shooter.Entity;
    UnitRecord& record = *book_.Find(unit.Key);
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    const bool isSentToPlace = !record.Next.empty() && record.Next.front().As<Task::AttackMove>();
    // Holding fire ends an attack the unit chose itself, but not one on a barrier that shuts off
    // its way.
    const bool isCalledOff = attack.IsAutomatic() && !attack.OpensWay && record.HoldsFire();
    if (isCalledOff || ((attack.IsAutomatic() || isSentToPlace) && lookout_.IsBeingTaken(shooter, attack.Target))) {
        EndAttack(unit.Key);
        return false;
    }
    auto target = state_.TryGetLiving(attack.Target);
    // A target that is no longer found alive may have got into a carrier, which then takes its
    // place in the order.
    if (const auto carrier = target ? std::nullopt : hooks_.CarrierOf(attack.Target)) {
        attack.Target = *carrier;
        target = state_.TryGetLiving(*carrier);
    }
    if (const auto rival = target ? lookout_.FindRival(shooter, *target) : std::nullopt) {
        // Written before the rival is engaged: GoAfter drops an attack that has no LastSeen while
        // the unit stands still.
        attack.LastSeen = attack.LastSeen ? attack.LastSeen : record.Order->TargetPos;
        book_.Engage(unit, rival->Key);
        return FollowAttack(shooter);
    }
    if (attack.IsAutomatic()) {
        target = Reconsider(attack, shooter, target);
    }
    if (target && combat_.CanAttack(shooter, *target)) {
        return ShootAt(record, shooter, *target);
    }
    // Losing the target, or having one it could never hit, ends the attack or turns it into an
    // attack-move. Fight then deals with whatever order the unit has now, in the same turn.
    if (!target || !combat_.CouldTarget(shooter, *target)) {
        // Perhaps a comrade is still fighting somebody.
        if (!TryJoinOthers(record, shooter)) {
            EndAttack(unit.Key);
        }
        return Fight(shooter);
    }
    return GoAfter(record, shooter, *target);
}

std::optional<EntityState> UnitCombat::Reconsider(Task::Attack& attack, const Shooter& shooter,
                                                  std::optional<EntityState> target) {
    // Changes the order and the local copy together, so that the caller shoots at the one whom the
    // order names.
    const auto choose = [&](const std::optional<EntityState>& other) {
        if (other) {
            attack.Target = other->Key;
            target = other;
        }
    };
    bool canAttack = target && combat_.CanAttack(shooter, *target);
    const auto urgent = lookout_.FindMoreUrgent(shooter, target, canAttack);
    choose(urgent);
    // A more urgent enemy counts as attackable. That keeps the next line from treating him as
    // somebody who is still awaited and may never come.
    canAttack |= urgent.has_value();
    const bool mayNeverCome = !canAttack && assaults_.IsAwaited(attack.Target);
    if (target && (mayNeverCome || pursuits_.IsFree(shooter.Entity.Key))) {
        // Whoever shoots at comrades matters more than a power plant, and than an engineer before he comes.
        choose(lookout_.FindAssailant(shooter, mayNeverCome ? std::nullopt : target));
    }
    return target;
}

bool UnitCombat::ShootAt(UnitRecord& record, const Shooter& shooter, const EntityState& target) {
    const EntityState& unit = shooter.Entity;
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    // Asked at each shot, not just when the target is chosen, so the unit can drop its own choice
    // later. An ordered attack goes on regardless.
    if (attack.IsAutomatic() && lookout_.IsLeftAlone(shooter, target)) {
        EndAttack(unit.Key);
        return false;
    }
    // Either the unit keeps moving with its target while it fires, or it stops where it is.
    // Without the stop it would drive on to its old destination.
    if (pursuits_.FollowsClosely(record, shooter, target)) {
        approach_.SendTo(record, unit, approach_.NextPlaceOf(target));
    } else if (record.IsMoving()) {
        record.Stay();
    }
    // Refreshed at each shot, so GoAfter knows where to look once the target slips out of reach.
    attack.LastSeen = target.Position;
    NoteBase(record, target);
    hooks_.Carriers->SendIntoFight(unit, target);
    gunfire_.FireAt(unit.Key, target);
    return true;
}

// The attack has interrupted a march, which is therefore the next order. If a building's edge is
// 10 from its middle, it counts up to 24 + 10 = 34 from where the march was sent. The first one
// found settles the company's base; later ones change nothing.
void UnitCombat::NoteBase(const UnitRecord& record, const EntityState& building) const {
    if (building.Key.Kind != EntityKind::Building || record.Next.empty()) {
        return;
    }
    const auto& company = record.Next.front().Company;
    const auto* march = record.Next.front().As<Task::AttackMove>();
    if (march && company && !company->Base() &&
        GroundDistance(march->Shown, building.Position) <= SentToBuilding + combat_.EdgeOf(building)) {
        company->FindBase(march->Shown);
    }
}

// The order of steps matters: note where the target is, back off if it is too near, open a blocked
// way, and only then ask whether to give up. A unit in front of a barrier thus shoots at it before
// its pursuit is judged.
bool UnitCombat::GoAfter(UnitRecord& record, const Shooter& shooter, const EntityState& target) {
    const EntityState& unit = shooter.Entity;
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    if (combat_.CanTarget(shooter, target)) {
        const bool isNear = GroundDistance(unit.Position, target.Position) <= MeetingDistance;
        attack.LastSeen = isNear ? approach_.NextPlaceOf(target) : assaults_.PlaceToMeet(target);
        if (approach_.BackOff(record, shooter, target.Position)) {
            return false;
        }
    }
    if (BreakThrough(shooter)) {
        return true;
    }
    if (pursuits_.GivesUp(record, shooter) || (!attack.LastSeen && !record.IsMoving())) {
        EndAttack(unit.Key);
        return false;
    }
    // The place is used up when the unit sets off. If the target can't be targeted by the time the
    // unit stops, there is no LastSeen left and the attack ends above. Before NextChase the place
    // is kept for a later turn.
    if (attack.LastSeen && state_.Now() >= record.NextChase) {
        approach_.SendTo(record, unit, *std::exchange(attack.LastSeen, {}));
    }
    return !attack.IsAutomatic() && FireInPassing(record, shooter);
}

// Answers false while the barrier is out of range, so the unit drives on towards it. OpensWay
// marks the new attack, which FollowAttack then carries out in this same turn even if the unit
// holds its fire.
bool UnitCombat::BreakThrough(const Shooter& shooter) {
    const EntityState& unit = shooter.Entity;
    const UnitRecord* record = book_.Find(unit.Key);
    const auto barrier = record && record->Order ? approach_.FindBarrier(unit, *record) : std::nullopt;
    if (!barrier || !combat_.CanAttack(shooter, *barrier)) {
        return false;
    }
    book_.TurnAside(unit, {Task::Attack{.Target = barrier->Key, .Post = book_.HomeOf(unit), .OpensWay = true}});
    return FollowAttack(shooter);
}

bool UnitCombat::FireInPassing(const UnitRecord& record, const Shooter& shooter) {
    if (!record.IsMoving()) {
        return false;
    }
    const EntityState& unit = shooter.Entity;
    // With a reach of 40, a speed of 5 and a rate of 2, it fires in passing while at least 40 + 5
    // * 2 = 50 are left to go. A moving unit must have a TargetPos here.
    const auto way = GroundVector::Between(unit.Position, *record.Order->TargetPos);
    // When it gets there, it has to be ready to fire.
    return way.Length() >= shooter.Reach + UnitDefinitions::Get(unit.DefinitionId).Speed * shooter.Weapon.Rate &&
           FireAhead(shooter, way);
}

// Weapons with a minimum range and units on standground don't fire on the move. The answer tells
// whether an enemy was found ahead, not whether a shot went off.
bool UnitCombat::FireAhead(const Shooter& shooter, const GroundVector& way) {
    const EntityKey& unit = shooter.Entity.Key;
    const bool mayFire = shooter.Weapon.MinRange == 0 && book_.Find(unit)->Stance != UnitStance::Standground;
    const auto enemy = mayFire ? lookout_.FindAhead(shooter, way) : std::nullopt;
    if (enemy) {
        gunfire_.FireAt(unit, *enemy);
    }
    return enemy.has_value();
}

bool UnitCombat::TryJoinOthers(const UnitRecord& record, const Shooter& shooter) {
    const auto& attack = std::get<Task::Attack>(record.Order->Task);
    // A unit that chose its target itself, or has another order waiting, has no place to join; its
    // attack just ends. Otherwise the attack becomes an attack-move to where it was sent, within
    // the same company.
    const auto place = attack.IsAutomatic() || !record.Next.empty() ? std::nullopt : record.Order->TargetPos;
    if (!place || !lookout_.IsFightAt(shooter, *place)) {
        return false;
    }
    book_.Change(shooter.Entity.Key,
                 {.Task = Task::AttackMove{*place}, .TargetPos = place, .Company = record.Order->Company});
    return true;
}

// If the unit now turns to go back to its post, StaysUntil is set to the present. StayWithFighters
// extends that time but ignores a return without one, so this is what lets the unit linger near a
// fight.
void UnitCombat::EndAttack(const EntityKey& unit) {
    book_.Finish(unit);
    if (auto* back = book_.Doing<Task::GoBack>(unit)) {
        back->StaysUntil = state_.Now();
    }
}

// Each turn takes the first step that applies: finish when the bridge is down, get off it, back
// off, come within reach, or stop and fire. Only the last one answers true.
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
            approach_.SendTo(record, unit, bridge->NearestAnchor(unit.Position));
        }
        return false;
    }
    const WorldPosition aim = bridge->AimPointFrom(unit.Position);
    if (approach_.BackOff(record, shooter, aim)) {
        return false;
    }
    if (GroundDistance(unit.Position, aim) > shooter.Reach) {
        approach_.SendTo(record, unit, aim);
        return false;
    }
    if (record.IsMoving()) {
        record.Stay();
    }
    // The damage reaches the bridge through the callback, since the shot is aimed at a point and
    // not at an entity with a key.
    combat_.TryFireAtStructure(unit.Key, aim, 0, [bridge](double damage) { bridge->TakeHit(damage); });
    return true;
}

}  // namespace Ordovan::Rules
