#pragma once

// How vehicles and aircraft handle that a player steers in first person. Angles in radians.

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Core::PossessionVehicleConfig {

/// Above the ground: where a vehicle's shots leave it, and where its player's eyes are.
inline constexpr double MuzzleHeight = 2.2;
/// From where shells and bombs land, how far off an enemy may be.
inline constexpr double BallisticAimRadius = 6;
/// Of their speed, what airplanes need to stay in the air.
inline constexpr double AirplaneMinThrottleFraction = 0.6;

/// Its shells fly in an arc: the elevation decides how far.
inline bool IsBallistic(const UnitDefinition& unit) {
    return unit.IsGroundVehicle() && unit.MinRange > 0;
}
/// Its gun turns by itself; others point where the hull points.
bool HasTurret(const UnitDefinition& unit);

struct PitchLimits {
    double Min = 0;
    double Max = 0;
};
/// How far its gun points down and up.
PitchLimits PitchLimitsOf(const UnitDefinition& unit);

/// Whoever aims by hand reaches a little farther: the factor for its range.
double RangeBonus(const UnitDefinition& unit);

/// Where a shell lands that is fired at this elevation, up to 45 degrees, and the way back.
double BallisticImpactDistance(const UnitDefinition& unit, double elevation);
double BallisticElevationFor(const UnitDefinition& unit, double distance);

}  // namespace Ordovan::Core::PossessionVehicleConfig
