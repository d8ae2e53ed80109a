#pragma once

// Notices when vehicles drive at the base. They run over soldiers who come to meet them, and don't stop before the
// yard.

#include <map>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class ChargeWatch {
public:
    /// Whether most of the enemies near the base do so, by their strength. Ask once in each decision, with a base.
    bool Update(const AiBlackboard& board);

private:
    /// From the middle of the base to each enemy in sight, at the last decision.
    std::map<EntityKey, double> lastDistances_;
};

}  // namespace Ordovan::Commanders
