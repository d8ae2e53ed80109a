#pragma once

// A few soldiers who shoot an enemy's derrick down from afar, because whoever goes there to take it dies.

#include <optional>
#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class Demolition {
public:
    /// Sends them when there is such a derrick, and takes them out of `units`, who are at home otherwise.
    void Tick(const AiBlackboard& board, std::vector<EntityState>& units);

private:
    void Choose(const std::vector<EntityState>& units);

    std::optional<EntityKey> target_;
    /// None while the base needs everybody.
    std::vector<EntityKey> soldiers_;
    /// On the match clock.
    double endsAt_ = 0;
    double nextOrderAt_ = 0;
};

}  // namespace Ordovan::Commanders
