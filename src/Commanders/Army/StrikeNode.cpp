#include "Commanders/Army/StrikeNode.h"

#include <algorithm>

#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {
namespace {

/// Between two looks for a target.
constexpr double LookSeconds = 10;
/// In credits; for less, it is kept.
constexpr double LeastWorth = 1500;
/// A superweapon harms whoever is as near to where it lands.
constexpr double Radius = 40;

/// In credits.
double WorthOf(const EntityState& entity) {
    if (entity.DefinitionId == McvConfig::YardId) {
        return UnitDefinitions::Get(McvConfig::McvId).Cost;
    }
    if (entity.Key.Kind == EntityKind::Building) {
        const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
        return building ? building->Cost : 0;
    }
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return unit ? unit->Cost : 0;
}

std::vector<EntityState> TargetsOf(const AiBlackboard& board) {
    std::vector<EntityState> targets = board.Enemies;
    for (const BuildingSnapshot& building : board.Buildings) {
        const auto entity = board.World.State().TryGetLiving(building.Key);
        if (entity && board.World.IsHostile(*entity) && board.World.IsInSight(*entity)) {
            targets.push_back(*entity);
        }
    }
    return targets;
}

std::optional<WorldPosition> RichestTarget(const AiBlackboard& board) {
    const std::vector<EntityState> targets = TargetsOf(board);
    std::optional<WorldPosition> richest;
    double most = LeastWorth;
    for (const EntityState& middle : targets) {
        double worth = 0;
        for (const EntityState& target : targets) {
            worth += GroundDistance(middle.Position, target.Position) <= Radius ? WorthOf(target) : 0;
        }
        if (worth > most) {
            most = worth;
            richest = middle.Position;
        }
    }
    return richest;
}

}  // namespace

void StrikeNode::Tick(AiBlackboard& board) {
    if (board.Now < nextLookAt_) {
        return;
    }
    std::vector<AbilitySnapshot> strikes = board.World.Strikes();
    std::erase_if(strikes, [](const AbilitySnapshot& strike) { return !strike.Available; });
    const auto target = strikes.empty() ? std::nullopt : RichestTarget(board);
    nextLookAt_ = board.Now + LookSeconds;
    for (const AbilitySnapshot& strike : strikes) {
        if (target) {
            const bool isAirdrop = strike.Kind == CommandKind::Airdrop;
            board.Orders.Submit(strike.Kind, Payload::At{*target, isAirdrop ? "" : strike.Ability});
        }
    }
}

}  // namespace Ordovan::Commanders
