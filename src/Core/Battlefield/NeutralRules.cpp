/*
 * Turns an engineer beside a foreign building into a change of owner. TryCapture asks CanCapture
 * and IsInReach, transfers the building, uses the engineer up, and then brings economy and sight
 * up to date before it pays a bonus.
 */
#include "Core/Battlefield/NeutralRules.h"

#include <algorithm>

#include "Core/Battlefield/V8Config.h"
#include "Core/Economy/FactionCatalog.h"

namespace Ordovan::Core {
namespace {

/// From the building's edge.
constexpr double Reach = 10;

}  // namespace

NeutralRules::NeutralRules(EconomyRules& economy, ProductionRules& production, TeamVisibility& visibility)
    : match_(economy.Authority()), economy_(economy), production_(production), visibility_(visibility) {
    // The economy sets the match, and the other two must belong to the same one, since a capture
    // changes all three.
    RequireSameMatch(match_.Stamp(), production.Stamp(), "ProductionRules", "production");
    RequireSameMatch(match_.Stamp(), visibility.Stamp(), "TeamVisibility", "visibility");
}

// Says nothing about distance, so it can also be asked while the engineer is still far away.
bool NeutralRules::CanCapture(const EntityState& engineer, const EntityKey& key) const {
    const MatchState& state = match_.State();
    const int team = state.TeamOf(engineer.Owner);
    const auto building = state.TryGetLiving(key);
    if (!match_.IsCurrent() || !engineer.IsAlive() ||
        !UnitDefinitions::Has(engineer.DefinitionId, &UnitDefinition::IsEngineer) || team == 0 || !building ||
        !economy_.Buildings().TryGetBuildingSnapshot(key)) {
        return false;
    }
    const BuildingDefinition* definition =
        FactionCatalog::TryBuildingFor(state, building->Owner, building->DefinitionId);
    // Comparing teams instead of owners rules out allies' buildings as well as one's own.
    return definition && !definition->IsMine && state.TeamOf(building->Owner) != team &&
           visibility_.IsVisible(team, *building);
}

bool NeutralRules::IsInReach(const EntityKey& key, const WorldPosition& place) const {
    const auto building = economy_.Buildings().TryGetBuildingSnapshot(key);
    if (!building) {
        return false;
    }
    const double cell = match_.State().GridSize();
    // Measured from the middle as a circle: with a half length of 8, an engineer can be up to 18
    // away.
    return GroundDistance(building->Footprint.Centre(cell), place) <=
           BuildingDefinitions::Get(building->DefinitionId).HalfLength(cell) + Reach;
}

bool NeutralRules::TryCapture(const EntityKey& engineerKey, const EntityKey& key) {
    const auto engineer = match_.State().TryGetLiving(engineerKey);
    const auto building = match_.State().TryGetLiving(key);
    // The transfer stands last because it is the first step that changes anything. If a check or
    // the transfer fails, the engineer is kept.
    if (!engineer || !building || !CanCapture(*engineer, key) || !IsInReach(key, engineer->Position) ||
        !economy_.Buildings().TryTransferOwnership(match_.Stamp(), key, building->Owner, engineer->Owner)) {
        return false;
    }
    production_.Forget(key);
    match_.Authority().RemoveEntity(engineerKey);
    // Power, storage and sight change hands at once.
    economy_.EconomyTick(0);
    visibility_.Update();
    const BuildingDefinition* definition =
        FactionCatalog::TryBuildingFor(match_.State(), engineer->Owner, building->DefinitionId);
    if (definition->CaptureBonus > 0) {
        economy_.AddCredits(engineer->Owner, definition->CaptureBonus);
    }
    return true;
}

}  // namespace Ordovan::Core
