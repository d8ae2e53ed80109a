/*
 * Makes requests from a choice in the lobby or from a match that is over, each with a fresh seed.
 */
#include "Bootstrap/MatchTerms.h"

#include <random>

namespace Ordovan::Bootstrap {
namespace {

// Dropping one bit leaves 0 to 2147483647, as TryNormalize refuses a negative seed.
std::int32_t NewSeed() {
    return static_cast<std::int32_t>(std::random_device{}() >> 1);
}

}  // namespace

Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice) {
    const bool isLesson = choice.Kind == Match::MatchKind::Training;
    const std::int32_t seed = NewSeed();
    // `value` throws when the biome or the difficulty is unknown.
    Hosting::MatchRequest request =
        Hosting::MatchRequest::TryNormalize(choice.Kind, isLesson ? "random" : choice.Biome, seed, choice.Difficulty)
            .value();
    if (!isLesson) {
        request.HumanFaction = choice.Own;
        // An opponent left open follows the seed: 7 gives the faction with the value 1.
        request.AiFaction = choice.Opponent.value_or(static_cast<Faction>(seed % 2));
    }
    request.IonStorms = choice.IonStorms;
    return request;
}

Hosting::MatchRequest RequestOf(const Match::BlitzReplayMetadata& blitz) {
    return {.Kind = Match::MatchKind::Blitz,
            .Biome = blitz.Biome,
            .Seed = NewSeed(),
            .Difficulty = blitz.Difficulty,
            .IonStorms = blitz.IonStorms,
            .HumanFaction = blitz.HumanFaction,
            .AiFaction = blitz.AiFaction};
}

// The biome was settled earlier, so a random one isn't drawn again.
Hosting::MatchRequest OnAnotherMap(Hosting::MatchRequest request) {
    request.Seed = NewSeed();
    return request;
}

}  // namespace Ordovan::Bootstrap
