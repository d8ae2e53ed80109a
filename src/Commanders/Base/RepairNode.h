#pragma once

// Has the construction yard repaired: friends who strike nothing else would soon have shot it down.

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class RepairNode {
public:
    void Tick(AiBlackboard& board);

private:
    /// On the match clock.
    double nextRepairAt_ = 0;
};

}  // namespace Ordovan::Commanders
