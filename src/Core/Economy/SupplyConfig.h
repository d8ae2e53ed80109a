#pragma once

// The supply truck: a depot on wheels.

#include <string_view>

namespace Ordovan::Core::SupplyConfig {

inline constexpr std::string_view TruckId = "SupplyTruck";
/// Living and ordered.
inline constexpr int MaxTrucksPerOwner = 4;

constexpr bool IsTruck(std::string_view definitionId) {
    return definitionId == TruckId;
}

}  // namespace Ordovan::Core::SupplyConfig
