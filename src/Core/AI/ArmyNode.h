#pragma once

// Where the army fights: at home when the base is attacked, else at the enemy's as soon as it is large enough. All of
// it goes at once, also those who fight already.

#include <vector>

#include "Core/AI/AiBlackboard.h"

namespace Ordovan::Core {

class ArmyNode {
public:
    /// Whether it has sent the army to attack.
    bool Tick(AiBlackboard& board);

private:
    /// Decisions until the same order may be given again, so that it isn't every second.
    int attackPause_ = 0;
    int defendPause_ = 0;
};

}  // namespace Ordovan::Core
