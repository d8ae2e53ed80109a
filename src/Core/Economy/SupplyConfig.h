#pragma once

// The supply truck: a depot on wheels.

#include <string_view>

namespace Ordovan::Core::SupplyConfig {

inline constexpr std::string_view TruckId = "SupplyTruck";
/// Looks like a heavy tank from afar, stands still and hurts nobody.
inline constexpr std::string_view DecoyId = "Decoy";
inline constexpr std::string_view DeployAbility = "SupplyDeploy";
inline constexpr std::string_view LoadDecoyAbility = "LoadDecoy";
inline constexpr double DecoyChargeCost = 75;
/// Decoys that one truck carries.
inline constexpr int CargoSlots = 3;
/// Living and ordered.
inline constexpr int MaxTrucksPerOwner = 4;

constexpr bool IsTruck(std::string_view definitionId) {
    return definitionId == TruckId;
}

constexpr bool IsDecoy(std::string_view definitionId) {
    return definitionId == DecoyId;
}

}  // namespace Ordovan::Core::SupplyConfig
