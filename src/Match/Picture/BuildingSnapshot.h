#pragma once

#include "Match/Ground/CellRectangle.h"

namespace Ordovan::Match {

struct BuildingSnapshot {
    EntityKey Key;
    Name DefinitionId;
    std::int64_t Owner = 0;
    /// The owner's team; 0 when the owner is neutral.
    int Team = 0;
    CellRectangle Footprint;
    bool IsBuilt = false;
    /// The part of the building that stands, from 0 to 1.
    double BuildProgress = 0;

    bool operator==(const BuildingSnapshot&) const = default;
};

}  // namespace Ordovan::Match
