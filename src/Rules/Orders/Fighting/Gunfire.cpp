/*
 * Carries out shots and passes the news on. Whether by order or on its own, a shot goes through
 * Shoot, which asks the combat rules to fire and reports a success to the assaults. FireAt also
 * notes it for retaliation when the target is a unit. Defend chooses a target itself and remembers
 * it for each shooter, and FightFromInside falls back on it.
 */
#include "Rules/Orders/Fighting/Gunfire.h"

namespace Ordovan::Rules {

void Gunfire::FireAt(const EntityKey& unit, const EntityState& target) {
    const auto receipt = Shoot(unit, target);
    if (receipt && target.Key.Kind == EntityKind::Unit) {
        retaliation_.Note(target, unit, receipt->LastImpactAt);
    }
}

bool Gunfire::FightFromInside(const Shooter& soldier) {
    const EntityKey& unit = soldier.Entity.Key;
    const UnitRecord* record = book_.Find(unit);
    const auto* attack = book_.Doing<Task::Attack>(unit);
    const auto target = attack ? state_.TryGetLiving(attack->Target) : std::nullopt;
    if (target && combat_.CanAttack(soldier, *target)) {
        FireAt(unit, *target);
        return true;
    }
    // An order whose target is gone or can't be attacked from here ends now, so that the soldier
    // may defend himself in the same call. One who stands his ground doesn't.
    if (attack) {
        book_.Finish(unit);
    }
    return (!record || record->Stance != UnitStance::Standground) && Defend(soldier);
}

bool Gunfire::Defend(const Shooter& building) {
    const EntityKey& key = building.Entity.Key;
    const auto last = targets_.find(key);
    const auto current = last != targets_.end() ? std::optional(last->second) : std::nullopt;
    const auto target = lookout_.FindInReach(building, current);
    if (!target) {
        targets_.erase(key);
        return false;
    }
    // Noted even if no shot follows, so that the next search can be told of it. True means that
    // there is a target, not that a shot was fired.
    targets_[key] = target->Key;
    Shoot(key, *target);
    return true;
}

std::optional<CombatFireReceipt> Gunfire::Shoot(const EntityKey& attacker, const EntityState& target) {
    const auto receipt = combat_.TryFire(attacker, target.Key);
    if (receipt) {
        // Without a time of impact the shot counts from now.
        assaults_.Report(attacker, target, book_.SceneOf(target), receipt->LastImpactAt.value_or(state_.Now()));
    }
    return receipt;
}

std::optional<EntityKey> Gunfire::TargetOf(const EntityKey& defence) const {
    const auto target = targets_.find(defence);
    // The noted target may have moved off since, so it is checked again.
    return target != targets_.end() && combat_.CanAttack(defence, target->second) ? std::optional(target->second)
                                                                                  : std::nullopt;
}

}  // namespace Ordovan::Rules
