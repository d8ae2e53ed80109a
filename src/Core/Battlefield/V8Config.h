#pragma once

// Numbers and small questions of vehicles that reverse, wrecks, salvage, reclaiming, and buildings of the landscape
// that infantry can hold. Distances in world units, times in seconds.

#include <string_view>

#include "Core/Map/MapFeatureLayout.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Core::V8Config {

// Reversing
inline constexpr double ReverseSpeedMultiplier = 0.6;
/// A goal farther away never makes a vehicle reverse by itself.
inline constexpr double AutoReverseMaxDistance = 40;
/// Cosine of the angle to the heading, below which a goal lies behind.
inline constexpr double AutoReverseConeCos = -0.5;

// Wrecks
inline constexpr double WreckLifetime = 90;
/// The oldest goes first.
inline constexpr int MaxWrecks = 32;
inline constexpr double WreckCoverRadius = 6;
/// The least cosine between the ways to the attacker and to the wreck that counts as cover.
inline constexpr double WreckCoverCos = 0.5;
inline constexpr double WreckCoverMultiplier = 0.5;
inline constexpr double WreckRecycleReach = 5;
/// Or this many cells from the wreck's cell.
inline constexpr int WreckReachCells = 1;
inline constexpr double HarvesterRecycleSeconds = 3;
inline constexpr double SalvageCostFraction = 0.25;
inline constexpr double SalvageMinCredits = 100;
inline constexpr double SalvageMaxCredits = 600;
/// What Syndicate's harvesters get for a wreck, as a multiple of what others get.
inline constexpr double ScavengerSalvageMultiplier = 4.0 / 3.0;

// Reclaiming
inline constexpr double ReclaimSeconds = 5;
inline constexpr double ReclaimCostFraction = 0.25;
inline constexpr double ReclaimHpFraction = 0.25;
/// Credits that an owner must hold for engineers to begin.
inline constexpr double ReclaimMinArmCredits = 100;
inline constexpr std::string_view ReclaimAbility = "Reclaim";

// Buildings of the landscape
/// A longer side from here on makes a structure large.
inline constexpr double LargeStructureSide = 16;
inline constexpr int SmallSlots = 4;
inline constexpr int LargeSlots = 6;
inline constexpr double SmallStructureHp = 600;
inline constexpr double LargeStructureHp = 900;
/// Share of hit points that a ruin shows.
inline constexpr double RuinDisplayFraction = 0.35;
inline constexpr double OccupantDamageMultiplier = 0.25;
inline constexpr double OccupantRangeMultiplier = 1.2;
/// The part of their hit points that an occupant keeps at most when the structure collapses.
inline constexpr double ExitHealthFraction = 0.25;
inline constexpr double EnterReachPadding = 14;
/// The least radius of a hit's blast, in world units.
inline constexpr double MinStructureSplash = 2;

/// Ground vehicles drive backwards, and leave a wreck.
bool CanReverse(const UnitDefinition& unit);
bool LeavesWreck(const UnitDefinition& unit);
/// Credits for recycling its wreck.
double SalvageReward(const UnitDefinition& unit);
double ReclaimCost(const UnitDefinition& unit);
bool IsReclaimable(std::string_view definitionId);
/// Wrecks protect against it.
bool IsCoverWeapon(WeaponType weapon);

bool IsGarrisonRole(LandmarkRole role);
bool IsStructureDamageWeapon(WeaponType weapon);
int SlotsFor(double sizeX, double sizeZ);
double HpFor(double sizeX, double sizeZ);

}  // namespace Ordovan::Core::V8Config
