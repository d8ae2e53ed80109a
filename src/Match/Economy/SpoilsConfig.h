#pragma once

// What wrecks are good for: cover, salvage for harvesters, and units that engineers reclaim. Distances in world units,
// times in seconds.

#include <string_view>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Match::SpoilsConfig {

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

/// Credits for recycling its wreck.
double SalvageReward(const UnitDefinition& unit);
double ReclaimCost(const UnitDefinition& unit);
/// Wrecks protect against it.
bool IsCoverWeapon(WeaponType weapon);

}  // namespace Ordovan::Match::SpoilsConfig
