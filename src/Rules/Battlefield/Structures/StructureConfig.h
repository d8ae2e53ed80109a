#pragma once

// Buildings of the landscape that infantry can hold: their size, strength and what they do for who sits inside.
// Distances in world units.

#include "Definitions/UnitDefinitions.h"
#include "Match/Map/MapFeatureLayout.h"

namespace Ordovan::Rules::StructureConfig {

using namespace Match;

/// A longer side from here on makes a structure large.
inline constexpr double LargeStructureSide = 16;
inline constexpr int SmallSlots = 4;
inline constexpr int LargeSlots = 6;
inline constexpr double SmallStructureHp = 600;
inline constexpr double LargeStructureHp = 900;
inline constexpr double OccupantDamageMultiplier = 0.25;
inline constexpr double OccupantRangeMultiplier = 1.2;
/// The part of their hit points that an occupant keeps at most when the structure collapses.
inline constexpr double ExitHealthFraction = 0.25;
/// From a few houses, the nearest free ground is 14.2 away.
inline constexpr double EnterReachPadding = 14.3;
/// The least radius of a hit's blast, in world units.
inline constexpr double MinStructureSplash = 2;

bool IsGarrisonRole(LandmarkRole role);
/// It harms these buildings, and bridges.
bool IsStructureDamageWeapon(WeaponType weapon);
int SlotsFor(double sizeX, double sizeZ);
double HpFor(double sizeX, double sizeZ);

}  // namespace Ordovan::Rules::StructureConfig
