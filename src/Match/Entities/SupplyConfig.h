#pragma once

// The supply truck, a depot on wheels, and the decoys that it carries. Times in seconds, distances in world units.

#include <string_view>

#include "Base/Numbers.h"

namespace Ordovan::Match::SupplyConfig {

inline constexpr std::string_view TruckId = "SupplyTruck";
inline constexpr std::string_view DecoyId = "Decoy";
/// What other teams take a decoy for.
inline constexpr std::string_view DecoyMimicId = "HeavyTank";
/// Deploys a truck, and packs it up again.
inline constexpr std::string_view DeployAbility = "SupplyDeploy";
inline constexpr std::string_view LoadDecoyAbility = "LoadDecoy";
inline constexpr double DeploySeconds = 2;

// What a truck does for units on the ground around it
inline constexpr double MobileRadius = 12;
inline constexpr double DeployedRadius = 24;
inline constexpr double MobileFireRate = 1.2;
inline constexpr double DeployedFireRate = 1.35;
/// The part of a unit's full health that a deployed truck restores in a second.
inline constexpr double DeployedRepairFractionPerSecond = 0.005;

// Its supplies
inline constexpr double MaxPool = 1000;
/// Supplies that a truck spends on each shot that it hastens.
inline constexpr double ShotCost = 2;
/// World units from the edge of a depot within which a truck is supplied.
inline constexpr double DepotRadius = 40;
inline constexpr double DepotRefillPerSecond = 25;
/// Anywhere, once it has been out of combat for IdleDelaySeconds.
inline constexpr double IdleRefillPerSecond = 3;
inline constexpr double IdleDelaySeconds = 10;

// What happens to those around it when it is destroyed: the fuller, the worse
inline constexpr double BlastBaseDamage = 120;
inline constexpr double BlastPoolDamage = 380;
inline constexpr double BlastBaseRadius = 14;
inline constexpr double BlastPoolRadius = 10;
/// The part of the damage that reaches the rim.
inline constexpr double BlastEdgeFactor = 0.25;

// Its decoys
inline constexpr int CargoSlots = 3;
inline constexpr double DecoyChargeSeconds = 6;
inline constexpr double UnloadRingRadius = 9;
/// World units between a decoy and the truck that takes it back.
inline constexpr double PackRadius = 14;

/// The health that a decoy shows, 0 to 1: that of a tank of `mimicHitPoints` which took the same hits.
inline double DisguisedHealthFraction(double hitPoints, double maxHitPoints, double mimicHitPoints) {
    return hitPoints <= 0 ? 0 : Clamp(1 - (maxHitPoints - hitPoints) / mimicHitPoints, 0.01, 1);
}

}  // namespace Ordovan::Match::SupplyConfig
