#pragma once

// Calls down what the commander's buildings offer, superweapons and soldiers by air, on the richest target in sight.
// Easy commanders don't.

#include "Core/AI/AiBlackboard.h"

namespace Ordovan::Core {

class StrikeNode {
public:
    void Tick(AiBlackboard& board);

private:
    double nextTryAt_ = 0;
};

}  // namespace Ordovan::Core
