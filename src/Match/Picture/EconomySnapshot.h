#pragma once

#include <cstdint>

namespace Ordovan::Match {

struct PlayerEconomySnapshot {
    std::int64_t Owner = 0;
    int Team = 0;
    double Credits = 0;
    double MaxStorage = 0;
    double EnergyProduced = 0;
    double EnergyConsumed = 0;
    /// All income of the match so far, as much of it as found storage.
    double Earned = 0;

    bool operator==(const PlayerEconomySnapshot&) const = default;
};

}  // namespace Ordovan::Match
