#pragma once

// A few soldiers who shoot an enemy's derrick down from afar, because whoever goes there to take it dies.

#include <optional>
#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class Demolition {
public:
    /// Sends them as long as there is such a derrick, and takes them out of `units`, who are at home otherwise.
    void Tick(AiBlackboard& board, std::vector<EntityState>& units);

private:
    void Choose(const std::vector<EntityState>& units);

    std::optional<EntityKey> target_;
    std::vector<EntityKey> soldiers_;
    double nextOrderAt_ = 0;
};

}  // namespace Ordovan::Commanders
