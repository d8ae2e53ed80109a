/*
 * Works out from a unit's definition how its weapon behaves in the player's hands: where shots
 * start, how far the gun tilts and how far it reaches. The functions keep no state. IsBallistic
 * splits guns that fire in an arc from the rest, and for those, elevation and distance convert
 * into each other.
 */
#include "Match/Steering/PossessionVehicleConfig.h"

#include <algorithm>
#include <cmath>

#include "Base/Angles.h"
#include "Base/Numbers.h"
#include "Base/Trigonometry.h"

namespace Ordovan::Match::PossessionVehicleConfig {
namespace {

constexpr double SteepestElevation = 45;
constexpr double SoldierShotHeight = 1.7;
constexpr double DogBiteHeight = 0.65;

}  // namespace

double ShotHeight(const UnitDefinition& unit) {
    return unit.Category == UnitCategory::Vehicle ? MuzzleHeight
           : unit.WeaponType == WeaponType::Claws ? DogBiteHeight
                                                  : SoldierShotHeight;
}

double BlastReach(const UnitDefinition& unit) {
    constexpr double Smallest = 6;
    return std::max(Smallest, unit.Splash);
}

bool HasTurret(const UnitDefinition& unit) {
    return unit.IsGroundVehicle() &&
           (unit.WeaponType == WeaponType::Cannon || unit.WeaponType == WeaponType::AARockets);
}

PitchLimits PitchLimitsOf(const UnitDefinition& unit) {
    if (unit.IsAir) {
        return {ToRadians(-75), ToRadians(30)};
    }
    // Asked before the weapon type, so a cannon that fires in an arc never points below the
    // horizon.
    if (IsBallistic(unit)) {
        return {0, ToRadians(SteepestElevation)};
    }
    return unit.WeaponType == WeaponType::AARockets ? PitchLimits{ToRadians(-5), ToRadians(70)}
                                                    : PitchLimits{ToRadians(-8), ToRadians(20)};
}

double GunPitch(const UnitDefinition& unit, double wanted) {
    const auto [lowest, highest] = PitchLimitsOf(unit);
    return Clamp(wanted, lowest, highest);
}

double RangeBonus(const UnitDefinition& unit) {
    if (unit.Hovers) {
        return 1.3;
    }
    const bool aims =
        unit.Category == UnitCategory::Vehicle && !IsBallistic(unit) && unit.WeaponType != WeaponType::Bomb;
    return aims ? 1.2 : 1;
}

// With a range of 40, 15 degrees gives 40 * sin(30) = 20, and 45 degrees gives the full 40.
double BallisticImpactDistance(const UnitDefinition& unit, double elevation) {
    return unit.Range * Sin(2 * Clamp(elevation, 0, ToRadians(SteepestElevation)));
}

double BallisticElevationFor(const UnitDefinition& unit, double distance) {
    const double sine = unit.Range > 0 ? Clamp(distance / unit.Range, 0, 1) : 0;
    // This is half the arcsine: 20 of 40 gives 30 / 2 = 15 degrees. Distances beyond the range
    // give 45.
    return Atan2(sine, std::sqrt(1 - sine * sine)) / 2;
}

}  // namespace Ordovan::Match::PossessionVehicleConfig
