// Where a lesson can take place. TrainingField.Restore.cpp has what is done when the player needs another try.

#include "Hosting/Modes/TrainingField.h"

#include <algorithm>
#include <cmath>

#include "Base/Angles.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Ground/ReachableCells.h"
#include "Match/Map/FindAround.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;

namespace {

constexpr std::string_view SoldierId = "Minigunner";

// From the middle of the construction yard
constexpr double SquadDistance = 36;
constexpr double TargetDistance = 96;
constexpr double OutpostDistance = 165;

constexpr double MinSquadToTarget = 32;
/// Near enough that the player's buildings see it.
constexpr double MaxBuildingToTarget = 120;
constexpr double MinTargetToOutpost = 40;
constexpr double SquadSpread = 4;

/// Some cell beside the rectangle passes.
template <typename Test>
bool HasNeighbour(const CellRectangle& cells, const Test& accepts) {
    return cells.GrownBy(1).HasAny([&](CellCoordinate cell) { return !cells.Contains(cell) && accepts(cell); });
}

}  // namespace

TrainingField::TrainingField(MatchRules& rules)
    : rules_(rules), human_(rules.Setup.HumanOwner), opponent_(rules.Setup.FindOpponent()) {}

std::optional<TrainingScenario> TrainingField::TryPrepare() {
    std::optional<WorldPosition> yard;
    for (const BuildingSnapshot& building : OwnBuildings()) {
        base_.push_back({building.DefinitionId, {building.Footprint.X, building.Footprint.Z}});
        if (building.DefinitionId == McvConfig::YardId) {
            yard = building.Footprint.Centre(rules_.Grid.GridSize());
        }
    }
    if (!yard || opponent_ == 0) {
        return std::nullopt;
    }
    const std::vector<EntityState> harvesters = OwnHarvesters();
    const GroundVector inward =
        GroundVector::Between(*yard, {rules_.Grid.MapWidth() / 2, 0, rules_.Grid.MapHeight() / 2});
    const GroundVector straight = inward.Length() > 1 ? inward.Scaled(1 / inward.Length()) : GroundVector{1, 0};
    std::optional<EntityKey> outpost;
    for (const double degrees : {0, 25, -25}) {
        direction_ = straight.Turned(ToRadians(degrees));
        outpost = TryLayOut(*yard, harvesters.empty() ? *yard : harvesters.front().Position);
        if (outpost) {
            break;
        }
    }
    if (!outpost) {
        return std::nullopt;
    }
    const std::vector<EntityKey> squad = SpawnSquad(TrainingRules::SquadSize);
    const auto target = TrySpawnTarget();
    if (squad.empty() || !target || !SetHitPoints(*outpost, TrainingRules::OutpostHp)) {
        return std::nullopt;
    }
    return TrainingScenario{.MarkedUnit = squad.front(), .Target = *target, .Outpost = *outpost};
}

std::optional<EntityKey> TrainingField::TryLayOut(const WorldPosition& yard, const WorldPosition& exit) {
    const double cellSize = rules_.Grid.GridSize();
    const auto along = [&](double distance) { return direction_.Scaled(distance).From(yard); };
    const auto middleOf = [&](CellCoordinate cell) { return CellRectangle{cell.X, cell.Z, 1, 1}.Centre(cellSize); };
    const CellTest isReachable = FindReachableFrom(exit);

    // Whoever looks from the south doesn't see them behind a building.
    auto squad = FindPlace(along(SquadDistance), [&](CellCoordinate cell) {
        return isReachable(cell) && rules_.Grid.IsFootprintFree({cell.X - 1, cell.Z - 2, 3, 2});
    });
    if (!squad) {
        squad = FindPlace(along(SquadDistance), isReachable);
    }
    if (!squad) {
        return std::nullopt;
    }
    const std::vector<BuildingSnapshot> buildings = OwnBuildings();
    const auto target = FindPlace(along(TargetDistance), [&](CellCoordinate cell) {
        const WorldPosition place = middleOf(cell);
        return isReachable(cell) && GroundDistance(place, *squad) >= MinSquadToTarget &&
               std::ranges::any_of(buildings, [&](const BuildingSnapshot& building) {
                   return GroundDistance(building.Footprint.Centre(cellSize), place) <= MaxBuildingToTarget;
               });
    });
    const auto corner = OutpostCornerAt(along(OutpostDistance));
    if (!target || !corner) {
        return std::nullopt;
    }

    const BuildingDefinition& building = BuildingDefinitions::Get(OutpostId);
    const auto footprintAt = [&](CellCoordinate cell) {
        return CellRectangle{cell.X, cell.Z, building.FootprintX, building.FootprintZ};
    };
    const CellTest fits = [&](CellCoordinate candidate) {
        const CellRectangle footprint = footprintAt(candidate);
        const GroundVector way = GroundVector::Between(*target, footprint.Centre(cellSize));
        return rules_.Grid.IsFootprintFree(footprint) && HasNeighbour(footprint, isReachable) &&
               way.X * direction_.X + way.Z * direction_.Z >= MinTargetToOutpost;
    };
    auto cell = FindAround(*corner, 0, SearchRadius, [&](CellCoordinate candidate) {
        return fits(candidate) && CrystalNear(footprintAt(candidate)).empty();
    });
    if (!cell) {
        cell = FindAround(*corner, 0, SearchRadius, fits);
    }
    const auto outpost = cell ? rules_.Buildings.TryCreateStartingBuilding(opponent_, OutpostId, *cell) : std::nullopt;
    if (!outpost) {
        return std::nullopt;
    }
    // It may stand in the only way.
    const CellTest isStillReachable = FindReachableFrom(exit);
    const auto reaches = [&](const WorldPosition& place) { return isStillReachable(*rules_.Grid.WorldToCell(place)); };
    if (!reaches(*squad) || !reaches(*target) || !HasNeighbour(footprintAt(*cell), isStillReachable)) {
        rules_.Buildings.DestroyBuilding(*outpost);
        return std::nullopt;
    }
    anchors_ = {.Squad = *squad, .Target = *target, .Outpost = footprintAt(*cell).Centre(cellSize)};
    return outpost;
}

TrainingField::CellTest TrainingField::FindReachableFrom(const WorldPosition& place) const {
    const OccupancyGrid& grid = rules_.Grid;
    const auto isOpen = [this](CellCoordinate cell) { return IsOpen(cell); };
    const auto cell = grid.WorldToCell(place);
    const auto start = cell ? FindAround(*cell, 0, SearchRadius, isOpen) : std::nullopt;
    if (!start) {
        return [](CellCoordinate) { return false; };
    }
    return
        [reached = FindReachable(grid, {*start}, isOpen)](CellCoordinate candidate) { return reached.Has(candidate); };
}

std::optional<WorldPosition> TrainingField::FindPlace(const WorldPosition& center, const CellTest& accepts) const {
    const auto middle = rules_.Grid.WorldToCell(center);
    const auto cell = middle ? FindAround(*middle, 0, SearchRadius, accepts) : std::nullopt;
    return cell ? rules_.Grid.CellToWorld(*cell) : std::nullopt;
}

std::optional<CellCoordinate> TrainingField::OutpostCornerAt(const WorldPosition& center) const {
    const BuildingDefinition& building = BuildingDefinitions::Get(OutpostId);
    const auto cell = rules_.Grid.WorldToCell(center);
    return cell ? std::optional(CellCoordinate{cell->X - building.FootprintX / 2, cell->Z - building.FootprintZ / 2})
                : std::nullopt;
}

bool TrainingField::IsOpen(CellCoordinate cell) const {
    return rules_.Grid.IsFootprintFree({cell.X, cell.Z, 1, 1});
}

std::vector<CellCoordinate> TrainingField::CrystalNear(const CellRectangle& footprint) const {
    constexpr int Reach = 3;
    const CellRectangle around = footprint.GrownBy(Reach);
    std::vector<CellCoordinate> cells;
    for (const ResourceCellSnapshot& crystal : *rules_.Economy.SnapshotResources()) {
        if (around.Contains(crystal.Cell)) {
            cells.push_back(crystal.Cell);
        }
    }
    return cells;
}

VisionSource TrainingField::SightOfOutpost() const {
    constexpr int RadiusCells = 4;
    return {rules_.State().TeamOf(human_), anchors_->Outpost, RadiusCells};
}

std::vector<BuildingSnapshot> TrainingField::OwnBuildings() const {
    std::vector<BuildingSnapshot> buildings = rules_.Buildings.SnapshotBuildings();
    std::erase_if(buildings, [this](const BuildingSnapshot& building) { return building.Owner != human_; });
    return buildings;
}

std::vector<EntityState> TrainingField::OwnHarvesters() const {
    std::vector<EntityState> harvesters;
    const auto entities = rules_.State().SnapshotEntities();
    std::ranges::copy_if(*entities, std::back_inserter(harvesters), [this](const EntityState& entity) {
        return entity.Owner == human_ && entity.IsAlive() &&
               UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsHarvester);
    });
    return harvesters;
}

std::vector<EntityKey> TrainingField::SpawnSquad(int size) {
    const GroundVector side{-direction_.Z, direction_.X};
    std::vector<EntityKey> squad;
    for (int i = 0; i < size; ++i) {
        const double offset = i == 0 ? 0 : i % 2 == 1 ? SquadSpread : -SquadSpread;
        const WorldPosition place = side.Scaled(offset).From(anchors_->Squad);
        const auto cell = rules_.Grid.WorldToCell(place);
        const auto soldier =
            rules_.Arrivals.TrySpawn(human_, SoldierId, cell && IsOpen(*cell) ? place : anchors_->Squad);
        if (soldier) {
            squad.push_back(*soldier);
        }
    }
    return squad;
}

std::optional<EntityKey> TrainingField::TrySpawnTarget() {
    const auto target = rules_.Arrivals.TrySpawn(opponent_, SoldierId, anchors_->Target);
    if (target) {
        rules_.Orders.Book.SetStance(*target, UnitStance::Standground);
    }
    return target;
}

bool TrainingField::SetHitPoints(const EntityKey& key, double hitPoints) {
    auto entity = rules_.State().TryGetLiving(key);
    if (!entity) {
        return false;
    }
    entity->HitPoints = std::min(hitPoints, entity->MaxHitPoints);
    return rules_.Authority.TryUpdateEntity(*entity);
}

}  // namespace Ordovan::Hosting
