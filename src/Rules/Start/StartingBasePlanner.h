#pragma once

// Where the first buildings and the first harvester of each player stand: near the base site of the team, side by side,
// clear of crystal and of everybody else. The same map and players always give the same plan.

#include <cstdint>
#include <optional>
#include <vector>

#include "Match/Entities/Roster.h"
#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Rules {

using namespace Match;

/// One player's base. Buildings are named by their lowest corner.
struct StartingBasePlan {
    std::int64_t Owner = 0;
    CellCoordinate Yard;
    CellCoordinate PowerPlant;
    CellCoordinate Refinery;
    /// Where the harvester waits.
    WorldPosition Exit;

    bool operator==(const StartingBasePlan&) const = default;
};

namespace StartingBasePlanner {

/// A base for everybody who takes part, by owner; all harvesters can reach each other and some crystal. None when that
/// is not possible for all of them.
std::optional<std::vector<StartingBasePlan>> Plan(const OccupancyGrid& grid, const std::vector<RosterEntry>& players);

}  // namespace StartingBasePlanner

}  // namespace Ordovan::Rules
