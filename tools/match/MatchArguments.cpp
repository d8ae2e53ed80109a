#include "MatchArguments.h"

#include <string_view>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/GameDefinition.h"

namespace Ordovan::Tools {
namespace {

template <typename Number>
Number ParseWithin(std::string_view word, std::string_view text, Number low, Number high) {
    const auto number = ParseNumber<Number>(text);
    if (!number || *number < low || *number > high) {
        throw ArgumentError(std::string(word) + " needs a number from " + ToText(low) + " to " + ToText(high) + ".");
    }
    return *number;
}

Match::MatchKind ParseKind(std::string_view text) {
    if (text == "normal") {
        return Match::MatchKind::Normal;
    }
    if (text == "blitz") {
        return Match::MatchKind::Blitz;
    }
    throw ArgumentError("--kind is normal or blitz.");
}

}  // namespace

MatchArguments MatchArguments::Parse(std::span<const char* const> words) {
    MatchArguments result;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        const auto value = [&]() -> std::string_view {
            if (++i == words.size()) {
                throw ArgumentError(std::string(word) + " needs a value.");
            }
            return words[i];
        };
        if (word == "--biome") {
            result.Biome = value();
        } else if (word == "--seed") {
            result.Seed = ParseWithin<std::uint32_t>(word, value(), 1, 4'294'967'295u);
        } else if (word == "--kind") {
            result.Kind = ParseKind(value());
        } else if (word == "--opponents") {
            result.Opponents = ParseWithin(word, value(), 1, 3);
        } else if (word == "--difficulty") {
            result.Difficulty = value();
        } else if (word == "--first") {
            result.First = value();
        } else if (word == "--commanders-only") {
            result.CommandersOnly = true;
        } else if (word == "--minutes") {
            result.Minutes = ParseWithin(word, value(), 0.01, 1440.0);
        } else if (word == "--beginner") {
            result.Beginner = true;
        } else if (word == "--side") {
            result.Side = ParseWithin(word, value(), 1, 2);
        } else if (word == "--fixed-map") {
            result.Biome = "temperate";
            result.FixedMap = true;
        } else if (word == "--map-only") {
            result.MapOnly = true;
        } else if (word == "--repeatable") {
            result.Repeatable = true;
        } else {
            throw ArgumentError("Unknown word " + std::string(word) + ".");
        }
    }
    if (!BiomeDefinitions::TryGet(result.Biome)) {
        throw ArgumentError("--biome must name a biome, such as temperate.");
    }
    if (result.Seed == 0) {
        throw ArgumentError("--seed is missing.");
    }
    if (result.Beginner && result.CommandersOnly) {
        throw ArgumentError("--beginner is a human; --commanders-only leaves no room for one.");
    }
    if (result.First.empty()) {
        result.First = result.Difficulty;
    }
    if (!GameDefinition::Default.TryHandicap(result.Difficulty) || !GameDefinition::Default.TryHandicap(result.First)) {
        throw ArgumentError("--difficulty and --first are easy, normal or hard.");
    }
    return result;
}

}  // namespace Ordovan::Tools
