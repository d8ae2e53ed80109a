// Who may shoot at whom.

#include "Rules/Combat/CombatRules.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "Definitions/DamageDefinitions.h"

namespace Ordovan::Rules {

namespace {

/// A building short of energy fires at most this much more slowly.
constexpr double LowestEnergy = 0.25;

/// Whom a fighter shoots first when nobody has told it whom.
enum class Urgency {
    /// An aircraft, for who is made to hunt them.
    Quarry,
    /// It can shoot back.
    Dangerous,
    Harmless,
    Wall
};

Urgency UrgencyOf(const CombatTraits& shooter, const CombatTraits& target) {
    if (target.IsAir && shooter.Unit && shooter.Unit->HuntsAircraft) {
        return Urgency::Quarry;
    }
    if (WorksAgainst(target.Weapon, shooter)) {
        return Urgency::Dangerous;
    }
    return target.Building && target.Building->IsWall ? Urgency::Wall : Urgency::Harmless;
}

}  // namespace

std::optional<Shooter> CombatRules::TryShooter(const EntityKey& attacker) const {
    const auto entity = field_.TryLive(attacker);
    const int team = entity ? field_.State().TeamOf(entity->Owner) : 0;
    if (team == 0) {
        return std::nullopt;
    }
    const CombatTraits& traits = field_.TraitsOf(*entity);
    WeaponProfile weapon = traits.Weapon;
    const CombatOperation operation = weapon.IsArmed() ? field_.Policy.Operation(*entity) : CombatOperation{};
    if (!operation.Enabled) {
        return std::nullopt;
    }
    if (weapon.Defense) {
        weapon.Rate /= std::max(operation.EnergyMultiplier, LowestEnergy);
    }
    const double reach = field_.Hooks.RangeMultiplier(attacker) * field_.Hooks.PossessedRangeBonus(attacker);
    return Shooter{*entity, team, weapon, weapon.Range * reach, &traits};
}

bool CombatRules::IsEnemy(int team, const EntityState& entity) const {
    const auto other = field_.TryTeam(entity.Owner);
    return other && *other != team;
}

bool CombatRules::CouldTarget(const Shooter& shooter, const EntityState& target) const {
    // Teeth don't get through walls.
    const auto isWithinWalls = [&] {
        return shooter.Weapon.Type == WeaponType::Claws &&
               field_.Hooks.DamageModifier(shooter.Entity, target, shooter.Weapon.Type) == 0;
    };
    return IsEnemy(shooter.Team, target) && WorksAgainst(shooter.Weapon, field_.TraitsOf(target)) && !isWithinWalls();
}

bool CombatRules::CanTarget(const Shooter& shooter, const EntityState& target) const {
    return CouldTarget(shooter, target) && field_.Policy.IsVisible(shooter.Team, target);
}

bool CombatRules::CanAttack(const Shooter& shooter, const EntityState& target, double extraRange) const {
    const double distance = GroundDistance(shooter.Entity.Position, target.Position);
    const double farthest = field_.TraitsOf(target).Edge + shooter.Reach + extraRange;
    return distance >= shooter.Weapon.MinRange && distance <= farthest && CanTarget(shooter, target);
}

bool CombatRules::CouldTarget(const EntityKey& attacker, const EntityKey& target) const {
    const auto shooter = TryShooter(attacker);
    const auto entity = field_.TryLive(target);
    return shooter && entity && CouldTarget(*shooter, *entity);
}

bool CombatRules::CanTarget(const EntityKey& attacker, const EntityKey& target) const {
    const auto shooter = TryShooter(attacker);
    const auto entity = field_.TryLive(target);
    return shooter && entity && CanTarget(*shooter, *entity);
}

bool CombatRules::CanAttack(const EntityKey& attacker, const EntityKey& target) const {
    const auto shooter = TryShooter(attacker);
    const auto entity = field_.TryLive(target);
    return shooter && entity && CanAttack(*shooter, *entity);
}

std::optional<EntityKey> CombatRules::TryFindTarget(const Shooter& shooter,
                                                    std::span<const EntityKey> candidates) const {
    if (candidates.size() > MaxAcquireCandidates) {
        return std::nullopt;
    }
    using Choice = std::tuple<Urgency, double, EntityKey>;
    std::optional<Choice> best;
    for (const EntityKey& key : candidates) {
        const auto target = field_.TryLive(key);
        if (!target) {
            continue;
        }
        const CombatTraits& traits = field_.TraitsOf(*target);
        const double distance = GroundDistance(shooter.Entity.Position, target->Position) - traits.Edge;
        const Choice choice{UrgencyOf(*shooter.Traits, traits), std::max(0.0, distance), key};
        if ((!best || choice < *best) && CanAttack(shooter, *target)) {
            best = choice;
        }
    }
    return best ? std::optional(std::get<EntityKey>(*best)) : std::nullopt;
}

bool CombatRules::CanFireAtStructure(const Shooter& shooter) const {
    const WeaponProfile& weapon = shooter.Weapon;
    const UnitDefinition* unit = shooter.Traits->Unit;
    return unit && !unit->IsDecoy && !unit->Heals && !unit->Repairs && !weapon.AirOnly &&
           (!weapon.Only || *weapon.Only == ArmorType::Building) &&
           DamageDefinitions::GetMultiplier(weapon.Type, ArmorType::Building) > 0;
}

bool CombatRules::CanFireAtStructure(const EntityKey& attacker) const {
    const auto shooter = TryShooter(attacker);
    return shooter && CanFireAtStructure(*shooter);
}

}  // namespace Ordovan::Rules
