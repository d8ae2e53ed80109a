// Harm that comes without a shot: hazards, blasts, superweapons and mines.

#include "Core/Combat/CombatRules.h"

#include <cmath>

#include "Core/Economy/BuildingRules.h"
#include "Definitions/DamageDefinitions.h"

namespace Ordovan::Core {

namespace {

// ApplySupplyBlastHost refuses a larger radius outright; it doesn't shrink it to fit.
constexpr double MaxSupplyBlastRadius = 64;

// NaN and infinity fail as well, so a radius that passed can be divided by in Falloff.
bool IsPositive(double value) {
    return std::isfinite(value) && value > 0;
}

/// What is left at a distance, when `edge` of the damage reaches the rim.
double Falloff(double distance, double radius, double edge) {
    // With a radius of 10 and an edge of 0.5, the centre gets 1, a distance of 5 gets 1 - 0.5 * 5
    // / 10 = 0.75, and the rim gets 0.5.
    return 1 - (1 - edge) * distance / radius;
}

}  // namespace

// The common walk of the three blasts below, which differ in what `damageOf` answers; zero or less
// spares the entity and leaves it out of the count. The template's body is in this source file, so
// its callers must be here too.
template <typename DamageOf>
int CombatRules::Blast(const WorldPosition& center, double radius, DamageCause cause, DamageOf damageOf) {
    int hits = 0;
    field_.ForEachWithin(center, radius, [&](const EntityState& entity, double distance) {
        const double damage = damageOf(entity, distance);
        if (damage > 0) {
            // The empty attacker key marks harm that nobody fired. Apply looks the victim up
            // again, because an earlier death in this same walk may have changed or removed it
            // since the list was made.
            casualties_.Apply(entity.Key, {{}, center, cause, damage});
            ++hits;
        }
    });
    return hits;
}

bool CombatRules::TryApplyHazardDamageHost(const MatchStamp& expected, const EntityKey& victim, double damage,
                                           DamageCause cause, const WorldPosition& origin) {
    // TryLive is asked here because Apply's answer can't serve: it is false for a victim that was
    // hurt but survived, while this method must answer true for it.
    if (!field_.Running(expected) || !IsPositive(damage) || !origin.IsFinite() || !field_.TryLive(victim)) {
        return false;
    }
    casualties_.Apply(victim, {{}, origin, cause, damage});
    return true;
}

int CombatRules::ApplyHazardBlastHost(const MatchStamp& expected, const WorldPosition& center, double radius,
                                      double rawDamage, WeaponType warhead, DamageCause cause, double edgeFactor) {
    if (!field_.Running(expected) || !center.IsFinite() || !IsPositive(radius) || !IsPositive(rawDamage)) {
        return 0;
    }
    const int hits = Blast(center, radius, cause, [&](const EntityState& victim, double distance) {
        // Armour comes first, then distance: if 80 is left after armour, a victim halfway out with
        // an edge of 0.5 takes 60.
        return Falloff(distance, radius, edgeFactor) *
               DamageDefinitions::CalculateDamage(rawDamage, warhead, field_.TraitsOf(victim).Armor);
    });
    // A readout without damage or target marks the centre, so the blast is recorded even when it
    // hit nobody.
    casualties_.ReportHit(center, {{}, center, cause, 0});
    return hits;
}

int CombatRules::ApplySupplyBlastHost(const MatchStamp& expected, std::int64_t owner, const WorldPosition& center,
                                      double radius, double rawDamage, double edgeFactor) {
    const int team = field_.State().TeamOf(owner);
    // Team 0 stands for neutral and for unknown owners, and both are refused. The edge is tested
    // as a negated range so that NaN fails too.
    if (!field_.Running(expected) || team == 0 || !center.IsFinite() || !IsPositive(radius) ||
        radius > MaxSupplyBlastRadius || !IsPositive(rawDamage) || !(edgeFactor >= 0 && edgeFactor <= 1)) {
        return 0;
    }
    // Told before anybody is hurt, and even when nobody will be. Blast makes its list afterwards,
    // so it already sees whatever the hook changed.
    field_.TellExplosion(center, DamageCause::Cannon, radius);
    const int hits = Blast(center, radius, DamageCause::SupplyBlast, [&](const EntityState& victim, double distance) {
        const CombatTraits& traits = field_.TraitsOf(victim);
        // IsEnemy lets neutral entities through, so they need a test of their own here;
        // TryApplyAreaDamageHost has none and hits them.
        if (traits.IsAir || victim.Owner == 0 || !IsEnemy(team, victim)) {
            return 0.0;
        }
        return Falloff(distance, radius, edgeFactor) *
               DamageDefinitions::CalculateDamage(rawDamage, WeaponType::Cannon, traits.Armor);
    });
    casualties_.ReportHit(center, {{}, center, DamageCause::SupplyBlast, 0});
    return hits;
}

bool CombatRules::TryApplyAreaDamageHost(const MatchStamp& expected, std::int64_t owner, const WorldPosition& center,
                                         double radius, double rawDamage, DamageCause cause) {
    const MatchState& state = field_.State();
    const int team = state.TeamOf(owner);
    // Only the centre must lie on the map, borders included; the circle may reach beyond.
    const bool isOnMap = center.IsFinite() && center.X >= 0 && center.X <= state.MapWidth() && center.Z >= 0 &&
                         center.Z <= state.MapHeight();
    if (!field_.Running(expected) || team == 0 || !isOnMap || !IsPositive(radius) || !IsPositive(rawDamage)) {
        return false;
    }
    field_.TellExplosion(center, cause, radius);
    // The distance goes unused: the rim takes as much as the centre. The count is dropped too,
    // since the answer is true for a strike that was carried out, even on empty ground.
    Blast(center, radius, cause,
          [&](const EntityState& victim, double) { return IsEnemy(team, victim) ? rawDamage : 0; });
    return true;
}

bool CombatRules::TryTriggerMineHost(const MatchStamp& expected, BuildingRules& buildings, const EntityKey& mineKey) {
    const auto mine = field_.Running(expected) ? field_.TryLive(mineKey) : std::nullopt;
    const BuildingDefinition* definition = mine ? field_.TraitsOf(*mine).Building : nullptr;
    // The key means something only within one match, so the buildings must belong to the same
    // authority as this combat.
    if (!definition || !definition->IsMine || &buildings.Authority() != &field_.Authority()) {
        return false;
    }
    const auto building = buildings.TryGetBuildingSnapshot(mineKey);
    const auto team = field_.TryTeam(mine->Owner);
    // Tests whether there is a team, not its number: a neutral mine has team 0 and passes, while
    // the mine of an owner outside the match stays quiet.
    if (!building || !building->IsBuilt || !team) {
        return false;
    }
    // The oldest unit in reach, which need not be the nearest.
    std::optional<EntityKey> victim;
    // The walk only chooses. It can't stop early, so `!victim` keeps the first match, and the harm
    // waits until the walk is over.
    field_.ForEachWithin(mine->Position, definition->MineRadius, [&](const EntityState& entity, double) {
        const CombatTraits& traits = field_.TraitsOf(entity);
        if (!victim && traits.Unit && !traits.IsAir && IsEnemy(*team, entity)) {
            victim = entity.Key;
        }
    });
    if (!victim) {
        return false;
    }
    // The mine itself is named as the attacker, and its damage is applied whole, without regard to
    // armour or distance.
    casualties_.Apply(*victim, {mineKey, mine->Position, DamageCause::Bomb, definition->MineDamage});
    // The mine is used up by taking all the hit points it had when this call began. If the
    // victim's death has already hurt or removed it, Apply caps the damage or finds nothing to do.
    casualties_.Apply(mineKey, {{}, mine->Position, DamageCause::Bomb, mine->HitPoints});
    return true;
}

}  // namespace Ordovan::Core
