#include "Commanders/Base/BridgeNode.h"

namespace Ordovan::Commanders {
namespace {

/// Whether everybody can get through is not looked up all the time. An engineer on the way is sent again as often.
constexpr double LookSeconds = 12;

}  // namespace

bool BridgeNode::Tick(AiBlackboard& board) {
    const bool isTimeToLook = board.Now >= nextLookAt_;
    if (isTimeToLook) {
        nextLookAt_ = board.Now + LookSeconds;
        needed_ = FindNeeded(board);
    }
    if (!needed_) {
        return false;
    }
    const EntityState* engineer = board.FindOwnEngineer();
    if (!engineer) {
        board.TryTrainEngineer();
    } else if (isTimeToLook) {
        board.Orders.Submit(CommandKind::EnterStructure, Payload::UnitsAt{{engineer->Key.Id}, *needed_});
    }
    return true;
}

std::optional<WorldPosition> BridgeNode::FindNeeded(const AiBlackboard& board) const {
    std::optional<WorldPosition> nearest;
    if (board.Base) {
        for (const BridgeSnapshot& bridge : board.World.Bridges()) {
            if (bridge.Destroyed &&
                (!nearest || GroundDistance(bridge.Center, *board.Base) < GroundDistance(*nearest, *board.Base))) {
                nearest = bridge.Center;
            }
        }
    }
    const bool isCutOff = nearest && board.EnemyBase && !board.World.AreJoined(*board.Base, *board.EnemyBase);
    return isCutOff ? nearest : std::nullopt;
}

}  // namespace Ordovan::Commanders
