#include "Commanders/Base/CaptureNode.h"

#include <algorithm>

namespace Ordovan::Commanders {
namespace {

constexpr double StageSeconds = 60;
constexpr double AsideSeconds = 120;
/// What must be left when an engineer has been paid.
constexpr double CreditReserve = 400;

bool IsNeutralDerrick(const BuildingSnapshot& building) {
    return building.DefinitionId == "OilDerrick" && building.Owner == 0 && building.IsBuilt;
}

/// The living derrick, while it belongs to nobody.
std::optional<EntityState> TryGetNeutral(const AiBlackboard& board, const EntityKey& derrick) {
    const auto entity = board.World.State().TryGetLiving(derrick);
    return entity && entity->Owner == 0 ? entity : std::nullopt;
}

}  // namespace

void CaptureNode::Tick(AiBlackboard& board) {
    if (!board.Base || board.Count("OilDerrick") >= board.Habits().MostDerricks) {
        return;
    }
    std::erase_if(putAside_, [&](const auto& entry) { return entry.second <= board.Now; });

    const EntityState* engineer = board.FindOwnEngineer();
    if (engineer && mission_ && Continue(board, *engineer)) {
        return;
    }
    mission_.reset();
    const auto derrick = ChooseDerrick(board);
    if (!derrick) {
        return;
    }
    if (engineer) {
        Begin(board, *engineer, *derrick);
    } else {
        board.TryTrainEngineer(CreditReserve);
    }
}

bool CaptureNode::Continue(AiBlackboard& board, const EntityState& engineer) {
    const auto derrick = TryGetNeutral(board, mission_->Derrick);
    if (!derrick || mission_->Engineer != engineer.Key) {
        return false;
    }
    if (board.Now - mission_->StageStartedAt >= StageSeconds) {
        PutAside(board, derrick->Key);
        return false;
    }
    if (mission_->Stage == Stage::GoingNear && board.World.IsInSight(*derrick)) {
        Begin(board, engineer, *derrick);
        return mission_.has_value();
    }
    return true;
}

void CaptureNode::Begin(AiBlackboard& board, const EntityState& engineer, const EntityState& derrick) {
    const std::vector<std::int64_t> selection{engineer.Key.Id};
    const bool canCapture = board.World.IsInSight(derrick);
    const bool isOrdered =
        canCapture ? board.Orders.Submit(CommandKind::AttackTarget, Payload::UnitsTarget{selection, derrick.Key})
                   : board.Orders.Submit(CommandKind::Move, Payload::UnitsAt{selection, derrick.Position});
    if (isOrdered) {
        mission_ = {engineer.Key, derrick.Key, canCapture ? Stage::Capturing : Stage::GoingNear, board.Now};
    } else {
        mission_.reset();
        PutAside(board, derrick.Key);
    }
}

std::optional<EntityState> CaptureNode::ChooseDerrick(const AiBlackboard& board) const {
    std::optional<EntityState> nearest;
    for (const BuildingSnapshot& building : board.Buildings) {
        if (!IsNeutralDerrick(building) || putAside_.contains(building.Key)) {
            continue;
        }
        const auto derrick = TryGetNeutral(board, building.Key);
        if (derrick && (!nearest || GroundDistance(derrick->Position, *board.Base) <
                                        GroundDistance(nearest->Position, *board.Base))) {
            nearest = derrick;
        }
    }
    return nearest;
}

void CaptureNode::PutAside(const AiBlackboard& board, const EntityKey& derrick) {
    putAside_[derrick] = board.Now + AsideSeconds;
}

}  // namespace Ordovan::Commanders
