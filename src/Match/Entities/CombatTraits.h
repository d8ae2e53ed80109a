#pragma once

// What fighting needs to know of each unit and building, worked out once for each faction.
//
//     const CombatTraits& traits = table.Of(faction, entity);

#include <array>
#include <optional>
#include <unordered_map>

#include "Base/Enums.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/Faction.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

struct WeaponProfile {
    /// Hit points that one shot takes, before armour.
    double Damage = 0;
    /// Seconds between two shots.
    double Rate = 0;
    double Range = 0;
    double MinRange = 0;
    /// Radius of the blast.
    double Splash = 0;
    WeaponType Type = WeaponType::None;
    bool CanHitAir = false;
    bool AirOnly = false;
    /// The weapon stands on a building, and never aims at one.
    bool Defense = false;
    /// The only armour that it attacks.
    std::optional<ArmorType> Only{};

    bool IsArmed() const { return Damage > 0 && Rate > 0; }
};

struct CombatTraits {
    WeaponProfile Weapon{};
    ArmorType Armor = ArmorType::LightVehicle;
    bool IsAir = false;
    /// False for mines, and for what the tables don't know.
    bool CanBeTargeted = false;
    /// World units from the centre to the edge, as ranges count it: half a building's longer side, 0 for units.
    double Edge = 0;
    /// One of them, or none for an unknown id.
    const UnitDefinition* Unit = nullptr;
    const BuildingDefinition* Building = nullptr;
};

CombatTraits TraitsOf(const UnitDefinition& unit);
CombatTraits TraitsOf(const BuildingDefinition& building, double gridSize);

/// Whether the weapon could ever do something to such a target.
bool WorksAgainst(const WeaponProfile& weapon, const CombatTraits& target);

class CombatTraitsTable {
public:
    explicit CombatTraitsTable(double gridSize);

    /// The traits of an entity. The reference is good for the table's life.
    const CombatTraits& Of(Faction faction, const EntityState& entity) const;

private:
    using Rows = std::unordered_map<Name, CombatTraits>;

    std::array<Rows, CountOf<Faction>> units_;
    std::array<Rows, CountOf<Faction>> buildings_;
    CombatTraits unknownUnit_;
    CombatTraits unknownBuilding_;
};

}  // namespace Ordovan::Match
