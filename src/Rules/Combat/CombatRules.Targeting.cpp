// Who may shoot at whom.

#include "Rules/Combat/CombatRules.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "Definitions/DamageDefinitions.h"
#include "Match/Entities/SupplyConfig.h"

namespace Ordovan::Rules {

namespace {

/// A building short of energy fires at most this much more slowly.
constexpr double LowestEnergy = 0.25;
/// Below this part of its damage, a weapon only scratches.
constexpr double LeastEffect = 0.25;
/// The same for buildings that do nothing: riflemen still shoot them down together, snipers don't.
constexpr double LeastOnBuildings = 0.1;
/// How far a truck full of supplies takes its enemies along.
constexpr double LongestBlast = SupplyConfig::BlastBaseRadius + SupplyConfig::BlastPoolRadius;

/// Whether the weapon could ever do something to such a target.
bool WorksAgainst(const WeaponProfile& weapon, const CombatTraits& target) {
    return target.CanBeTargeted && !(weapon.Defense && target.Building) &&
           (target.IsAir ? weapon.CanHitAir : !weapon.AirOnly) && (!weapon.Only || *weapon.Only == target.Armor) &&
           DamageDefinitions::GetMultiplier(weapon.Type, target.Armor) > 0;
}

}  // namespace

std::optional<Shooter> CombatRules::TryShooter(const EntityKey& attacker) const {
    const auto entity = field_.TryLive(attacker);
    return entity ? TryShooter(*entity) : std::nullopt;
}

std::optional<Shooter> CombatRules::TryShooter(const EntityState& attacker) const {
    const int team = field_.State().TeamOf(attacker.Owner);
    if (team == 0) {
        return std::nullopt;
    }
    const CombatTraits& traits = field_.TraitsOf(attacker);
    WeaponProfile weapon = traits.Weapon;
    const CombatOperation operation = weapon.IsArmed() ? field_.Policy.Operation(attacker) : CombatOperation{};
    if (!operation.Enabled) {
        return std::nullopt;
    }
    if (weapon.Defense) {
        weapon.Rate /= std::max(operation.EnergyMultiplier, LowestEnergy);
    }
    const double reach = field_.Hooks.RangeMultiplier(attacker.Key) * field_.Hooks.PossessedRangeBonus(attacker.Key);
    return Shooter{attacker, team, weapon, weapon.Range * reach, &traits};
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
    return distance >= shooter.Weapon.MinRange && distance <= EdgeOf(target) + shooter.Reach + extraRange &&
           CanTarget(shooter, target);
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

double CombatRules::EdgeOf(const EntityState& entity) const {
    // Traits take long to look up.
    return entity.Key.Kind == EntityKind::Building ? field_.TraitsOf(entity).Edge : 0;
}

double CombatRules::GapTo(const Shooter& shooter, const EntityState& target) const {
    return std::max(0.0, GroundDistance(shooter.Entity.Position, target.Position) - EdgeOf(target));
}

Urgency CombatRules::UrgencyOf(const Shooter& shooter, const EntityState& target) const {
    const CombatTraits& self = *shooter.Traits;
    const CombatTraits& other = field_.TraitsOf(target);
    const bool hunts = self.Unit && self.Unit->HuntsAircraft;
    const bool takesBuildings = other.Unit && other.Unit->IsEngineer;
    const bool isDangerous = other.Weapon.IsArmed() || takesBuildings;
    const double effect = DamageDefinitions::GetMultiplier(shooter.Weapon.Type, other.Armor);
    const bool threatens = WorksAgainst(other.Weapon, self);
    // It would take them minutes, while their army marches on.
    const bool isWasteOfTime = hunts || (effect < LeastOnBuildings && !threatens);
    if (other.Building && other.Building->IsWall) {
        return Urgency::Harmless;
    }
    if (other.Building && (other.Building->NeutralIncome > 0 || isWasteOfTime)) {
        return Urgency::None;
    }
    if (other.Unit && other.Unit->IsSupplyTruck && !self.IsAir && shooter.Reach <= LongestBlast) {
        // It harms nobody until it blows up beside them.
        return Urgency::None;
    }
    // Everybody first deals with those whom the own weapon is made for: snipers with engineers, not with tanks.
    const bool isRival = threatens && effect >= LeastEffect;
    if (hunts ? other.IsAir : isRival || (takesBuildings && (self.Building || effect >= 1))) {
        return Urgency::Foremost;
    }
    return isDangerous ? Urgency::Dangerous : Urgency::Harmless;
}

bool CombatRules::OnlyScratches(const Shooter& shooter, const EntityState& target) const {
    return DamageDefinitions::GetMultiplier(shooter.Weapon.Type, field_.TraitsOf(target).Armor) < LeastEffect;
}

std::optional<EntityKey> CombatRules::TryFindTarget(const Shooter& shooter, std::span<const EntityKey> candidates,
                                                    const std::optional<EntityKey>& current) const {
    if (candidates.size() > MaxAcquireCandidates) {
        return std::nullopt;
    }
    using Choice = std::tuple<Urgency, bool, double, EntityKey>;
    std::optional<Choice> best;
    for (const EntityKey& key : candidates) {
        const auto target = field_.TryLive(key);
        if (!target) {
            continue;
        }
        Choice choice{Urgency::Foremost, key != current, GapTo(shooter, *target), key};
        if (best && *best < choice) {
            continue;
        }
        std::get<Urgency>(choice) = UrgencyOf(shooter, *target);
        if ((!best || choice < *best) && std::get<Urgency>(choice) != Urgency::None && CanAttack(shooter, *target)) {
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
