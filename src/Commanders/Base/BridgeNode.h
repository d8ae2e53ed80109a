#pragma once

// When the way to the enemy is cut because bridges are down, an engineer rebuilds one of them.

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class BridgeNode {
public:
    /// Whether the engineer is needed here.
    bool Tick(AiBlackboard& board);

private:
    /// The fallen bridge that is nearest to the base, if the army can't get to the enemy without it.
    std::optional<WorldPosition> FindNeeded(const AiBlackboard& board) const;

    std::optional<WorldPosition> needed_;
    double nextLookAt_ = 0;
};

}  // namespace Ordovan::Commanders
