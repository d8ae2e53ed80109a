#pragma once

// Calls down what the commander's buildings offer, superweapons and soldiers by air, on the richest target in sight.
// Easy commanders don't.

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class StrikeNode {
public:
    void Tick(AiBlackboard& board);

private:
    double nextLookAt_ = 0;
};

}  // namespace Ordovan::Commanders
