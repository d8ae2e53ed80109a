#pragma once

namespace Ordovan::Match {

/// Units and buildings that a player destroyed and lost.
struct Score {
    int Kills = 0;
    int Losses = 0;

    bool operator==(const Score&) const = default;
};

}  // namespace Ordovan::Match
