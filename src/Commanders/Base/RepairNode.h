#pragma once

// Has the base repaired: the yard first, then whatever is worth the most.

#include <map>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class RepairNode {
public:
    void Tick(AiBlackboard& board);
    /// The yard is hurt and the base is calm: its repair is paid before anything else.
    bool SavesForYard(const AiBlackboard& board) const;

private:
    /// Until when each building is under repair, on the match clock.
    std::map<EntityKey, double> underRepair_;
};

}  // namespace Ordovan::Commanders
