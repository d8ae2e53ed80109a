#pragma once

// Blows up the supply trucks that an enemy parks in the base. Nobody shoots one by himself while comrades stand in its
// blast, so a few of them would keep the whole guard busy.

#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class TruckDisposal {
public:
    /// Whoever has to do with it is taken out of `units`, who are at home.
    void Tick(const AiBlackboard& board, std::vector<EntityState>& units);

private:
    /// On the match clock.
    double nextOrderAt_ = 0;
};

}  // namespace Ordovan::Commanders
