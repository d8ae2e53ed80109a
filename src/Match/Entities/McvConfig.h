#pragma once

// The mobile construction vehicle: a base that drives.

#include <cstdint>
#include <string_view>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match::McvConfig {

inline constexpr std::string_view McvId = "MCV";
inline constexpr std::string_view DeployAbility = "DeployMcv";
inline constexpr std::string_view YardId = "ConstructionYard";
/// World units between a new yard and any building of an enemy.
inline constexpr double EnemyBuildingClearance = 30;
/// Cells from the vehicle back to the yard's lowest corner.
inline constexpr int FootprintAnchorOffset = 2;

/// A construction yard, or a vehicle that can become one. Who has neither can never build again.
constexpr bool IsYardOrMcv(std::string_view definitionId) {
    return definitionId == YardId || definitionId == McvId;
}
bool HasYardOrMcv(const std::vector<EntityState>& entities, std::int64_t owner);

}  // namespace Ordovan::Match::McvConfig
