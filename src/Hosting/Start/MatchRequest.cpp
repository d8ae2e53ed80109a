/*
 * Turns a player's choice into a running match. A request is filled at once by TryNormalize or
 * word by word by Read, which leaves the call of Complete to its caller. ToWords writes the
 * request back in words that Read takes apart again. CreateMatch logs those words, derives the
 * setup and adds the map last.
 */
#include "Hosting/Start/MatchRequest.h"

#include <utility>

#include "Base/Log.h"
#include "Base/Text.h"
#include "Commanders/ComputerCommanders.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/ContentRevision.h"
#include "Definitions/GameDefinition.h"
#include "Hosting/Start/NewMap.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
using namespace Commanders;
namespace {

constexpr std::int64_t HumanOwner = 1001;
constexpr std::int64_t AiOwner = 2001;

constexpr std::string_view Against = "against=";
constexpr std::string_view Calm = "calm";
/// "normal" is a difficulty.
constexpr EnumTable<MatchKind, std::string_view> Kinds{{"", "training", "sandbox", "blitz"}};

}  // namespace

std::optional<MatchRequest> MatchRequest::TryNormalize(MatchKind kind, std::string_view biomeOrRandom,
                                                       std::int32_t seed, std::string_view difficulty) {
    MatchRequest request{.Kind = kind,
                         .Biome = std::string(biomeOrRandom == "random" ? "" : biomeOrRandom),
                         .Seed = seed,
                         .Difficulty = std::string(difficulty)};
    if (seed < 0) {
        return std::nullopt;
    }
    // Complete goes before the check, so that an empty biome is already replaced. It also means
    // that a training request passes with an unknown difficulty, which "easy" has overwritten by
    // then.
    request.Complete();
    const bool known =
        BiomeDefinitions::TryGet(request.Biome) && GameDefinition::Default.TryHandicap(request.Difficulty);
    return known ? std::optional(request) : std::nullopt;
}

// The first meaning that fits wins, and each word sets one field. A refused word leaves the
// request as it was, and a later word of the same sort replaces an earlier one.
bool MatchRequest::Read(std::string_view word) {
    if (BiomeDefinitions::TryGet(word)) {
        Biome = word;
    } else if (GameDefinition::Default.TryHandicap(word)) {
        Difficulty = word;
    } else if (const auto kind = Kinds.Find(word); kind && !word.empty()) {
        // The empty word would find the kind whose name is empty, so it is kept out here.
        Kind = *kind;
    } else if (const auto own = TryParseFaction(word)) {
        HumanFaction = *own;
    } else if (const auto other =
                   word.starts_with(Against) ? TryParseFaction(word.substr(Against.size())) : std::nullopt) {
        AiFaction = *other;
    } else if (word == Calm) {
        IonStorms = false;
    } else if (const auto seed = ParseNumber<std::int32_t>(word); seed && *seed >= 0) {
        Seed = *seed;
    } else {
        return false;
    }
    return true;
}

void MatchRequest::Complete() {
    if (Kind == MatchKind::Training) {
        Difficulty = "easy";
        // Set before the general choice below, so the seed has no say in the biome of a training
        // match.
        Biome = Biome.empty() ? "temperate" : Biome;
    }
    if (Biome.empty()) {
        const auto& biomes = BiomeDefinitions::All();
        // With three biomes, seed 7 would pick index 1. A second call changes nothing, as the
        // biome is filled by then.
        Biome = biomes[static_cast<std::size_t>(Seed) % biomes.size()].Id;
    }
}

std::string MatchRequest::ToWords() const {
    std::string words = Biome + " " + ToText(Seed) + " " + Difficulty;
    // An empty word adds no space either, so a kind without a name and storms that are on leave no
    // trace in the text.
    const auto add = [&](std::string_view word) { words.append(word.empty() ? "" : " ").append(word); };
    add(Kinds[Kind]);
    add(ToWire(HumanFaction));
    // The prefix lets Read tell the opponent's faction from the player's own, which stands bare.
    add(std::string(Against).append(ToWire(AiFaction)));
    add(IonStorms ? "" : Calm);
    return words;
}

void Announce(const MatchRequest& request) {
    Log::Information("OV Match", "New match: " + request.ToWords() + " (rules " + std::string(RulesVersion) +
                                     ", tables " + ContentRevision().substr(0, 8) + ")");
}

MatchSetup SetupOf(const MatchRequest& request) {
    MatchSetup setup{.Roster = {{HumanOwner, 1, ActorNamespace::Human, true, request.HumanFaction},
                                {AiOwner, 2, ActorNamespace::Ai, true, request.AiFaction}},
                     .Kind = request.Kind};
    MatchOptions& options = setup.Options;
    options.AiDifficulty = request.Difficulty;
    options.Seed = request.Seed;
    options.AiFactory = ComputerCommanders();
    options.ScriptedSandboxOpponent = true;
    options.IonStorms = request.IonStorms;
    return setup;
}

std::unique_ptr<LocalMatch> CreateMatch(const MatchRequest& request) {
    Announce(request);
    MatchSetup setup = SetupOf(request);
    // This can run up to four times, also when building the match throws: seed 7 tries map numbers
    // 7 to 10. Each try replaces the blueprint in the same setup, whose Options.Seed stays 7.
    return OnNewMap(request.Biome, static_cast<std::uint32_t>(request.Seed),
                    [&](std::shared_ptr<const MapBlueprint> map) {
                        setup.Blueprint = std::move(map);
                        return std::make_unique<LocalMatch>(setup);
                    });
}

}  // namespace Ordovan::Hosting
