/*
 * Draws a picture onto a copy of the bare terrain: the player's own buildings, those in view,
 * control points, blocking wrecks and destroyed bridges. Draw starts from scratch whenever the
 * view or the list of own buildings is another object, so nothing has to be taken off the grid
 * again. Footprints of buildings are also kept by id, for FootprintOf.
 */
#include "Match/Picture/KnownGround.h"

#include <cmath>

#include "Definitions/FactionDefinitions.h"
#include "Match/Map/MapControlConfig.h"

namespace Ordovan::Match {
namespace {

/// The cells of what stands around a place.
CellRectangle CellsAround(const WorldPosition& middle, int width, int height, double cellSize) {
    const auto lowest = [&](double place, int length) {
        // The low corner that leaves the place in the centre: at 11, with cells of 2 and a length
        // of 3, 5.5 - 1.5 gives 4, hence cells 4 to 6.
        return static_cast<int>(std::lround(place / cellSize - length / 2.0));
    };
    return {lowest(middle.X, width), lowest(middle.Z, height), width, height};
}

}  // namespace

void KnownGround::Draw(const PlayerPicture& picture) {
    if (view_ == picture.View && own_ == picture.Buildings) {
        return;
    }
    view_ = picture.View;
    own_ = picture.Buildings;
    grid_ = terrain_;
    buildings_.clear();
    const double cellSize = terrain_.GridSize();
    // Own buildings come first, with their exact footprints: emplace in Build keeps the first one
    // should the view have the same id.
    for (const BuildingSnapshot& building : *own_) {
        Build(building.Footprint, building.Key.Id);
    }
    for (const auto& entity : *view_->Entities) {
        const BuildingDefinition* building =
            entity->Key.Kind == EntityKind::Building && entity->IsAlive
                ? FactionDefinitions::TryBuilding(entity->Faction, entity->DefinitionId)
                : nullptr;
        if (building) {
            Build(CellsAround(entity->Position, building->FootprintX, building->FootprintZ, cellSize), entity->Key.Id);
        }
    }
    for (const ControlPointSnapshot& point : *view_->ControlPoints) {
        using namespace MapControlConfig;
        // This bypasses Build, so that FootprintOf knows nothing of control points.
        grid_.TryReserveFootprint(CellsAround(point.Center, FootprintCells, FootprintCells, cellSize),
                                  MapFootprintIdBase + point.Index);
    }
    for (const WreckSnapshot& wreck : *view_->Wrecks) {
        const auto cell = terrain_.WorldToCell(wreck.Position);
        if (wreck.BlocksVehicles && cell) {
            grid_.StageVehicleBlock(*cell, /*blocked=*/true);
        }
    }
    for (const BridgeSnapshot& bridge : *view_->Bridges) {
        if (bridge.Destroyed) {
            const ObstacleGeometry& deck = terrain_.Blueprint().Obstacles()[static_cast<std::size_t>(bridge.Index)];
            grid_.SetDeckOpen(terrain_.CellsUnder(deck), false);
        }
    }
}

void KnownGround::Build(const CellRectangle& footprint, std::int64_t building) {
    if (grid_.TryReserveFootprint(footprint, building)) {
        buildings_.emplace(building, footprint);
    }
}

std::optional<CellRectangle> KnownGround::FootprintOf(std::int64_t occupant) const {
    const auto building = buildings_.find(occupant);
    return building != buildings_.end() ? std::optional(building->second) : std::nullopt;
}

}  // namespace Ordovan::Match
