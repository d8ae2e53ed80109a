#pragma once

#include <cstdint>
#include <map>

#include "Core/Match/Entity.h"

namespace Ordovan::Core {

/// Units and buildings that a player destroyed and lost.
struct Score {
    int Kills = 0;
    int Losses = 0;

    bool operator==(const Score&) const = default;
};

/// Counts what was destroyed in a match, for each owner. Decoys don't count, nor does what fell to nobody in
/// particular.
class ScoreBoard {
public:
    void OnDestroyed(const EntityState& destroyed, std::int64_t byOwner);
    Score Of(std::int64_t owner) const;

private:
    std::map<std::int64_t, Score> scores_;
};

}  // namespace Ordovan::Core
