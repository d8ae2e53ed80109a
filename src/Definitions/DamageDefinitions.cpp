/*
 * Looks up how strongly a weapon hurts a kind of armor and scales a base damage by it. The factors
 * sit in a constant grid, one row for each weapon and one column for each armor, whose order has
 * to follow the enumerators.
 */
#include "Definitions/DamageDefinitions.h"

#include <array>
#include <cstddef>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Definitions/Validation.h"

namespace Ordovan::DamageDefinitions {

namespace {

// clang-format off
constexpr EnumTable<WeaponType, EnumTable<ArmorType, double>> Multipliers{{
    // Infantry  LightVehicle  HeavyVehicle   Air  Building
    {{      1.2,          0.5,         0.15,  0.3,     0.15}},  // Bullets
    {{      0.6,         0.85,            1,    0,      1.1}},  // Cannon
    {{      0.4,            1,            1,  0.8,     0.85}},  // Rockets
    {{      0.2,          0.4,          0.2,  1.5,      0.1}},  // AARockets
    {{        2,            0,            0,    0,        0}},  // Claws
    {{        1,          0.1,         0.05,    0,     0.05}},  // Sniper
    {{      1.5,          0.6,         0.25,    0,      1.2}},  // Flame
    {{      1.1,         0.75,          0.4,    0,        1}},  // Grenade
    {{      1.2,          1.1,          0.9,    0,      1.6}},  // Bomb
    {{        0,            0,            0,    0,        0}},  // None
}};
// clang-format on

}  // namespace

double GetMultiplier(WeaponType weapon, ArmorType armor) {
    return Multipliers[weapon][armor];
}

// A base of 100 from a Cannon gives 110 against a Building and 0 against Air.
double CalculateDamage(double baseDamage, WeaponType weapon, ArmorType armor) {
    // Written as a negated range because NaN fails both comparisons and so is refused along with
    // negative values.
    if (!(baseDamage >= 0 && baseDamage <= Validation::MaxValue)) {
        throw ArgumentRangeError("baseDamage");
    }
    return GetMultiplier(weapon, armor) * baseDamage;
}

}  // namespace Ordovan::DamageDefinitions
