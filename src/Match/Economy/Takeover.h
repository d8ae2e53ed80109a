#pragma once

#include "Definitions/BuildingDefinitions.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::Match {

/// Whether engineers can take such a building from its owner. A yard has to be fought for, since whoever loses it has
/// lost. Walls and mines aren't worth one.
inline bool IsForTaking(const BuildingDefinition& building) {
    return building.Id != McvConfig::YardId && !building.IsWall && !building.IsMine;
}

/// From as far off the building's edge they work.
inline constexpr double TakeoverReach = 10;

}  // namespace Ordovan::Match
