#include "Rules/StartingBases.h"

#include "Base/Errors.h"
#include "Match/Entities/McvConfig.h"
#include "Rules/MatchRules.h"
#include "Rules/Start/StartingBasePlanner.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

namespace {

void PlaceBuilding(MatchRules& rules, std::int64_t owner, std::string_view type, CellCoordinate cell) {
    if (!rules.Buildings.TryCreateStartingBuilding(owner, type, cell)) {
        throw InvalidOperationError("Starting base placement was rejected by BuildingRules.");
    }
}

void PlaceHarvester(MatchRules& rules, std::int64_t owner, const WorldPosition& position) {
    const UnitDefinition& harvester = *FactionCatalog::TryUnitFor(rules.State(), owner, "Harvester");
    if (!rules.Authority.TryAddEntity(EntityKind::Unit, harvester.Id, owner, position, harvester.Hp, harvester.Hp)) {
        throw InvalidOperationError("Starting harvester rejected by authority.");
    }
}

}  // namespace

void PlaceStartingBases(MatchRules& rules) {
    std::vector<RosterEntry> players = rules.Setup.Roster;
    if (rules.Setup.HasScriptedOpponent()) {
        std::erase_if(players, [](const RosterEntry& player) { return player.Namespace == ActorNamespace::Ai; });
    }
    const auto plans = StartingBasePlanner::Plan(rules.Grid, players);
    if (!plans) {
        throw InvalidOperationError("No legal starting base layout for this blueprint and roster.");
    }
    for (const StartingBasePlan& plan : *plans) {
        PlaceBuilding(rules, plan.Owner, McvConfig::YardId, plan.Yard);
        PlaceBuilding(rules, plan.Owner, "PowerPlant", plan.PowerPlant);
        PlaceBuilding(rules, plan.Owner, "Refinery", plan.Refinery);
        PlaceHarvester(rules, plan.Owner, plan.Exit);
    }
}

}  // namespace Ordovan::Rules
