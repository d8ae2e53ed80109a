#include "Match/Economy/PlacementChecks.h"

#include <algorithm>

#include "Match/Economy/BuildReach.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::Match {
namespace {

SafeRefusal CheckRequirements(const IBuilder& builder, const BuildingDefinition& building) {
    const auto has = [&](std::string_view needed) { return builder.HasFinished(needed); };
    const bool isKnown =
        builder.HasTechUnlock() || (has(McvConfig::YardId) && std::ranges::all_of(building.Prerequisites, has));
    if (!building.PlayerCanBuild || !isKnown) {
        return SafeRefusal::MissingPrerequisites;
    }
    return builder.HasCredits(building.Cost) ? SafeRefusal::None : SafeRefusal::InsufficientCredits;
}

}  // namespace

SafeRefusal CheckPlacement(const IBuilder& builder, const BuildingDefinition& building,
                           const CellRectangle& footprint) {
    if (const SafeRefusal refusal = CheckRequirements(builder, building); refusal != SafeRefusal::None) {
        return refusal;
    }
    if (!IsGroundFree(builder, footprint)) {
        return SafeRefusal::InvalidPlacement;
    }
    const OccupancyGrid& ground = builder.Ground();
    const auto isOccupied = [&](CellCoordinate cell) { return ground.TryGetOccupant(cell).has_value(); };
    const auto isBase = [&](CellCoordinate cell) {
        const auto occupant = ground.TryGetOccupant(cell);
        return occupant && builder.IsBase(*occupant);
    };
    const bool isApart = building.IsWall || !BuildGapOf(footprint).HasAny(isOccupied);
    const bool isNear = BuildReachOf(footprint).HasAny(isBase) || !builder.HasBase();
    return isApart && isNear ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

bool IsGroundFree(const IBuilder& builder, const CellRectangle& footprint) {
    const OccupancyGrid& ground = builder.Ground();
    return ground.IsFootprintFree(footprint) && !footprint.HasAny([&](CellCoordinate cell) {
        return ground.IsCrystalGround(cell) || builder.HasCrystal(cell);
    });
}

}  // namespace Ordovan::Match
