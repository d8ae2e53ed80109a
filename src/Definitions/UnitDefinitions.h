#pragma once

// What each unit is, costs and can do, and what its owner must have built first. Change the table in
// UnitDefinitions.cpp. A match asks for the row of an owner's faction: see Rules/State/FactionCatalog.h.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Name.h"

namespace Ordovan {

/// Aircraft are vehicles that fly.
enum class UnitCategory : std::int32_t { Infantry, Vehicle };

enum class WeaponType : std::int32_t { Bullets, Cannon, Rockets, AARockets, Claws, Sniper, Flame, Grenade, Bomb, None };
constexpr WeaponType LastOf(WeaponType) {
    return WeaponType::None;
}

enum class ArmorType : std::int32_t { Infantry, LightVehicle, HeavyVehicle, Air, Building };
constexpr ArmorType LastOf(ArmorType) {
    return ArmorType::Building;
}

/// Distances in world units, times in seconds, money in credits. 0 and an empty name stand for "none".
struct UnitDefinition {
    Name Id{};
    /// English; the name that players see comes from FactionDefinitions::DisplayName.
    std::string DisplayName{};
    UnitCategory Category{};
    /// The building that makes it; none for what only the rules bring about. Its menu has the order of the table.
    Name ProducedAt{};
    /// A second building that offers it.
    Name AlsoProducedAt{};
    /// World units a second.
    double Speed = 0;
    double Hp = 0;
    /// For each shot; unarmed units have 0.
    double Damage = 0;
    /// Seconds between two shots.
    double AttackRate = 0;
    double Range = 0;
    double Cost = 0;
    double BuildTime = 0;
    Ordovan::WeaponType WeaponType = Ordovan::WeaponType::None;
    Ordovan::ArmorType ArmorType{};
    double ModelScale = 1;
    /// Size of its body.
    double Footprint = 1;
    bool IsHarvester = false;
    double HarvestCapacity = 0;
    /// Crystal a second.
    double HarvestRate = 0;
    /// It cannot hit what is closer.
    double MinRange = 0;
    /// Radius of its shots' blast.
    double Splash = 0;
    bool IsAir = false;
    bool CanHitAir = false;
    /// The only armour that it attacks.
    std::optional<Ordovan::ArmorType> TargetsOnly{};
    bool Heals = false;
    bool Repairs = false;
    bool IsTransport = false;
    /// Seats.
    int Capacity = 0;
    /// Drives over enemy infantry.
    bool Crushes = false;
    /// Fights from the buildings of the landscape.
    bool CanGarrison = false;
    /// Captures, reclaims, and rebuilds bridges and ruins.
    bool IsEngineer = false;
    /// A depot on wheels, which carries decoys.
    bool IsSupplyTruck = false;
    /// Stands still, hurts nobody, and is shown to other teams as what it imitates.
    bool IsDecoy = false;
    /// A base that drives.
    bool IsMcv = false;
    /// How many one owner may have, living and ordered; 0 for any number.
    int MaxPerOwner = 0;
    /// Crystal does it no harm.
    bool WearsMask = false;
    /// Shoots at aircraft first.
    bool HuntsAircraft = false;
    /// An aircraft that can stand still.
    bool Hovers = false;
    /// Degrees a second, for a player who steers it: the hull, and the gun.
    double TurnRate = 0;
    double TurretRate = 90;
    /// What it does when told to use its ability; see AbilityDefinitions.
    Name Ability{};
    /// A second one, which is asked for by name.
    Name SpecialAbility{};
    /// The tech tree: buildings that the owner needs besides the producer.
    std::vector<Name> Prerequisites{};

    bool IsProducedAt(Name building) const { return building == ProducedAt || building == AlsoProducedAt; }
    bool IsGroundVehicle() const { return Category == UnitCategory::Vehicle && !IsAir; }

    bool operator==(const UnitDefinition&) const = default;
};

/// Throws ArgumentError when a value is out of bounds or two values contradict each other.
void Validate(const UnitDefinition& unit);

namespace UnitDefinitions {

const UnitDefinition* TryGet(std::string_view id);
const UnitDefinition& Get(std::string_view id);
/// By id.
const std::vector<UnitDefinition>& All();
/// What a building offers, in the order of its menu.
const std::vector<Name>& ProducedAt(Name building);
/// False for what is no unit.
bool Has(std::string_view id, bool UnitDefinition::*trait);

}  // namespace UnitDefinitions

}  // namespace Ordovan
