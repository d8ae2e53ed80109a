#pragma once

// Whether somebody may have a building here now. The rules ask it of the match, and a player's controls of what the
// player knows; both go through the same checks, in the same order.

#include <string_view>

#include "Definitions/BuildingDefinitions.h"
#include "Match/Commands/Commands.h"
#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Match {

/// Somebody who wants to build, and the ground as they know it.
class IBuilder {
public:
    virtual ~IBuilder() = default;

    /// Everything can be built from the start.
    virtual bool HasTechUnlock() const = 0;
    virtual bool HasFinished(std::string_view buildingType) const = 0;
    virtual bool HasCredits(double amount) const = 0;
    /// Whether they have any building that others may stand around.
    virtual bool HasBase() const = 0;

    virtual const OccupancyGrid& Ground() const = 0;
    /// Grown crystal; where it lay from the start, the ground tells.
    virtual bool HasCrystal(CellCoordinate cell) const = 0;
    /// Whether what stands there is such a building of theirs.
    virtual bool IsBase(std::int64_t occupant) const = 0;
};

/// None when the building can be ordered.
SafeRefusal CheckPlacement(const IBuilder& builder, const BuildingDefinition& building, const CellRectangle& footprint);

/// Only what concerns the ground itself.
bool IsGroundFree(const IBuilder& builder, const CellRectangle& footprint);

}  // namespace Ordovan::Match
