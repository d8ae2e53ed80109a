#include "Commanders/BasicCommander.h"

#include <utility>

#include "Base/Text.h"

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
    deeds_.clear();
    notedOrders_ = 0;
    if (!Note("bridge", bridge_.Tick(board_))) {
        capture_.Tick(board_);
        Note("capture");
    }
    repair_.Tick(board_);
    Note("repair");
    Note("recovery", RecoveryNode::Tick(board_)) || Note("economy", EconomyNode::Tick(board_)) ||
        Note("build", BuildNode::Tick(board_)) || Note("produce", produce_.Tick(board_));
    const bool isAttacking = Note("army", army_.Tick(board_));
    strike_.Tick(board_);
    Note("strike");
    supply_.Tick(board_, isAttacking);
    Note("supply");
    mcv_.Tick(board_);
    Note("mcv");
}

bool BasicCommander::Note(std::string_view node, bool isContent) {
    const int orders = orders_.GivenThisDecision() - notedOrders_;
    notedOrders_ += orders;
    if (isContent || orders > 0) {
        deeds_.append(deeds_.empty() ? "" : ", ").append(node).append(orders > 0 ? " " + ToText(orders) : "");
    }
    return isContent;
}

}  // namespace Ordovan::Commanders
