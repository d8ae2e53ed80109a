#include "Bootstrap/MatchTerms.h"

#include <random>

namespace Ordovan::Bootstrap {
namespace {

std::int32_t NewSeed() {
    return static_cast<std::int32_t>(std::random_device{}() >> 1);
}

/// What the player leaves open, the seed decides.
Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice, std::int32_t seed) {
    const bool isLesson = choice.Kind == Match::MatchKind::Training;
    Hosting::MatchRequest request =
        Hosting::MatchRequest::TryNormalize(choice.Kind, isLesson ? "random" : choice.Biome, seed, choice.Difficulty)
            .value();
    if (!isLesson) {
        request.HumanFaction = choice.Own;
        request.AiFaction = choice.Opponent.value_or(static_cast<Faction>(seed % 2));
    }
    request.IonStorms = choice.IonStorms;
    return request;
}

}  // namespace

Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice) {
    return RequestOf(choice, NewSeed());
}

Hosting::MatchRequest OnAnotherMap(Hosting::MatchRequest request, const UI::MatchChoice& choice) {
    if (request == RequestOf(choice, request.Seed)) {
        return RequestOf(choice);
    }
    request.Seed = NewSeed();
    return request;
}

}  // namespace Ordovan::Bootstrap
