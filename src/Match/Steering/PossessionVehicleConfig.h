#pragma once

// How vehicles and aircraft handle that a player steers in first person. Angles in radians.

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Match::PossessionVehicleConfig {

/// World units above the ground at which a vehicle's shots leave it.
inline constexpr double MuzzleHeight = 2.2;
/// The same for any unit that a player steers.
double ShotHeight(const UnitDefinition& unit);
/// World units between the place where a shell or bomb lands and an enemy that it still finds.
double BlastReach(const UnitDefinition& unit);
/// The part of their speed that airplanes need to stay in the air.
inline constexpr double AirplaneMinThrottleFraction = 0.6;

/// Whether the unit's shells fly in an arc: then the elevation decides how far.
inline bool IsBallistic(const UnitDefinition& unit) {
    return unit.IsGroundVehicle() && unit.MinRange > 0;
}
/// Whether whoever steers the unit fires at nothing else.
inline bool FiresOnlyAtAircraft(const UnitDefinition& unit) {
    return unit.IsAir && !unit.Hovers && unit.WeaponType != WeaponType::Bomb;
}
/// Whether the unit's gun turns by itself; other guns point where the hull points.
bool HasTurret(const UnitDefinition& unit);

struct PitchLimits {
    double Min = 0;
    double Max = 0;
};
/// How far the unit's gun points down and up, in radians.
PitchLimits PitchLimitsOf(const UnitDefinition& unit);
/// Where the gun goes when the player aims so high.
double GunPitch(const UnitDefinition& unit, double wanted);

/// Whoever aims by hand reaches a little farther: the factor for its range.
double RangeBonus(const UnitDefinition& unit);

/// Where a shell lands that is fired at this elevation, up to 45 degrees, and the way back.
double BallisticImpactDistance(const UnitDefinition& unit, double elevation);
double BallisticElevationFor(const UnitDefinition& unit, double distance);

}  // namespace Ordovan::Match::PossessionVehicleConfig
