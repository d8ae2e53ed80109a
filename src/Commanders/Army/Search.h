#pragma once

// Units that look for an enemy who has left no trace, each for itself.

#include <cstdint>
#include <map>
#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class Search {
public:
    /// Sends on whoever has arrived. Call it only while nobody knows where the enemy is.
    void Tick(AiBlackboard& board, const std::vector<EntityState>& units);

private:
    struct Errand {
        WorldPosition Place;
        /// On the match clock; not every place can be reached.
        double EndsAt = 0;
    };

    std::map<std::int64_t, Errand> errands_;
};

}  // namespace Ordovan::Commanders
