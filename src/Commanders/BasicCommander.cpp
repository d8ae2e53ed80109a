#include "Commanders/BasicCommander.h"

#include <type_traits>
#include <utility>

#include "Base/Text.h"

namespace Ordovan::Commanders {

BasicCommander::BasicCommander(ActorHandle actor, ICommandIngress& ingress, const AiWorldView& world,
                               AiDifficulty difficulty, AiPersonality personality)
    : orders_(std::move(actor), ingress, world.State()),
      board_(world, orders_, difficulty, personality),
      decisions_{
          Tree::Selector({Do("bridge", bridge_), Do("capture", capture_)}), Do("repair", repair_),
          Tree::Selector(
              {Do("recovery", recovery_), Do("economy", economy_), Do("build", build_), Do("produce", produce_)}),
          Do("army", army_),
          Tree::Sequence({Tree::Condition([](const auto& board) { return board.Difficulty != AiDifficulty::Easy; }),
                          Do("strike", strike_), Do("supply", supply_), Do("mcv", mcv_)})} {}

void BasicCommander::Tick(double now) {
    if (!orders_.IsMatchRunning()) {
        return;
    }
    orders_.BeginDecision();
    board_.Update(now);
    deeds_.clear();
    for (const Tree::Node& decide : decisions_) {
        decide(board_);
    }
}

template <typename Node>
BasicCommander::Tree::Node BasicCommander::Do(std::string_view name, Node& node) {
    return [this, name, &node](AiBlackboard& board) {
        const int before = orders_.GivenThisDecision();
        BTStatus status = BTStatus::Success;
        if constexpr (std::is_void_v<decltype(node.Tick(board))>) {
            node.Tick(board);
        } else if (!node.Tick(board)) {
            status = BTStatus::Failure;
        } else if (orders_.GivenThisDecision() == before) {
            status = BTStatus::Running;
        }
        const int orders = orders_.GivenThisDecision() - before;
        if (orders > 0 || status == BTStatus::Running) {
            deeds_.append(deeds_.empty() ? "" : ", ").append(name).append(orders > 0 ? " " + ToText(orders) : "");
        }
        return status;
    };
}

}  // namespace Ordovan::Commanders
