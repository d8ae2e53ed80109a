#include "Hosting/Start/MatchRequest.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Commanders/ComputerCommanders.h"
#include "Definitions/BiomeDefinitions.h"
#include "Hosting/Start/NewMap.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
using namespace Commanders;
namespace {

constexpr std::int64_t HumanOwner = 1001;
constexpr std::int64_t AiOwner = 2001;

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
    request.Difficulty = kind == MatchKind::Training ? "easy" : difficulty;
    const bool any = biomeOrRandom.empty() || biomeOrRandom == "random";
    request.Biome =
        any ? biomes[static_cast<std::size_t>(seed) % biomes.size()].Id.ToString() : std::string(biomeOrRandom);
    const bool known = BiomeDefinitions::TryGet(request.Biome) && std::ranges::count(difficulties, request.Difficulty);
    return known ? std::optional(request) : std::nullopt;
}

std::unique_ptr<LocalMatch> CreateMatch(const MatchRequest& request) {
    MatchSetup setup{.Roster = {{HumanOwner, 1, ActorNamespace::Human, true, request.HumanFaction},
                                {AiOwner, 2, ActorNamespace::Ai, true, request.AiFaction}},
                     .Kind = request.Kind};
    MatchOptions& options = setup.Options;
    options.AiDifficulty = request.Difficulty;
    options.Seed = request.Seed;
    options.AiFactory = ComputerCommanders();
    options.ScriptedSandboxOpponent = true;
    options.IonStorms = request.IonStorms;
    return OnNewMap(request.Biome, static_cast<std::uint32_t>(request.Seed),
                    [&](std::shared_ptr<const MapBlueprint> map) {
                        setup.Blueprint = std::move(map);
                        return std::make_unique<LocalMatch>(setup);
                    });
}

}  // namespace Ordovan::Hosting
