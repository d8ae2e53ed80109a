#include "Commanders/Base/RepairNode.h"

#include <algorithm>

#include "Definitions/GameDefinition.h"
#include "Match/Economy/BuildingPrices.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {

void RepairNode::Tick(AiBlackboard& board) {
    std::erase_if(underRepair_, [&](const auto& entry) { return entry.second <= board.Now; });
    const BuildingSnapshot* chosen = nullptr;
    double most = -1;
    for (const BuildingSnapshot& building : board.Buildings) {
        const auto entity =
            building.Owner == board.World.Owner() && building.IsBuilt && !underRepair_.contains(building.Key)
                ? board.World.State().TryGetLiving(building.Key)
                : std::nullopt;
        if (!entity || entity->HitPoints > 0.7 * entity->MaxHitPoints) {
            continue;
        }
        const Faction faction = board.Orders.Actor().Faction();
        const double price = RepairPriceFor(faction, building.DefinitionId, entity->HitPoints / entity->MaxHitPoints);
        const double worth = building.DefinitionId == McvConfig::YardId ? 1e9 : ValueOf(faction, building.DefinitionId);
        if (worth > most && price <= board.Credits) {
            chosen = &building;
            most = worth;
        }
    }
    if (chosen && board.Orders.Submit(CommandKind::RepairBuilding, Payload::Entity{chosen->Key})) {
        underRepair_[chosen->Key] = board.Now + GameDefinition::Default.BuildingRepairDuration;
    }
}

}  // namespace Ordovan::Commanders
