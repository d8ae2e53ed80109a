#include "Match/Economy/PlacementPreview.h"

#include <algorithm>

#include "Definitions/FactionDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Economy/BuildReach.h"

namespace Ordovan::Match {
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
    bool HasBase() const override { return std::ranges::any_of(*picture_.Buildings, IsPartOfBase); }

    const OccupancyGrid& Ground() const override { return ground_; }
    bool HasCrystal(CellCoordinate cell) const override {
        const auto rank = [](const ResourceCellSnapshot& crystal) { return std::pair(crystal.Cell.Z, crystal.Cell.X); };
        return std::ranges::binary_search(*picture_.Crystal, std::pair(cell.Z, cell.X), {}, rank);
    }
    bool IsBase(std::int64_t occupant) const override {
        return std::ranges::any_of(*picture_.Buildings, [&](const BuildingSnapshot& building) {
            return building.Key.Id == occupant && IsPartOfBase(building);
        });
    }

private:
    static bool IsPartOfBase(const BuildingSnapshot& building) {
        return WidensBase(building.DefinitionId, building.IsBuilt);
    }

    const PlayerPicture& picture_;
    const OccupancyGrid& ground_;
};

/// Enemies in sight don't make room for a building.
bool HasEnemy(const PlayerPicture& picture, const OccupancyGrid& ground, const CellRectangle& footprint) {
    return std::ranges::any_of(*picture.View->Entities, [&](const auto& entity) {
        const auto cell = ground.WorldToCell(entity->Position);
        return cell && footprint.Contains(*cell) && entity->Key.Kind == EntityKind::Unit && entity->IsAlive &&
               entity->Team != picture.Player.Team &&
               !UnitDefinitions::Has(entity->DefinitionId, &UnitDefinition::IsAir);
    });
}

}  // namespace

SafeRefusal PlacementPreview::Check(const PlayerPicture& picture, std::string_view buildingType, CellCoordinate cell) {
    const BuildingDefinition* building = FactionDefinitions::TryBuilding(picture.Player.Faction, buildingType);
    if (!building || picture.Phase != MatchPhase::Running) {
        return SafeRefusal::InvalidPlacement;
    }
    ground_.Draw(picture);
    const CellRectangle footprint{cell.X, cell.Z, building->FootprintX, building->FootprintZ};
    const SafeRefusal refusal = CheckPlacement(Player(picture, ground_.Grid()), *building, footprint);
    const bool isBarred = refusal == SafeRefusal::None && HasEnemy(picture, ground_.Grid(), footprint);
    return isBarred ? SafeRefusal::InvalidPlacement : refusal;
}

}  // namespace Ordovan::Match
