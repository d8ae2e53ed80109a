/*
 * Answers from a player's picture alone whether a building may stand on a cell. Check first lets
 * Draw bring the ground up to date, which is the bare terrain plus the buildings, control points
 * and wrecks in the picture. Then it hands that ground to CheckPlacement, wrapped in a Player that
 * answers questions about credits, crystal and finished buildings from the same picture. The drawn
 * ground is kept between calls and redrawn when the view or the player's buildings change.
 */
#include "Core/View/PlacementPreview.h"

#include <algorithm>
#include <cmath>

#include "Core/Battlefield/Structures/MapControlConfig.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan::Core {
namespace {

class Player final : public IBuilder {
public:
    Player(const PlayerPicture& picture, const OccupancyGrid& ground) : picture_(picture), ground_(ground) {}

    bool HasTechUnlock() const override { return picture_.IsTechUnlocked; }
    bool HasFinished(std::string_view buildingType) const override {
        return std::ranges::any_of(*picture_.Buildings, [&](const BuildingSnapshot& building) {
            return building.IsBuilt && building.DefinitionId == buildingType;
        });
    }
    bool HasCredits(double amount) const override { return picture_.Economy.Credits >= amount; }
    bool HasBuildings() const override { return !picture_.Buildings->empty(); }

    const OccupancyGrid& Ground() const override { return ground_; }
    bool HasCrystal(CellCoordinate cell) const override {
        // The binary search relies on a list sorted by Z, then by X; in another order it would
        // miss crystal.
        const auto rank = [](const ResourceCellSnapshot& crystal) { return std::pair(crystal.Cell.Z, crystal.Cell.X); };
        return std::ranges::binary_search(*picture_.Crystal, std::pair(cell.Z, cell.X), {}, rank);
    }
    // Matches the ids under which Draw reserves the player's own footprints.
    bool IsOwn(std::int64_t occupant) const override {
        return std::ranges::any_of(*picture_.Buildings,
                                   [&](const BuildingSnapshot& building) { return building.Key.Id == occupant; });
    }

private:
    const PlayerPicture& picture_;
    const OccupancyGrid& ground_;
};

/// The cells of what stands around a place.
CellRectangle CellsAround(const WorldPosition& middle, int width, int height, double cellSize) {
    // From the middle to the first cell: at 11 with cells of 2 and a length of 3, 5.5 - 1.5 gives
    // 4, so cells 4 to 6. Rounding keeps 3.9999 from becoming 3.
    const auto lowest = [&](double place, int length) {
        return static_cast<int>(std::lround(place / cellSize - length / 2.0));
    };
    return {lowest(middle.X, width), lowest(middle.Z, height), width, height};
}

}  // namespace

void PlacementPreview::Draw(const PlayerPicture& picture) {
    // Holding on to the drawn view keeps its address taken, so a new view can't be mistaken for
    // it.
    if (view_ == picture.View && own_ == picture.Buildings) {
        return;
    }
    view_ = picture.View;
    own_ = picture.Buildings;
    // Starts again from the bare terrain, so that nothing stays reserved for what is gone.
    ground_ = terrain_;
    const double cellSize = terrain_.GridSize();
    for (const BuildingSnapshot& building : *own_) {
        ground_.TryReserveFootprint(building.Footprint, building.Key.Id);
    }
    for (const auto& entity : *view_->Entities) {
        // Units, dead buildings and unknown definitions give null and reserve nothing.
        const BuildingDefinition* building =
            entity->Key.Kind == EntityKind::Building && entity->IsAlive
                ? FactionDefinitions::TryBuilding(entity->Faction, entity->DefinitionId)
                : nullptr;
        if (building) {
            ground_.TryReserveFootprint(
                CellsAround(entity->Position, building->FootprintX, building->FootprintZ, cellSize), entity->Key.Id);
        }
    }
    for (const ControlPointSnapshot& point : *view_->ControlPoints) {
        using namespace MapControlConfig;
        ground_.TryReserveFootprint(CellsAround(point.Center, FootprintCells, FootprintCells, cellSize),
                                    MapFootprintIdBase + point.Index);
    }
    for (const WreckSnapshot& wreck : *view_->Wrecks) {
        const auto cell = terrain_.WorldToCell(wreck.Position.X, wreck.Position.Z);
        if (wreck.BlocksVehicles && cell) {
            ground_.StageVehicleBlock(cell->X, cell->Z, /*blocked=*/true);
        }
    }
}

SafeRefusal PlacementPreview::Check(const PlayerPicture& picture, std::string_view buildingType, CellCoordinate cell) {
    const BuildingDefinition* building = FactionDefinitions::TryBuilding(picture.Player.Faction, buildingType);
    if (!building || picture.Phase != MatchPhase::Running) {
        return SafeRefusal::InvalidPlacement;
    }
    Draw(picture);
    // The cell is the lowest corner, not the middle: 3 by 2 cells at X 10, Z 20 cover X 10 to 12
    // and Z 20 to 21.
    return CheckPlacement(Player(picture, ground_), *building,
                          {cell.X, cell.Z, building->FootprintX, building->FootprintZ});
}

}  // namespace Ordovan::Core
