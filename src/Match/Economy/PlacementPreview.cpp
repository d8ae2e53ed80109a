#include "Match/Economy/PlacementPreview.h"

#include <algorithm>

#include "Definitions/FactionDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Economy/BuildReach.h"
#include "Match/Economy/Enclosure.h"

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
bool HasEnemy(const PlayerPicture& picture, const OccupancyGrid& ground, const BuildingDefinition& building,
              const CellRectangle& footprint) {
    return std::ranges::any_of(*picture.View->Entities, [&](const auto& entity) {
        return entity->Key.Kind == EntityKind::Unit && entity->IsAlive && entity->Team != picture.Player.Team &&
               !UnitDefinitions::Has(entity->DefinitionId, &UnitDefinition::IsAir) &&
               IsBarredBy(entity->Position, ground, building, footprint);
    });
}

/// The player's friends would find no way out of their base, or where they stand.
bool ShutsFriendIn(const PlayerPicture& picture, const KnownGround& ground, const CellRectangle& site) {
    std::vector<BuildingSnapshot> base;
    std::vector<CellCoordinate> troops;
    for (const auto& entity : *picture.View->Entities) {
        if (entity->Team != picture.Player.Team || entity->Owner == picture.Player.Owner) {
            continue;
        }
        const auto cell = ground.Grid().WorldToCell(entity->Position);
        const auto footprint = ground.FootprintOf(entity->Key.Id);
        if (entity->Key.Kind == EntityKind::Building && footprint) {
            base.push_back({.Key = entity->Key, .DefinitionId = entity->DefinitionId, .Footprint = *footprint});
        } else if (entity->Key.Kind == EntityKind::Unit && cell &&
                   !UnitDefinitions::Has(entity->DefinitionId, &UnitDefinition::IsAir)) {
            troops.push_back(*cell);
        }
    }
    return !(base.empty() && troops.empty()) && ShutsIn(ground.Grid(), base, troops, site);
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
    const bool isBarred = refusal == SafeRefusal::None && (HasEnemy(picture, ground_.Grid(), *building, footprint) ||
                                                           ShutsFriendIn(picture, ground_, footprint));
    return isBarred ? SafeRefusal::InvalidPlacement : refusal;
}

bool PlacementPreview::ShutsBaseIn(const PlayerPicture& picture, const CellRectangle& site) {
    ground_.Draw(picture);
    return ShutsIn(ground_.Grid(), *picture.Buildings, {}, site);
}

}  // namespace Ordovan::Match
