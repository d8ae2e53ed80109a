#pragma once

// What buildings and crates bring and cost, in credits, as players are told before they decide.

#include <algorithm>
#include <cmath>

#include "Definitions/BuildingDefinitions.h"

namespace Ordovan::Match {

inline constexpr double CreditsInCrate = 1000;

/// For selling it: whole credits, whatever its health and whether or not it is finished.
inline double RefundFor(const BuildingDefinition& building) {
    constexpr double fraction = 0.5;
    return std::floor(building.Cost * fraction);
}

/// For making it whole when this share of its health is left.
inline double RepairPriceFor(const BuildingDefinition& building, double healthFraction) {
    constexpr double fraction = 0.45;
    return std::max(1.0, std::floor(building.Cost * fraction * (1 - healthFraction)));
}

}  // namespace Ordovan::Match
