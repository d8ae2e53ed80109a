// Harm that comes without a shot: hazards, blasts, superweapons and mines.

#include "Rules/Combat/CombatRules.h"

#include "Definitions/DamageDefinitions.h"

namespace Ordovan::Rules {

namespace {

/// What is left at a distance, when `edge` of the damage reaches the rim.
double Falloff(double distance, double radius, double edge) {
    return 1 - (1 - edge) * distance / radius;
}

}  // namespace

template <typename DamageOf>
void CombatRules::Blast(std::int64_t owner, const WorldPosition& center, double radius, DamageCause cause,
                        DamageOf damageOf) {
    field_.ForEachWithin(center, radius, [&](const EntityState& entity, double distance) {
        const double damage = damageOf(entity, distance);
        if (damage > 0) {
            casualties_.Apply(entity.Key, {{}, center, cause, damage, owner});
        }
    });
}

void CombatRules::ApplyHazardDamage(const EntityKey& victim, double damage, DamageCause cause,
                                    const WorldPosition& origin) {
    if (damage > 0) {
        casualties_.Apply(victim, {{}, origin, cause, damage});
    }
}

void CombatRules::ApplyHazardBlast(const WorldPosition& center, double radius, double rawDamage, WeaponType warhead,
                                   DamageCause cause, double edgeFactor) {
    Blast(0, center, radius, cause, [&](const EntityState& victim, double distance) {
        return Falloff(distance, radius, edgeFactor) *
               DamageDefinitions::CalculateDamage(rawDamage, warhead, field_.TraitsOf(victim).Armor);
    });
    casualties_.ReportHit(center, {{}, center, cause, 0});
}

void CombatRules::ApplySupplyBlast(std::int64_t owner, const WorldPosition& center, double radius, double rawDamage,
                                   double edgeFactor) {
    const int team = field_.State().TeamOf(owner);
    field_.Hooks.ExplosiveImpact(center, DamageCause::Cannon, radius);
    Blast(owner, center, radius, DamageCause::SupplyBlast, [&](const EntityState& victim, double distance) {
        const CombatTraits& traits = field_.TraitsOf(victim);
        if (traits.IsAir || victim.Owner == 0 || !IsEnemy(team, victim)) {
            return 0.0;
        }
        return Falloff(distance, radius, edgeFactor) *
               DamageDefinitions::CalculateDamage(rawDamage, WeaponType::Cannon, traits.Armor);
    });
    casualties_.ReportHit(center, {{}, center, DamageCause::SupplyBlast, 0});
}

void CombatRules::ApplyAreaDamage(std::int64_t owner, const WorldPosition& center, double radius, double rawDamage,
                                  DamageCause cause) {
    const int team = field_.State().TeamOf(owner);
    field_.Hooks.ExplosiveImpact(center, cause, radius);
    Blast(owner, center, radius, cause,
          [&](const EntityState& victim, double) { return IsEnemy(team, victim) ? rawDamage : 0; });
}

void CombatRules::TriggerMine(const EntityKey& mineKey) {
    const auto mine = field_.TryLive(mineKey);
    if (!mine) {
        return;
    }
    const BuildingDefinition& definition = *field_.TraitsOf(*mine).Building;
    const int team = field_.State().TeamOf(mine->Owner);
    // The oldest unit in reach, which need not be the nearest.
    std::optional<EntityKey> victim;
    field_.ForEachWithin(mine->Position, definition.MineRadius, [&](const EntityState& entity, double) {
        const CombatTraits& traits = field_.TraitsOf(entity);
        if (!victim && traits.Unit && !traits.IsAir && IsEnemy(team, entity)) {
            victim = entity.Key;
        }
    });
    if (!victim) {
        return;
    }
    casualties_.Apply(*victim, {mineKey, mine->Position, DamageCause::Bomb, definition.MineDamage, mine->Owner});
    casualties_.Apply(mineKey, {{}, mine->Position, DamageCause::Bomb, mine->HitPoints});
}

}  // namespace Ordovan::Rules
