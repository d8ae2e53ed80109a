#include "Rules/Battlefield/Structures/NeutralRules.h"

#include <algorithm>

#include "Match/Economy/Takeover.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

NeutralRules::NeutralRules(EconomyRules& economy, BuildingRules& buildings, ProductionRules& production,
                           TeamVisibility& visibility)
    : authority_(economy.Authority()),
      economy_(economy),
      buildings_(buildings),
      production_(production),
      visibility_(visibility) {}

bool NeutralRules::CanCapture(const EntityState& engineer, const EntityKey& key) const {
    const MatchState& state = authority_.State();
    const int team = state.TeamOf(engineer.Owner);
    const auto building = state.TryGetLiving(key);
    if (!engineer.IsAlive() || !UnitDefinitions::Has(engineer.DefinitionId, &UnitDefinition::IsEngineer) || team == 0 ||
        !building || !buildings_.TryGetBuildingSnapshot(key)) {
        return false;
    }
    const BuildingDefinition* definition =
        FactionCatalog::TryBuildingFor(state, building->Owner, building->DefinitionId);
    return definition && IsForTaking(*definition) && state.TeamOf(building->Owner) != team &&
           visibility_.IsVisible(team, *building);
}

bool NeutralRules::IsInSight(const EntityState& engineer, const WorldPosition& place) const {
    return visibility_.IsPositionVisible(authority_.State().TeamOf(engineer.Owner), place);
}

bool NeutralRules::IsInReach(const EntityKey& key, const WorldPosition& place) const {
    const auto building = buildings_.TryGetBuildingSnapshot(key);
    if (!building) {
        return false;
    }
    const double cell = authority_.State().GridSize();
    return GroundDistance(building->Footprint.Centre(cell), place) <=
           BuildingDefinitions::Get(building->DefinitionId).HalfLength(cell) + TakeoverReach;
}

bool NeutralRules::TryCapture(const EntityKey& engineerKey, const EntityKey& key) {
    const auto engineer = authority_.State().TryGetLiving(engineerKey);
    const auto building = authority_.State().TryGetLiving(key);
    if (!engineer || !building || !CanCapture(*engineer, key) || !IsInReach(key, engineer->Position)) {
        return false;
    }
    buildings_.TransferOwnership(key, engineer->Owner);
    production_.Forget(key);
    authority_.RemoveEntity(engineerKey);
    // Power, storage and sight change hands at once.
    economy_.EconomyTick(0, buildings_.SnapshotBuildings());
    visibility_.Update();
    const BuildingDefinition* definition =
        FactionCatalog::TryBuildingFor(authority_.State(), engineer->Owner, building->DefinitionId);
    if (definition->CaptureBonus > 0) {
        economy_.AddCredits(engineer->Owner, definition->CaptureBonus);
    }
    return true;
}

void NeutralRules::Release(std::int64_t owner) {
    for (const BuildingSnapshot& building : buildings_.SnapshotBuildings()) {
        if (building.Owner == owner && BuildingDefinitions::Get(building.DefinitionId).NeutralIncome > 0) {
            buildings_.TransferOwnership(building.Key, 0);
        }
    }
}

}  // namespace Ordovan::Rules
