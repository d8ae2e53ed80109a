/*
 * Gives combat its view of the match and stands between it and the rules of others. Entities come
 * out as copies, filtered so that the dead and resources don't show. Calls to the policy and the
 * hooks run under a guard, and a failed question gets a fixed answer instead of stopping combat.
 * Numbers from hooks pass through Factor and then Bounded, so that no hook can push a result out
 * of its range. Faults of questions to the policy are counted apart from those of hooks, and
 * LifecycleFaults reports only the latter counter.
 */
#include "Core/Combat/CombatField.h"

#include <cmath>

#include "Base/Numbers.h"
#include "Core/Economy/FactionCatalog.h"

namespace Ordovan::Core {

namespace {

// Clamping can't mend NaN, so whatever is not finite counts as 1, which changes nothing. Infinity
// too becomes 1, not `high`.
double Bounded(double factor, double low, double high) {
    return std::isfinite(factor) ? Clamp(factor, low, high) : 1;
}

}  // namespace

CombatField::CombatField(MatchAuthority& authority, ICombatPolicy& policy)
    : authority_(authority), policy_(policy), traits_(authority.State().GridSize()) {}

// The order matters: a stale stamp must not reach CheckDeadline, which may end the match. The
// caller gets the same reading of the clock that was checked against the deadline.
std::optional<double> CombatField::Running(const MatchStamp& expected) const {
    const auto now = authority_.IsCurrent(expected) ? authority_.TryNow() : std::nullopt;
    return now && authority_.CheckDeadline(*now) ? now : std::nullopt;
}

std::optional<EntityState> CombatField::TryLive(const EntityKey& key) const {
    auto entity = State().TryGetEntity(key);
    if (entity && (!entity->IsAlive() || key.Kind == EntityKind::Resource)) {
        entity.reset();
    }
    return entity;
}

// TeamOf gives 0 for neutral owners and for strangers alike; the owner's number tells them apart.
// Owner 0 gets team 0, while owner 7 without a team gets none.
std::optional<int> CombatField::TryTeam(std::int64_t owner) const {
    const int team = State().TeamOf(owner);
    return team > 0 || owner == 0 ? std::optional(team) : std::nullopt;
}

const CombatTraits& CombatField::TraitsOf(const EntityState& entity) const {
    return traits_.Of(FactionCatalog::FactionOf(State(), entity.Owner), entity);
}

// Appends without clearing, so the caller empties `into` first. The rim belongs to the circle.
// Copies go into the list, which stays valid when the match changes afterwards.
void CombatField::CollectWithin(const WorldPosition& center, double radius, std::vector<EntityState>& into) const {
    const auto entities = State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        // Most are far away: one comparison shows it.
        if (std::fabs(entity.Position.X - center.X) <= radius && GroundDistance(entity.Position, center) <= radius &&
            entity.IsAlive() && entity.Key.Kind != EntityKind::Resource) {
            into.push_back(entity);
        }
    }
}

// A policy that throws sees nothing, so an error can't reveal a target.
bool CombatField::IsVisible(int team, const EntityState& target) const {
    bool isVisible = false;
    return policyFaults_.Guard("sight", [&] { isVisible = policy_.IsVisible(team, target); }) && isVisible;
}

CombatOperation CombatField::Operation(const EntityState& attacker) const {
    CombatOperation operation;
    const bool isAnswered = policyFaults_.Guard("operation", [&] { operation = policy_.Operation(attacker); });
    return isAnswered ? operation : CombatOperation{};
}

void CombatField::TellDestroyed(const EntityState& destroyed, const EntityKey& attacker) {
    lifecycleFaults_.Guard("destroyed", [&] { policy_.OnDestroyed(destroyed, attacker); });
}

// An empty hook counts as answered, with 1 and without a fault. The result is still unchecked:
// callers must put it through Bounded.
template <typename Hook, typename... Arguments>
double CombatField::Factor(std::string_view place, const Hook& hook, const Arguments&... arguments) const {
    double factor = 1;
    const bool isAnswered = !hook || lifecycleFaults_.Guard(place, [&] { factor = hook(arguments...); });
    return isAnswered ? factor : 1;
}

// The bonus multiplies the range before the bounds apply: 1.5 and 1.5 make 2.25, cut to 2. A bonus
// that is zero, negative or not finite is ignored and leaves the range multiplier in force.
double CombatField::RangeFactor(const EntityKey& attacker) const {
    const double range = Factor("range", Hooks.RangeMultiplier, attacker);
    const double bonus = Factor("possessed range", Hooks.PossessedRangeBonus, attacker);
    return Bounded(std::isfinite(bonus) && bonus > 0 ? range * bonus : range, 1, 2);
}

// An answer of 0.3 becomes 0.5, and 1.4 becomes 1.
double CombatField::IntervalFactor(const EntityKey& attacker) const {
    return Bounded(Factor("fire interval", Hooks.FireIntervalMultiplier, attacker), 0.5, 1);
}

double CombatField::DamageFactor(const EntityState& attacker, const EntityState& victim, WeaponType weapon) const {
    return Bounded(Factor("damage", Hooks.DamageModifier, attacker, victim, weapon), 0, 1);
}

// Without a hook, or when it throws, the attacker does real harm.
bool CombatField::IsHarmless(const EntityState& attacker) const {
    bool isHarmless = false;
    return Hooks.HarmlessAttacker &&
           lifecycleFaults_.Guard("harmless", [&] { isHarmless = Hooks.HarmlessAttacker(attacker); }) && isHarmless;
}

void CombatField::TellShotsFired(const EntityKey& attacker, int shots) {
    // Calling an empty std::function throws, which would count a fault at every shot; hence the
    // test here and in the two methods below.
    if (Hooks.ShotsFired) {
        lifecycleFaults_.Guard("shots fired", [&] { Hooks.ShotsFired(attacker, shots); });
    }
}

void CombatField::TellImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                             const EntityKey& target) {
    if (Hooks.ImpactObserved) {
        lifecycleFaults_.Guard("impact", [&] { Hooks.ImpactObserved(center, weapon, splash, rawDamage, target); });
    }
}

void CombatField::TellExplosion(const WorldPosition& center, DamageCause cause, double splash) {
    if (Hooks.ExplosiveImpact) {
        lifecycleFaults_.Guard("explosion", [&] { Hooks.ExplosiveImpact(center, cause, splash); });
    }
}

}  // namespace Ordovan::Core
