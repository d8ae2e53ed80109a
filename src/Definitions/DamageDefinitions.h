#pragma once

// How well each weapon works against each armour.

#include <optional>
#include <string_view>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::DamageDefinitions {

/// 0 when the weapon cannot harm that armour at all.
double GetMultiplier(WeaponType weapon, ArmorType armor);

/// `baseDamage` scaled by the multiplier. Throws ArgumentRangeError unless it is between 0 and 1e9.
double CalculateDamage(double baseDamage, WeaponType weapon, ArmorType armor);

/// Whether the unit could ever do something to whom such armour protects.
bool CouldHurt(const UnitDefinition& attacker, ArmorType armor);

/// A weapon's name as reports of hits carry it: "Bullets".
std::string_view NameOf(WeaponType weapon);
/// None for names of other harm, such as "Toxin" or "Nuke", which the table does not scale.
std::optional<WeaponType> TryWeapon(std::string_view name);

}  // namespace Ordovan::DamageDefinitions
