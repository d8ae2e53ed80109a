#include "Commanders/Base/RepairNode.h"

#include <algorithm>

#include "Definitions/GameDefinition.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {
namespace {

/// With more of its health, it can wait.
constexpr double HurtShare = 0.7;

}  // namespace

void RepairNode::Tick(AiBlackboard& board) {
    const auto yard = std::ranges::find_if(board.Buildings, [&](const BuildingSnapshot& building) {
        return building.Owner == board.World.Owner() && building.DefinitionId == McvConfig::YardId;
    });
    const auto entity = yard != board.Buildings.end() ? board.World.State().TryGetLiving(yard->Key) : std::nullopt;
    if (entity && board.Now >= nextRepairAt_ && entity->HitPoints < HurtShare * entity->MaxHitPoints &&
        board.Orders.Submit(CommandKind::RepairBuilding, Payload::Entity{yard->Key})) {
        nextRepairAt_ = board.Now + GameDefinition::Default.BuildingRepairDuration;
    }
}

}  // namespace Ordovan::Commanders
