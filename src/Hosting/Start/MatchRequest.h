#pragma once

// What the player chose to play, checked and completed, and the match made of it. As it begins, the log tells the words
// that ask for the same one:
//
//     [OV Match] New match: desert 7 hard blitz syndicate against=vanguard (rules 1.1.0, tables 5d0a3f12)
//     ./play desert 7 hard blitz syndicate against=vanguard
//     ordovan-match desert 7 hard blitz syndicate against=vanguard

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Hosting/LocalMatch.h"

namespace Ordovan::Hosting {

struct MatchRequest {
    Match::MatchKind Kind = Match::MatchKind::Normal;
    std::string Biome{};
    std::int32_t Seed = 1;
    /// "easy", "normal" or "hard".
    std::string Difficulty = "normal";
    /// Only matches that somebody wins have any.
    bool IonStorms = true;
    Faction HumanFaction = Faction::Vanguard;
    Faction AiFaction = Faction::Vanguard;

    /// None for what can't be played. "random" is no biome; see Complete.
    static std::optional<MatchRequest> TryNormalize(Match::MatchKind kind, std::string_view biomeOrRandom,
                                                    std::int32_t seed, std::string_view difficulty);

    /// One of the words above. False for one that means nothing.
    bool Read(std::string_view word);
    /// Without a biome, the seed picks one. Lessons are easy.
    void Complete();
    /// The words that ask for it.
    std::string ToWords() const;

    bool operator==(const MatchRequest&) const = default;
};

/// Tells the log how to get the same match again.
void Announce(const MatchRequest& request);
/// All but the map.
Rules::MatchSetup SetupOf(const MatchRequest& request);
/// A match on a new map, or one like it: see OnNewMap. Any thread can make it.
std::unique_ptr<LocalMatch> CreateMatch(const MatchRequest& request);

}  // namespace Ordovan::Hosting
