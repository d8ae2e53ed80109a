/*
 * Says how units handle and aim while a player steers them. Turn rates come from a table in
 * degrees, with fallbacks for units it doesn't list, and leave here in radians, as do the limits
 * of pitch. For ballistic weapons, one function leads from elevation to distance and the other
 * back.
 */
#include "Core/Possession/PossessionVehicleConfig.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "Base/Angles.h"
#include "Base/Numbers.h"

namespace Ordovan::Core::PossessionVehicleConfig {
namespace {

/// Degrees a second.
struct Handling {
    std::string_view Unit;
    double Turn;
    // Holds for rows that give only a turn rate.
    double Traverse = 90;
};

constexpr Handling Handlings[] = {
    {"APC", 115},
    {"AntiAir", 110, 140},
    {"Artillery", 45, 40},
    {"Decoy", 50, 60},
    {"Harvester", 55},
    {"HeavyTank", 50, 60},
    {"Humvee", 150},
    {"MCV", 35},
    {"MediumTank", 75},
    {"RepairVehicle", 100},
    {"SupplyTruck", 100},
    // Aircraft
    {"Bomber", 60},
    {"Fighter", 85},
    {"Gunship", 90},
};
constexpr Handling LightVehicle{"", 110};
constexpr Handling HeavyVehicle{"", 55};
constexpr Handling Airplane{"", 85};

// A row in the table goes before everything else, then being an aircraft, then armor. Whatever is
// left handles like a light vehicle.
const Handling& HandlingOf(const UnitDefinition& unit) {
    const auto* known = std::ranges::find(Handlings, std::string_view(unit.Id), &Handling::Unit);
    return known != std::end(Handlings)                ? *known
           : unit.IsAir                                ? Airplane
           : unit.ArmorType == ArmorType::HeavyVehicle ? HeavyVehicle
                                                       : LightVehicle;
}

constexpr double SteepestElevation = 45;

}  // namespace

bool IsHelicopter(const UnitDefinition& unit) {
    return unit.IsAir && unit.Id == "Gunship";
}

bool HasTurret(const UnitDefinition& unit) {
    return unit.IsGroundVehicle() &&
           (unit.WeaponType == WeaponType::Cannon || unit.WeaponType == WeaponType::AARockets);
}

double TurnRate(const UnitDefinition& unit) {
    return ToRadians(HandlingOf(unit).Turn);
}

double TurretTraverseRate(const UnitDefinition& unit) {
    return ToRadians(HandlingOf(unit).Traverse);
}

PitchLimits PitchLimitsOf(const UnitDefinition& unit) {
    if (unit.IsAir) {
        return {ToRadians(-75), ToRadians(30)};
    }
    // Ballistic weapons can't aim below level.
    if (IsBallistic(unit)) {
        return {0, ToRadians(SteepestElevation)};
    }
    return unit.WeaponType == WeaponType::AARockets ? PitchLimits{ToRadians(-5), ToRadians(70)}
                                                    : PitchLimits{ToRadians(-8), ToRadians(20)};
}

double RangeBonus(const UnitDefinition& unit) {
    if (IsHelicopter(unit)) {
        return 1.3;
    }
    // Ballistic vehicles get no bonus, in keeping with BallisticImpactDistance, which reckons with
    // the bare Range.
    return (unit.IsGroundVehicle() && !IsBallistic(unit)) || unit.Id == "Fighter" ? 1.2 : 1;
}

// 45 degrees reach the full range, 15 degrees half of it. Without the clamp, steeper shots would
// fall short again.
double BallisticImpactDistance(const UnitDefinition& unit, double elevation) {
    return unit.Range * std::sin(2 * Clamp(elevation, 0, ToRadians(SteepestElevation)));
}

// The way back: with a range of 100, a distance of 50 gives 15 degrees. Anything beyond the range
// gives 45, and a range of 0 gives level instead of a division by zero.
double BallisticElevationFor(const UnitDefinition& unit, double distance) {
    return unit.Range > 0 ? std::asin(Clamp(distance / unit.Range, 0, 1)) / 2 : 0;
}

}  // namespace Ordovan::Core::PossessionVehicleConfig
