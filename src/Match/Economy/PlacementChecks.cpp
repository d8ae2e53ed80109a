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

bool IsOnMap(const OccupancyGrid& ground, const CellRectangle& cells) {
    return ground.IsInBounds({cells.X, cells.Z}) &&
           ground.IsInBounds({cells.X + cells.Width - 1, cells.Z + cells.Height - 1});
}

}  // namespace

SafeRefusal CheckPlacement(const IBuilder& builder, const BuildingDefinition& building,
                           const CellRectangle& footprint) {
    if (const SafeRefusal refusal = CheckRequirements(builder, building); refusal != SafeRefusal::None) {
        return refusal;
    }
    const OccupancyGrid& ground = builder.Ground();
    if (!IsOnMap(ground, footprint)) {
        return SafeRefusal::InvalidPlacement;
    }
    const auto isBase = [&](CellCoordinate cell) {
        const auto occupant = ground.TryGetOccupant(cell);
        return occupant && builder.IsBase(*occupant);
    };
    if (!BuildReachOf(footprint).HasAny(isBase) && builder.HasBase()) {
        return SafeRefusal::TooFarFromBase;
    }
    const CellRectangle kept = building.IsWall ? footprint : BuildGapOf(footprint);
    if (kept.HasAny([&](CellCoordinate cell) { return ground.TryGetOccupant(cell).has_value(); })) {
        return SafeRefusal::TooCloseToBuilding;
    }
    return CheckGround(builder, footprint);
}

SafeRefusal CheckGround(const IBuilder& builder, const CellRectangle& footprint) {
    const OccupancyGrid& ground = builder.Ground();
    const auto isCrystal = [&](CellCoordinate cell) {
        return ground.IsCrystalGround(cell) || builder.HasCrystal(cell);
    };
    if (!IsOnMap(ground, footprint)) {
        return SafeRefusal::InvalidPlacement;
    }
    if (footprint.HasAny(isCrystal)) {
        return SafeRefusal::OnCrystal;
    }
    if (ground.IsFootprintFree(footprint)) {
        return SafeRefusal::None;
    }
    const auto isWalkable = [&](CellCoordinate cell) { return ground.IsWalkable(cell); };
    const auto stopsVehicles = [&](CellCoordinate cell) { return !ground.IsWalkableFor(cell, /*vehicle=*/true); };
    return footprint.HasOnly(isWalkable) && footprint.HasAny(stopsVehicles) ? SafeRefusal::OnWreck
                                                                            : SafeRefusal::InvalidPlacement;
}

}  // namespace Ordovan::Match
