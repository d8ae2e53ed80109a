/*
 * Gives each fighter whose share has come one turn per step, and lets harvesters ask how dangerous
 * a place is. Bombs and the answers to them are settled first, then units act, then defences. A
 * unit first tries to escape; otherwise its current order decides how it fights, and a newly found
 * enemy is engaged in the order book before FollowAttack carries that out. The answer runs back up
 * the same path: false idles the weapon and lets the unit withdraw.
 */
#include "Rules/Orders/Fighting/UnitCombat.h"

#include <limits>

#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/CaptureOrders.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"

namespace Ordovan::Rules {
namespace {

constexpr double BaseRadius = 96;
/// For how long a unit watches a fight after a look at it.
constexpr double WatchSeconds = 1;

}  // namespace

void UnitCombat::Tick(const std::vector<BuildingSnapshot>& buildings, const FightShare& share) {
    // Bombs have to land before Follow looks at hit points. Otherwise a victim would seem unhurt,
    // and its answer would be dropped for good.
    combat_.LandBombs();
    retaliation_.Follow();
    assaults_.Follow();
    lookout_.ForgetTakeovers();
    crowd_.Refill();

    // A shot may end the match, and kill whoever comes later in the list.
    const auto entities = state_.SnapshotEntities();
    for (const EntityState& unit : *entities) {
        if (unit.Key.Kind == EntityKind::Unit && share.Has(unit.Key, state_.TeamOf(unit.Owner)) &&
            !hooks_.IsPassive(unit.Key)) {
            TakeTurn(unit);
        }
    }
    for (const BuildingSnapshot& building : buildings) {
        // A defence whose share hasn't come is passed over without being idled, so what it was
        // doing stands until its turn.
        if (!share.Has(building.Key, building.Team)) {
            continue;
        }
        const auto shooter = building.IsBuilt ? combat_.TryShooter(building.Key) : std::nullopt;
        if (shooter && !gunfire_.Defend(*shooter)) {
            combat_.Idle(building.Key);
        }
    }
}

void UnitCombat::TakeTurn(const EntityState& unit) {
    const bool isDecoy = UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy);
    // Looked up anew, because the snapshot is older than the shots fired earlier in this step.
    // Decoys get no shooter and so never fight.
    const auto shooter = isDecoy ? std::nullopt : combat_.TryShooter(unit.Key);
    // Who only stands about takes nothing.
    if (!shooter && !book_.IsIdle(unit.Key) && UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer)) {
        assaults_.Watch(unit);
    }
    // Escaping goes before fighting, and a unit that escapes in this turn doesn't fire.
    if (shooter && withdrawal_.TryEscape(*shooter)) {
        combat_.Idle(unit.Key);
    } else if (!shooter || !(hooks_.IsGarrisoned(unit.Key) ? gunfire_.FightFromInside(*shooter) : Fight(*shooter))) {
        combat_.Idle(unit.Key);
        withdrawal_.Consider(unit, shooter);
        if (shooter) {
            StayWithFighters(*shooter);
        }
    }
}

void UnitCombat::StayWithFighters(const Shooter& shooter) {
    auto* back = book_.Doing<Task::GoBack>(shooter.Entity.Key);
    // Concerns a unit on its way back whose waiting time has been set, as EndAttack does.
    if (!back || !back->StaysUntil) {
        return;
    }
    const auto cell = ground_.Grid().WorldToCell(shooter.Entity.Position);
    const HarmfulGround harmful{UnitDefinitions::Get(shooter.Entity.DefinitionId).IsPoisonedByCrystal(), shooter.Team};
    // A fight seen at 20 keeps the unit until 21, and each further look extends that. On ground
    // that harms it, it doesn't wait.
    if (cell && !harmful.Includes(ground_.Grid(), *cell) && pursuits_.IsFightNear(shooter)) {
        back->StaysUntil = state_.Now() + WatchSeconds;
    }
}

// The hidden goal comes first, since it may replace the order that is read next. Orders that leave
// room for fights look for enemies, then for a barrier, then for what is left of a base. The
// others allow just what their own branch does, and one without a branch answers false.
bool UnitCombat::Fight(const Shooter& shooter) {
    const EntityKey& unit = shooter.Entity.Key;
    GoForHiddenGoal(shooter);
    const UnitOrder* order = book_.OrderOf(unit);
    if (const auto* board = order ? order->As<Task::Board>() : nullptr; board && board->Fight) {
        return FightBeside(board->Transport, shooter);
    }
    if (!order || order->LeavesRoomForFights()) {
        const bool isFighting = LookForFight(shooter) || BreakThrough(shooter);
        if (!isFighting) {
            GoOnThroughBase(shooter);
        }
        return isFighting;
    }
    if (const auto* move = order->As<Task::Move>()) {
        // Whoever drives backwards still faces those whom it leaves.
        return BreakThrough(shooter) ||
               (move->Reverse && FireAhead(shooter, GroundVector::Facing(shooter.Entity.HeadingRadians)));
    }
    if (order->As<Task::AttackBridge>()) {
        return FollowBridgeAttack(shooter);
    }
    if (order->As<Task::Garrison>() && !order->TargetPos) {
        // Who waits at the door fights as if he were inside.
        return gunfire_.FightFromInside(shooter);
    }
    return order->As<Task::Attack>() && FollowAttack(shooter);
}

void UnitCombat::GoForHiddenGoal(const Shooter& shooter) {
    const EntityKey& unit = shooter.Entity.Key;
    const auto building = lookout_.FindHiddenGoal(shooter);
    if (!building || !combat_.CanTarget(shooter, *building) || lookout_.IsBeingTaken(shooter, building->Key) ||
        hooks_.Captures->CanTake(shooter.Entity, building->Key)) {
        return;
    }
    // An attack that is under way is ended first, so that the order beneath it is the one that
    // goes on afterwards.
    if (book_.Doing<Task::Attack>(unit)) {
        book_.Finish(unit);
    }
    UnitOrder attack{Task::Attack{building->Key, building->Position}};
    if (book_.Find(unit)->Next.empty()) {
        // Then it fights on for the place.
        UnitOrder then = *book_.OrderOf(unit);
        then.BuildingAt.reset();
        then.TargetPos = then.TargetPos.value_or(shooter.Entity.Position);
        book_.Interrupt(unit, std::move(attack), std::move(then));
    } else {
        book_.Change(unit, std::move(attack));
    }
}

// The soldier's own enemies come first, then the target he has, then the one his carrier fights.
// When the carrier fights nobody, he gets a plain order to board it where it stands; if it is
// gone, his order stays.
bool UnitCombat::FightBeside(const EntityKey& carrier, const Shooter& soldier) {
    const EntityKey& unit = soldier.Entity.Key;
    const bool isFighting = LookForFight(soldier);
    if (isFighting || book_.TargetOf(unit)) {
        return isFighting;
    }
    const auto enemy = hooks_.Carriers->FightOf(carrier);
    if (!enemy) {
        const auto place = state_.TryGetLiving(carrier);
        if (place) {
            book_.Change(unit, {Task::Board{carrier}, place->Position});
        }
        return false;
    }
    if (!combat_.CanTarget(unit, *enemy)) {
        return false;
    }
    book_.Engage(soldier.Entity, *enemy);
    return FollowAttack(soldier);
}

bool UnitCombat::LookForFight(const Shooter& shooter) {
    const auto enemy = lookout_.FindFight(shooter);
    if (!enemy) {
        return false;
    }
    // Engaging gives the unit the attack order that FollowAttack requires, and following it at
    // once saves waiting for the next turn.
    book_.Engage(shooter.Entity, enemy->Key);
    return FollowAttack(shooter);
}

void UnitCombat::GoOnThroughBase(const Shooter& shooter) {
    const EntityState& unit = shooter.Entity;
    const UnitRecord* record = book_.Find(unit.Key);
    // Applies to the last order in line, an attack-move, and to a company whose base is known,
    // which NoteBase sees to. Up to 96 from that base the unit looks for buildings; beyond that it
    // just goes on.
    const Company* company =
        record && record->Next.empty() && record->Doing<Task::AttackMove>() ? record->Order->Company.get() : nullptr;
    const auto base = company ? company->Base() : std::nullopt;
    if (!base || GroundDistance(unit.Position, *base) > BaseRadius || !pursuits_.IsFree(unit.Key)) {
        return;
    }
    const auto fightsUpClose = [this](const EntityKey& fighter) {
        const auto comrade = combat_.TryShooter(fighter);
        return comrade && comrade->Weapon.MinRange == 0;
    };
    if (std::ranges::none_of(company->Fighters(), fightsUpClose)) {
        // Artillery without an army stays outside.
        return;
    }
    const auto building = lookout_.FindBuildingAt(shooter, *base, BaseRadius);
    if (building) {
        book_.TurnAside(unit, {Task::AttackMove{building->Position}, approach_.NearestTo(building->Position, unit)});
    }
}

// Works on a copy of the harvester moved to the place, so threats are judged as if it were already
// there. No answer means that the place isn't seen, which differs from seen and empty.
std::optional<Threat> UnitCombat::Secure(EntityState harvester, const WorldPosition& place) {
    harvester.Position = place;
    const auto enemies = withdrawal_.FindThreats(harvester);
    if (!enemies) {
        return std::nullopt;
    }
    if (!enemies->empty() && pursuits_.CanDriveOff(enemies->front(), harvester)) {
        CallHelp(harvester, *enemies);
    }
    WorldPosition nearest = place;
    double distance = std::numeric_limits<double>::infinity();
    double strength = 0;
    for (const Shooter& enemy : *enemies) {
        // Rates add up where times don't: enemies who need 10 and 15 seconds make 1/10 + 1/15 =
        // 1/6, so together they need 6. With no enemies the sum stays 0, the time comes out
        // infinite and the nearest danger is the place itself.
        strength += 1 / combat_.SecondsToKill(enemy, harvester);
        if (GroundDistance(enemy.Entity.Position, place) < distance) {
            nearest = enemy.Entity.Position;
            distance = GroundDistance(nearest, place);
        }
    }
    return Threat{nearest, 1 / strength};
}

void UnitCombat::CallHelp(const EntityState& harvester, const std::vector<Shooter>& enemies) {
    for (const Shooter& enemy : enemies) {
        const EntityKey& key = enemy.Entity.Key;
        // Whoever is shooting at others is their business.
        if (assaults_.VictimOf(key).value_or(harvester.Key) == harvester.Key) {
            assaults_.Report(key, harvester, assaults_.SceneOf(key).value_or(harvester.Position), state_.Now());
        }
    }
}

// A dead attacker has no target, even if one is still noted. Units are looked up in the order
// book, defences in what they last fired at.
std::optional<EntityKey> UnitCombat::GetTarget(const EntityKey& attacker) const {
    if (!state_.TryGetLiving(attacker)) {
        return std::nullopt;
    }
    return attacker.Kind == EntityKind::Unit ? book_.TargetOf(attacker) : gunfire_.TargetOf(attacker);
}

}  // namespace Ordovan::Rules
