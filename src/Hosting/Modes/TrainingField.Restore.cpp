// What the player gets back when a lesson can't go on.

#include "Hosting/Modes/TrainingField.h"

#include <algorithm>

#include "Match/Map/FindAround.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;

namespace {

/// Cells around its old place in which a lost building of the base may stand.
constexpr int BaseSearchRadius = 6;

}  // namespace

std::optional<TrainingScenario> TrainingField::TryRestore(const TrainingResetPlan& plan, TrainingScenario scenario) {
    if (plan.Reason == TrainingResetReason::Manual) {
        RemoveWalls();
    }
    if (!RestoreBase() || !RestoreOutpost(plan, scenario.Outpost)) {
        return std::nullopt;
    }
    if (plan.RemoveCombatUnits) {
        RemoveFighters();
    }
    if (plan.SpawnSquad > 0) {
        const std::vector<EntityKey> squad = SpawnSquad(plan.SpawnSquad);
        if (squad.empty()) {
            return std::nullopt;
        }
        if (plan.RetryStep <= 2) {
            scenario.MarkedUnit = squad.front();
        }
    }
    return RestoreTarget(plan, scenario.Target) ? std::optional(scenario) : std::nullopt;
}

void TrainingField::RemoveWalls() {
    for (const BuildingSnapshot& building : OwnBuildings()) {
        if (BuildingDefinitions::Has(building.DefinitionId, &BuildingDefinition::IsWall)) {
            rules_.Buildings.DestroyBuilding(building.Key);
        }
    }
}

bool TrainingField::RestoreBase() {
    for (const BaseBuilding& lost : LostBuildings()) {
        if (!TryBuildNear(human_, lost.Type, lost.Cell, BaseSearchRadius)) {
            return false;
        }
    }
    if (!HasWorkingHarvester()) {
        const BuildingSnapshot refinery = Refinery();
        const double cellSize = rules_.Grid.GridSize();
        WorldPosition beside = refinery.Footprint.Centre(cellSize);
        beside.X += refinery.Footprint.Width * cellSize;
        if (!rules_.Arrivals.TrySpawn(human_, "Harvester", rules_.Harvesters.GetDockingPoint(refinery, beside))) {
            return false;
        }
    }
    rules_.Economy.AddCredits(human_, std::max(0.0, TrainingRules::CreditFloor - rules_.Economy.GetCredits(human_)));
    return true;
}

BuildingSnapshot TrainingField::Refinery() const {
    const auto buildings = OwnBuildings();
    return *std::ranges::find(buildings, "Refinery", &BuildingSnapshot::DefinitionId);
}

bool TrainingField::HasWorkingHarvester() const {
    const std::vector<EntityState> harvesters = OwnHarvesters();
    return std::ranges::any_of(harvesters, [&, refinery = Refinery()](const EntityState& harvester) {
        const WorldPosition dock = rules_.Harvesters.GetDockingPoint(refinery, harvester.Position);
        return rules_.Orders.Movement.IsReachable(harvester.Position, dock).value_or(true);
    });
}

std::vector<TrainingField::BaseBuilding> TrainingField::LostBuildings() const {
    const auto buildings = OwnBuildings();
    std::vector<BaseBuilding> lost = base_;
    std::erase_if(lost, [&](const BaseBuilding& building) {
        return std::ranges::find(buildings, building.Type, &BuildingSnapshot::DefinitionId) != buildings.end();
    });
    return lost;
}

bool TrainingField::RestoreOutpost(const TrainingResetPlan& plan, EntityKey& outpost) {
    if (plan.RecreateOutpost) {
        const auto rebuilt = TryBuildNear(opponent_, OutpostId, *OutpostCornerAt(anchors_->Outpost), SearchRadius);
        if (!rebuilt) {
            return false;
        }
        outpost = *rebuilt;
        anchors_->Outpost = rules_.Buildings.TryGetBuildingSnapshot(outpost)->Footprint.Centre(rules_.Grid.GridSize());
    }
    if (!plan.RecreateOutpost && !plan.RestoreOutpostHp) {
        return true;
    }
    RemoveCrystalAroundOutpost();
    return SetHitPoints(outpost, TrainingRules::OutpostHp);
}

void TrainingField::RemoveCrystalAroundOutpost() {
    const BuildingDefinition& building = BuildingDefinitions::Get(OutpostId);
    const CellCoordinate corner = *OutpostCornerAt(anchors_->Outpost);
    for (const CellCoordinate cell : CrystalNear({corner.X, corner.Z, building.FootprintX, building.FootprintZ})) {
        rules_.Economy.TryRemoveResourceCell(cell);
    }
}

bool TrainingField::RestoreTarget(const TrainingResetPlan& plan, EntityKey& target) {
    if (plan.RespawnTarget) {
        const auto fresh = TrySpawnTarget();
        target = fresh.value_or(target);
        return fresh.has_value();
    }
    const auto present = rules_.State().TryGetLiving(target);
    return !plan.RestoreTargetHp || !present || SetHitPoints(target, present->MaxHitPoints);
}

void TrainingField::RemoveFighters() {
    for (const EntityKey& fighter : rules_.Training->Fighters()) {
        if (rules_.Authority.RemoveEntity(fighter)) {
            rules_.Removals.ForgetUnit(fighter);
        }
    }
}

std::optional<EntityKey> TrainingField::TryBuildNear(std::int64_t owner, std::string_view type, CellCoordinate cell,
                                                     int radius) {
    const auto site = FindAround(cell, 0, radius, [&](CellCoordinate candidate) {
        return rules_.Buildings.CanPlaceStartingAt(owner, type, candidate);
    });
    return site ? rules_.Buildings.TryCreateStartingBuilding(owner, type, *site) : std::nullopt;
}

}  // namespace Ordovan::Hosting
