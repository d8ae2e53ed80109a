#include "Commanders/Army/StrikeNode.h"

#include <algorithm>
#include <array>
#include <string>

#include "Definitions/GameDefinition.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {
namespace {

/// What is not ready yet is refused, and tried again.
constexpr double TrySeconds = 10;
/// In credits; for less, it is kept.
constexpr double LeastWorth = 1500;
/// A superweapon harms whoever is as near to where it lands.
constexpr double Radius = 40;

/// Of the own army: weaker crowds don't need a strike.
constexpr double ShareOfArmy = 0.25;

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
    std::vector<EntityState> targets;
    // An army that waits at home would be lost at once, and the match with it.
    if (board.Habits().StrikesArmies) {
        targets = board.Enemies;
    }
    for (const BuildingSnapshot& building : board.Buildings) {
        if (const auto entity = board.TryGetEnemy(building)) {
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

/// The aircraft in the middle of the crowd that is near; null when it comes on the ground.
const EntityState* FindLeadingAircraft(const AiBlackboard& board) {
    const auto leader = std::ranges::find(board.Enemies, *board.Crowd, &EntityState::Position);
    return leader != board.Enemies.end() && UnitDefinitions::Has(leader->DefinitionId, &UnitDefinition::IsAir)
               ? &*leader
               : nullptr;
}

/// Nothing else stops bombers who come together. While they may come, soldiers and towers see to a few vehicles.
bool IsKeptForAircraft(const AiBlackboard& board) {
    return board.Expected.Aircraft() > 0 && !FindLeadingAircraft(board) &&
           board.EnemyStrengthAt(*board.Crowd) < ShareOfArmy * AiBlackboard::StrengthOf(board.Fighters);
}

/// Where a strike meets the crowd. Aircraft fly on while it falls, and would be out of its reach; or they wait there.
WorldPosition AheadOfCrowd(const AiBlackboard& board) {
    const EntityState* leader = FindLeadingAircraft(board);
    if (!leader || !board.Base) {
        return *board.Crowd;
    }
    const double way = UnitDefinitions::Get(leader->DefinitionId).Speed * GameDefinition::Default.IonDelay;
    // Half of the way, it reaches both.
    return GroundVector::Between(leader->Position, *board.Base).AtMost(way / 2).From(leader->Position);
}

}  // namespace

void StrikeNode::Tick(AiBlackboard& board) {
    static const std::array<Strike, 3> strikes{{{"NuclearSilo", CommandKind::IonStrike, "nuke"},
                                                {"CommunicationsCenter", CommandKind::IonStrike, "ion"},
                                                {"Airfield", CommandKind::Airdrop, ""}}};
    const auto hasBuilding = [&](const Strike& strike) { return board.Owns(strike.Building); };
    const bool waitsForArmy = board.Elapsed < board.Habits().KeepsStrikesUntil;
    if (board.Difficulty == AiDifficulty::Easy ||
        (waitsForArmy ? !board.Crowd || IsKeptForAircraft(board) : board.Now < nextTryAt_) ||
        std::ranges::none_of(strikes, hasBuilding)) {
        return;
    }
    nextTryAt_ = board.Now + TrySeconds;
    const auto target = waitsForArmy ? std::optional(AheadOfCrowd(board)) : RichestTarget(board);
    for (const Strike& strike : strikes) {
        if (target && hasBuilding(strike)) {
            board.Orders.Submit(strike.Kind, Payload::At{*target, strike.Name});
        }
    }
}

}  // namespace Ordovan::Commanders
