#pragma once

// Where the army fights: at home when the base is attacked, else at the enemy's as soon as it is large enough. All of
// it goes at once, also those who fight already.

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class ArmyNode {
public:
    void Tick(AiBlackboard& board);

private:
    /// On the match clock.
    double nextAttackAt_ = 0;
    double nextDefenceAt_ = 0;
};

}  // namespace Ordovan::Commanders
