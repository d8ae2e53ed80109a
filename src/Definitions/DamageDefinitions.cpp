#include "Definitions/DamageDefinitions.h"

#include <array>
#include <cstddef>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Definitions/Validation.h"

namespace Ordovan::DamageDefinitions {

namespace {

struct Row {
    std::string_view Weapon;
    /// In the order of ArmorType.
    EnumTable<ArmorType, double> Multipliers;
};

// In the order of WeaponType.
// clang-format off
constexpr EnumTable<WeaponType, Row> Rows{{
    //            Infantry  LightVehicle  HeavyVehicle   Air  Building
    {"Bullets",   {{   1.2,          0.5,         0.15,  0.3,     0.15}}},
    {"Cannon",    {{   0.6,         0.85,            1,    0,      1.1}}},
    {"Rockets",   {{   0.4,            1,            1,  0.8,     0.85}}},
    {"AARockets", {{   0.2,          0.4,          0.2,  1.5,      0.1}}},
    {"Claws",     {{     2,            0,            0,    0,        0}}},
    {"Sniper",    {{     1,          0.1,         0.05,    0,     0.05}}},
    {"Flame",     {{   1.5,          0.6,         0.25,    0,      1.2}}},
    {"Grenade",   {{   1.1,         0.75,          0.4,    0,        1}}},
    {"Bomb",      {{   1.2,          1.1,          0.9,    0,      1.6}}},
    {"None",      {{     0,            0,            0,    0,        0}}},
}};
// clang-format on

}  // namespace

double GetMultiplier(WeaponType weapon, ArmorType armor) {
    return Rows[weapon].Multipliers[armor];
}

double CalculateDamage(double baseDamage, WeaponType weapon, ArmorType armor) {
    if (!(baseDamage >= 0 && baseDamage <= Validation::MaxValue)) {
        throw ArgumentRangeError("baseDamage");
    }
    return GetMultiplier(weapon, armor) * baseDamage;
}

bool CouldHurt(const UnitDefinition& attacker, ArmorType armor) {
    return attacker.Damage > 0 && (armor != ArmorType::Air || attacker.CanHitAir) &&
           (!attacker.TargetsOnly || attacker.TargetsOnly == armor) && GetMultiplier(attacker.WeaponType, armor) > 0;
}

std::string_view NameOf(WeaponType weapon) {
    return Rows[weapon].Weapon;
}

}  // namespace Ordovan::DamageDefinitions
