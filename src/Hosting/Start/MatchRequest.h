#pragma once

// What the player chose to play, checked and completed, and the match made of it.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Hosting/LocalMatch.h"

namespace Ordovan::Hosting {

struct MatchRequest {
    Match::MatchKind Kind = Match::MatchKind::Normal;
    std::string Biome;
    std::int32_t Seed = 1;
    /// "easy", "normal" or "hard".
    std::string Difficulty = "normal";
    /// As the kind of match has it when not set.
    std::optional<bool> IonStorms;
    Faction HumanFaction = Faction::Vanguard;
    Faction AiFaction = Faction::Vanguard;

    /// None for what can't be played. An empty biome or "random" becomes the one that the seed picks; lessons are easy.
    static std::optional<MatchRequest> TryNormalize(Match::MatchKind kind, std::string_view biomeOrRandom,
                                                    std::int32_t seed, std::string_view difficulty);

    bool operator==(const MatchRequest&) const = default;
};

/// A match on a new map, or one like it: see OnNewMap. Any thread can make it.
std::unique_ptr<LocalMatch> CreateMatch(const MatchRequest& request);

}  // namespace Ordovan::Hosting
