#pragma once

// How well each weapon works against each armour.

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::DamageDefinitions {

/// 0 when the weapon cannot harm that armour at all.
double GetMultiplier(WeaponType weapon, ArmorType armor);

/// `baseDamage` scaled by the multiplier. Throws ArgumentRangeError unless it is between 0 and 1e9.
double CalculateDamage(double baseDamage, WeaponType weapon, ArmorType armor);

}  // namespace Ordovan::DamageDefinitions
