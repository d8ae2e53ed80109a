#pragma once

// What buildings and crates bring and cost, in credits, as players are told before they decide.

#include <algorithm>
#include <cmath>

#include "Definitions/FactionDefinitions.h"
#include "Definitions/ModeDefinitions.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Entities/Roster.h"

namespace Ordovan::Match {

inline constexpr double CreditsInCrate = 1000;

/// What a derrick brings its owner each second.
inline double IncomeOf(const BuildingDefinition& derrick, MatchKind kind) {
    return derrick.NeutralIncome * (kind == MatchKind::Blitz ? ModeDefinitions::Blitz.IncomeMultiplier : 1);
}

inline bool IsForSale(const BuildingDefinition& building) {
    return building.Id != McvConfig::YardId;
}

/// For selling it: whole credits, whatever its health and whether or not it is finished. Nothing for a derrick.
inline double RefundFor(const BuildingDefinition& building) {
    constexpr double fraction = 0.5;
    return std::floor(building.Cost * fraction);
}

/// What it would take to have another one: for a yard, the vehicle that unfolds into it; a derrick is worth what it
/// brings to whoever takes it.
inline double ValueOf(Faction faction, std::string_view buildingType) {
    if (buildingType == McvConfig::YardId) {
        return FactionDefinitions::Unit(faction, McvConfig::McvId).Cost;
    }
    const BuildingDefinition& building = FactionDefinitions::Building(faction, buildingType);
    return building.Cost > 0 ? building.Cost : building.CaptureBonus;
}

/// For making it whole when this share of its health is left.
inline double RepairPriceFor(Faction faction, std::string_view buildingType, double healthFraction) {
    constexpr double fraction = 0.45;
    return std::max(1.0, std::floor(ValueOf(faction, buildingType) * fraction * (1 - healthFraction)));
}

}  // namespace Ordovan::Match
