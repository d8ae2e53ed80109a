/*
 * Checks what is asked of a match and makes a local one of it, a human against a computer.
 * TryNormalize settles an open biome and refuses what it doesn't know. CreateMatch builds the land
 * and the rules of a request through Start, and goes on to another map when one fails.
 */
#include "Bootstrap/MatchRequest.h"

#include <algorithm>
#include <array>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Core/Map/MapGenerator.h"
#include "Definitions/BiomeDefinitions.h"
#include "Hosting/Computers/ComputerCommanders.h"

namespace Ordovan::Bootstrap {

using namespace Core;

namespace {

constexpr std::int64_t HumanOwner = 1001;
constexpr std::int64_t AiOwner = 2001;
constexpr std::uint32_t MaxAttempts = 4;

// Only the land depends on `mapNumber`: the match's own seed stays that of the request, whichever
// attempt succeeds.
std::unique_ptr<Hosting::LocalMatch> Start(const MatchRequest& request, std::uint32_t mapNumber) {
    Core::MatchSetup setup{.Blueprint = std::make_shared<const MapBlueprint>(
                               MapGenerator::Generate(request.Biome, MapGenerator::SeedFromNumber(mapNumber))),
                           .Roster = {{HumanOwner, 1, ActorNamespace::Human, true, request.HumanFaction},
                                      {AiOwner, 2, ActorNamespace::Ai, true, request.AiFaction}},
                           .Kind = request.Kind};
    // This refers into `setup`, so everything has to be set before that is moved into the match.
    Core::MatchOptions& options = setup.Options;
    options.AiDifficulty = request.Difficulty;
    options.Seed = request.Seed;
    options.AiFactory = Hosting::ComputerCommanders();
    options.ScriptedSandboxOpponent = true;
    options.IonStorms = request.IonStorms;
    return std::make_unique<Hosting::LocalMatch>(std::move(setup));
}

}  // namespace

std::optional<MatchRequest> MatchRequest::TryNormalize(MatchKind kind, std::string_view biomeOrRandom,
                                                       std::int32_t seed, std::string_view difficulty) {
    constexpr std::array<std::string_view, 3> difficulties{"easy", "normal", "hard"};
    const auto& biomes = BiomeDefinitions::All();
    if (seed < 0) {
        return std::nullopt;
    }
    MatchRequest request;
    request.Kind = kind;
    request.Seed = seed;
    // Training is easy whatever was asked for, so an unknown difficulty is no reason to refuse it.
    request.Difficulty = kind == MatchKind::Training ? "easy" : difficulty;
    const bool any = biomeOrRandom.empty() || biomeOrRandom == "random";
    // Seed 7 among 5 biomes takes the one at index 2, and takes it again whenever the list is the
    // same.
    request.Biome =
        any ? biomes[static_cast<std::size_t>(seed) % biomes.size()].Id.ToString() : std::string(biomeOrRandom);
    const bool known = BiomeDefinitions::TryGet(request.Biome) && std::ranges::count(difficulties, request.Difficulty);
    return known ? std::optional(request) : std::nullopt;
}

std::unique_ptr<Hosting::LocalMatch> CreateMatch(const MatchRequest& request) {
    // Seed 10 tries the maps 10 to 13. The sum is unsigned, so even the largest seed can't
    // overflow.
    for (std::uint32_t attempt = 0; attempt < MaxAttempts; ++attempt) {
        try {
            return Start(request, static_cast<std::uint32_t>(request.Seed) + attempt);
        } catch (const std::exception& error) {
            Log::Warning("OV Match", "Match start refused (" + request.Biome + "): " + error.what());
        }
    }
    throw InvalidOperationError("No battlefield could be made for this match.");
}

}  // namespace Ordovan::Bootstrap
