#pragma once

#include <cstdint>
#include <map>

#include "Match/Entities/Entity.h"
#include "Match/Picture/Score.h"

namespace Ordovan::Rules {

using namespace Match;

/// Counts what was destroyed in a match, for each owner. Decoys don't count, nor does what fell to nobody in
/// particular.
class ScoreBoard {
public:
    void OnDestroyed(const EntityState& destroyed, std::int64_t byOwner);
    Score Of(std::int64_t owner) const;

private:
    std::map<std::int64_t, Score> scores_;
};

}  // namespace Ordovan::Rules
