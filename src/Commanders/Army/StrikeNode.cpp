#include "Commanders/Army/StrikeNode.h"

#include <algorithm>
#include <array>
#include <string>

#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {
namespace {

/// What is not ready yet is refused, and tried again.
constexpr double TrySeconds = 10;
/// In credits; for less, it is kept.
constexpr double LeastWorth = 1500;
/// A superweapon harms whoever is as near to where it lands.
constexpr double Radius = 40;

struct Strike {
    std::string_view Building;
    CommandKind Kind;
    std::string Name;
};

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
    static const std::array<Strike, 3> strikes{{{"NuclearSilo", CommandKind::IonStrike, "nuke"},
                                                {"CommunicationsCenter", CommandKind::IonStrike, "ion"},
                                                {"Airfield", CommandKind::Airdrop, ""}}};
    const auto hasBuilding = [&](const Strike& strike) { return board.Owns(strike.Building); };
    if (board.Difficulty == AiDifficulty::Easy || board.Now < nextTryAt_ ||
        std::ranges::none_of(strikes, hasBuilding)) {
        return;
    }
    nextTryAt_ = board.Now + TrySeconds;
    const auto target = RichestTarget(board);
    for (const Strike& strike : strikes) {
        if (target && hasBuilding(strike)) {
            board.Orders.Submit(strike.Kind, Payload::At{*target, strike.Name});
        }
    }
}

}  // namespace Ordovan::Commanders
