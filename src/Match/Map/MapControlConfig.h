#pragma once

// Numbers of what a map offers to fight over: bridges and control points. Distances in world units, times in seconds.

#include <cstdint>

#include "Base/Numbers.h"

namespace Ordovan::Match::MapControlConfig {

// Bridges
inline constexpr double BridgeMaxHp = 2500;
/// The part of an explosion's damage to buildings that a bridge takes.
inline constexpr double BridgeSplashFactor = 0.5;
/// The part of all hit points that a repaired bridge has.
inline constexpr double BridgeRepairFraction = 0.5;
/// World units within which engineers repair a bridge: around an anchor, and around the deck itself.
inline constexpr double BridgeRepairReach = 10;
inline constexpr double BridgeDeckRepairReach = 5;
/// World units from the end of the deck to its anchor.
inline constexpr double BridgeAnchorOffset = 8;

// Control points
inline constexpr double CaptureRadius = 14;
inline constexpr double CaptureSeconds = 10;
/// The least units of one team that capture faster.
inline constexpr int CaptureBonusUnits = 3;
inline constexpr double CaptureBonusMultiplier = 1.25;
inline constexpr int RadioVisionCells = 24;
inline constexpr double FuelIncomeAmount = 25;
inline constexpr double FuelIncomeInterval = 5;
inline constexpr double HospitalRadius = 16;
inline constexpr double HospitalHealPerSecond = 6;

// Where control points stand
/// Cells on each side.
inline constexpr int FootprintCells = 2;
inline constexpr double MinBaseDistance = 120;
/// Free ground around the deck of a bridge.
inline constexpr double BridgeClearance = 16;

// Control points hold cells of the grid under ids that no entity ever gets.
inline constexpr std::int64_t MapFootprintIdBase = MaxExactInteger - 1024;

}  // namespace Ordovan::Match::MapControlConfig
