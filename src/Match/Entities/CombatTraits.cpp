/*
 * Flattens unit and building definitions into one shape, so that a fight can weigh either kind by
 * the same fields. The table's constructor runs both factions' versions of the definitions through
 * TraitsOf, and Of then only looks rows up by faction, kind and id. WorksAgainst takes the weapon
 * from one such row and the whole of another.
 */
#include "Match/Entities/CombatTraits.h"

#include <algorithm>

#include "Definitions/DamageDefinitions.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan::Match {

CombatTraits TraitsOf(const UnitDefinition& unit) {
    // The traits point to the definition, which must therefore outlive them.
    return {.Weapon = {.Damage = unit.Damage,
                       .Rate = unit.AttackRate,
                       .Range = unit.Range,
                       .MinRange = unit.MinRange,
                       .Splash = unit.Splash,
                       .Type = unit.WeaponType,
                       .CanHitAir = unit.CanHitAir,
                       .Only = unit.TargetsOnly},
            .Armor = unit.ArmorType,
            .IsAir = unit.IsAir,
            .CanBeTargeted = true,
            .Unit = &unit};
}

CombatTraits TraitsOf(const BuildingDefinition& building, double gridSize) {
    CombatTraits traits{.Armor = ArmorType::Building,
                        .CanBeTargeted = !building.IsMine,
                        .Edge = building.HalfLength(gridSize),
                        .Building = &building};
    // Other buildings keep the default weapon with a Damage of 0, so IsArmed is false for them.
    if (building.IsDefense) {
        traits.Weapon = {.Damage = building.DefenseDamage,
                         .Rate = building.DefenseRate,
                         .Range = building.DefenseRange,
                         .Type = building.DefenseWeapon,
                         .CanHitAir = building.DefenseCanHitAir,
                         .AirOnly = building.DefenseTargetsOnlyAir,
                         .Defense = true};
    }
    return traits;
}

bool WorksAgainst(const WeaponProfile& weapon, const CombatTraits& target) {
    // A target in the air needs CanHitAir, while one on the ground only needs AirOnly to be unset.
    // IsArmed isn't asked here.
    return target.CanBeTargeted && !(weapon.Defense && target.Building) &&
           (target.IsAir ? weapon.CanHitAir : !weapon.AirOnly) && (!weapon.Only || *weapon.Only == target.Armor) &&
           DamageDefinitions::GetMultiplier(weapon.Type, target.Armor) > 0;
}

// CanBeTargeted keeps its default of false, so WorksAgainst refuses an unknown building.
CombatTraitsTable::CombatTraitsTable(double gridSize) : unknownBuilding_{.Armor = ArmorType::Building} {
    for (const Faction faction : {Faction::Vanguard, Faction::Syndicate}) {
        const auto index = static_cast<std::size_t>(faction);
        for (const UnitDefinition& unit : UnitDefinitions::All()) {
            units_[index].emplace(unit.Id, TraitsOf(FactionDefinitions::Unit(faction, unit.Id)));
        }
        for (const BuildingDefinition& building : BuildingDefinitions::All()) {
            buildings_[index].emplace(building.Id,
                                      TraitsOf(FactionDefinitions::Building(faction, building.Id), gridSize));
        }
    }
}

const CombatTraits& CombatTraitsTable::Of(Faction faction, const EntityState& entity) const {
    const bool isUnit = entity.Key.Kind == EntityKind::Unit;
    // Whatever is not a unit is looked up among the buildings, so a resource whose id is not found
    // there gets unknownBuilding_.
    const Rows& rows = (isUnit ? units_ : buildings_)[static_cast<std::size_t>(faction)];
    const auto row = rows.find(entity.DefinitionId);
    return row != rows.end() ? row->second : isUnit ? unknownUnit_ : unknownBuilding_;
}

}  // namespace Ordovan::Match
