#include "Commanders/Base/CaptureNode.h"

#include <algorithm>

#include "Commanders/Mind/Purchases.h"
#include "Definitions/AbilityDefinitions.h"

namespace Ordovan::Commanders {
namespace {

constexpr double MissionSeconds = 90;
constexpr double AsideSeconds = 120;
/// What must be left when an engineer has been paid.
constexpr double CreditReserve = 400;

/// None once it is gone, or belongs to the commander's side.
std::optional<EntityState> TryGetWanted(const AiBlackboard& board, const EntityKey& derrick) {
    const auto entity = board.World.State().TryGetLiving(derrick);
    // Whoever learns the game keeps theirs.
    const bool isWanted =
        entity && (entity->Owner == 0 || (board.World.IsHostile(*entity) && board.Difficulty != AiDifficulty::Easy));
    return isWanted ? entity : std::nullopt;
}

}  // namespace

void CaptureNode::Tick(AiBlackboard& board) {
    board.Derricks.clear();
    if (!board.Base) {
        return;
    }
    std::erase_if(putAside_, [&](const auto& entry) { return entry.second <= board.Now; });
    std::erase_if(missions_, [&](const Mission& mission) { return !GoesOn(board, mission); });
    for (const EntityState& unit : board.OwnUnits) {
        const bool isFree = UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer) &&
                            std::ranges::find(missions_, unit.Key, &Mission::Engineer) == missions_.end();
        if (const auto derrick = isFree ? ChooseDerrick(board) : std::nullopt) {
            Begin(board, unit, *derrick);
        }
    }
    for (Mission& mission : missions_) {
        Hurry(board, mission);
    }
    if (const auto free = std::ssize(FreeDerricks(board)); free > 0) {
        Purchases::TryTrainEngineer(board, free, CreditReserve);
    }
    for (const BuildingSnapshot& building : board.Buildings) {
        if (building.DefinitionId == "OilDerrick" &&
            (building.Owner == board.World.Owner() || IsAnySentTo(building.Key))) {
            board.Derricks.push_back(building.Footprint.Centre(board.World.State().GridSize()));
        }
    }
}

bool CaptureNode::GoesOn(AiBlackboard& board, const Mission& mission) {
    const auto derrick = TryGetWanted(board, mission.Derrick);
    if (!derrick) {
        return false;
    }
    const bool isDead = !board.World.State().TryGetLiving(mission.Engineer);
    if (isDead && derrick->Owner != 0) {
        board.GuardedDerrick = mission.Derrick;
    }
    if (board.Now >= mission.EndsAt || isDead) {
        putAside_[mission.Derrick] = board.Now + AsideSeconds;
        return false;
    }
    return derrick->Owner == mission.Holder;
}

void CaptureNode::Begin(AiBlackboard& board, const EntityState& engineer, const EntityState& derrick) {
    // On the attack, he takes what he finds there.
    if (board.Orders.Submit(CommandKind::AttackMove, Payload::UnitsAt{{engineer.Key.Id}, derrick.Position})) {
        missions_.push_back({engineer.Key, derrick.Key, derrick.Owner, board.Now + MissionSeconds});
    } else {
        putAside_[derrick.Key] = board.Now + AsideSeconds;
    }
}

void CaptureNode::Hurry(const AiBlackboard& board, Mission& mission) {
    const Name sprint = UnitDefinitions::Get("Engineer").Ability;
    if (board.Difficulty != AiDifficulty::Easy && board.Now >= mission.SprintsAt &&
        board.Orders.Submit(CommandKind::UseUnitAbility,
                            Payload::UnitsAbility{{mission.Engineer.Id}, sprint.ToString()})) {
        mission.SprintsAt = board.Now + AbilityDefinitions::Get(sprint).Cooldown;
    }
}

bool CaptureNode::IsAnySentTo(const EntityKey& derrick) const {
    return std::ranges::find(missions_, derrick, &Mission::Derrick) != missions_.end();
}

std::vector<EntityState> CaptureNode::FreeDerricks(const AiBlackboard& board) const {
    std::vector<EntityState> free;
    if (board.Count("OilDerrick") + std::ssize(missions_) >= board.Habits().MostDerricks) {
        return free;
    }
    for (const BuildingSnapshot& building : board.Buildings) {
        if (building.DefinitionId != "OilDerrick" || putAside_.contains(building.Key) || IsAnySentTo(building.Key)) {
            continue;
        }
        if (const auto derrick = TryGetWanted(board, building.Key)) {
            free.push_back(*derrick);
        }
    }
    return free;
}

std::optional<EntityState> CaptureNode::ChooseDerrick(const AiBlackboard& board) const {
    const std::vector<EntityState> free = FreeDerricks(board);
    const auto distanceOf = [&](const EntityState& derrick) { return GroundDistance(derrick.Position, *board.Base); };
    const auto nearest = std::ranges::min_element(free, {}, distanceOf);
    return nearest != free.end() ? std::optional(*nearest) : std::nullopt;
}

}  // namespace Ordovan::Commanders
