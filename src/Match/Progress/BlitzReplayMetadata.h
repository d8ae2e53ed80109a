#pragma once

#include <string>

#include "Definitions/Faction.h"

namespace Ordovan::Match {

/// The terms of a Blitz that is over. The next one is played on the same, but on another map.
struct BlitzReplayMetadata {
    std::string Biome;
    /// "easy", "normal" or "hard".
    std::string Difficulty;
    bool IonStorms = true;
    Faction HumanFaction{};
    Faction AiFaction{};

    bool operator==(const BlitzReplayMetadata&) const = default;
};

}  // namespace Ordovan::Match
