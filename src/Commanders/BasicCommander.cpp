#include "Commanders/BasicCommander.h"

#include <utility>

namespace Ordovan::Commanders {

BasicCommander::BasicCommander(ActorHandle actor, ICommandIngress& ingress, const AiWorldView& world,
                               AiDifficulty difficulty, AiPersonality personality)
    : orders_(std::move(actor), ingress, world.State()), board_(world, orders_, difficulty, personality) {}

void BasicCommander::Tick(double now) {
    if (!orders_.IsMatchRunning()) {
        return;
    }
    orders_.BeginDecision();
    board_.Update(now);
    if (!bridge_.Tick(board_)) {
        capture_.Tick(board_);
    }
    RecoveryNode::Tick(board_) || EconomyNode::Tick(board_) || BuildNode::Tick(board_) || produce_.Tick(board_);
    const bool isAttacking = army_.Tick(board_);
    strike_.Tick(board_);
    supply_.Tick(board_, isAttacking);
    mcv_.Tick(board_);
}

}  // namespace Ordovan::Commanders
