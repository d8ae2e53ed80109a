#pragma once

#include <optional>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

struct ProductionItemSnapshot {
    Name UnitType;
    /// Seconds of work at full power: what is left of them, and all.
    double TimeRemaining = 0;
    double TotalTime = 0;
    /// The part of the work that is done, from 0 to 1.
    double ProgressFraction = 0;
    /// The unit was finished once and found no room.
    bool BlockedByCapacity = false;

    bool operator==(const ProductionItemSnapshot&) const = default;
};

struct ProductionQueueSnapshot {
    EntityKey BuildingKey;
    /// The first is in work.
    std::vector<ProductionItemSnapshot> Items{};
    /// Where the player wants new units to gather; none when they have not said.
    std::optional<WorldPosition> RallyPoint{};

    bool operator==(const ProductionQueueSnapshot&) const = default;
};

}  // namespace Ordovan::Match
