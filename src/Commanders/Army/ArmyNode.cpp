#include "Commanders/Army/ArmyNode.h"

#include <algorithm>

namespace Ordovan::Commanders {
namespace {

bool IsReadyToAttack(const AiBlackboard& board) {
    const int needed = std::min(AiPersonalityProfile::AttackThreshold(board.Personality, board.Difficulty),
                                board.Habits().LargestArmy);
    return board.ArmySize >= needed &&
           board.Elapsed >=
               AiPersonalityProfile::FirstAttackAt(board.Personality, board.Difficulty, board.World.State().Kind());
}

}  // namespace

void ArmyNode::Tick(AiBlackboard& board) {
    if (board.IsUnderAttack) {
        if (board.Now >= nextDefenceAt_ && board.Orders.Send(CommandKind::AttackMove, board.Fighters, *board.Base)) {
            nextDefenceAt_ = board.Now + board.Habits().DefencePause;
        }
    } else if (board.Now >= nextAttackAt_ && board.EnemyBase && IsReadyToAttack(board) &&
               board.Orders.Send(CommandKind::AttackMove, board.Fighters, *board.EnemyBase)) {
        nextAttackAt_ = board.Now + board.Habits().AttackPause;
        board.HasJustAttacked = true;
    }
}

}  // namespace Ordovan::Commanders
