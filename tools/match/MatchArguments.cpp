/*
 * Turns the typed words into one checked MatchArguments. A single loop reads them in order, each
 * option drawing its value from the word after it, and a word that is no option goes to the match
 * request's own reader. The checks that span several words come after the loop, so options may
 * stand in any order. Each failure leaves as an ArgumentError, and no half-filled result gets out.
 */
#include "MatchArguments.h"

#include <string_view>

#include "Base/CommandLine.h"
#include "Base/Errors.h"
#include "Base/Text.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/GameDefinition.h"

namespace Ordovan::Tools {
namespace {

// Both bounds count as allowed. Text that is no number and a number out of range get the same
// message, which names the option.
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

// Copies the plan out of the shared table. For an unknown name the message lists the names from
// that same table, so a new plan shows up without a change here.
RushPlan ParseRush(std::string_view text) {
    if (const RushPlan* plan = Rusher::TryFind(text)) {
        return *plan;
    }
    std::string names;
    for (const RushPlan& plan : Rusher::Plans()) {
        names.append(names.empty() ? "" : ", ").append(plan.Name);
    }
    throw ArgumentError("--rush is one of " + names + ".");
}

}  // namespace

MatchArguments MatchArguments::Parse(std::span<const char* const> words) {
    MatchArguments result;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        // Moves the loop's own index on, so the value is not read again as a word. When the option
        // is the last word, as in a lone "--seed", it throws before anything is read past the end.
        const auto value = [&]() -> std::string_view {
            if (++i == words.size()) {
                throw ArgumentError(std::string(word) + " needs a value.");
            }
            return words[i];
        };
        if (word == "--biome") {
            result.Match.Biome = value();
        } else if (word == "--seed") {
            // Read as unsigned and then cast, so the upper half becomes negative: 4294967295 is
            // stored as -1. Zero is refused because it marks a missing seed below.
            result.Match.Seed = static_cast<std::int32_t>(ParseWithin(word, value(), 1u, 4'294'967'295u));
        } else if (word == "--kind") {
            result.Match.Kind = ParseKind(value());
        } else if (word == "--opponents") {
            result.Opponents = ParseWithin(word, value(), 1, 3);
        } else if (word == "--difficulty") {
            result.Match.Difficulty = value();
        } else if (word == "--first") {
            result.First = value();
        } else if (word == "--commanders-only") {
            result.CommandersOnly = true;
        } else if (word == "--minutes") {
            result.Minutes = ParseWithin(word, value(), 0.01, 1440.0);
        } else if (word == "--beginner") {
            result.Beginner = true;
        } else if (word == "--rush") {
            result.Rush = ParseRush(value());
        } else if (word == "--side") {
            result.Side = ParseWithin(word, value(), 1, 2);
        } else if (word == "--fixed-map") {
            result.Match.Biome = "temperate";
            result.FixedMap = true;
        } else if (word == "--map-only") {
            result.MapOnly = true;
        } else if (word == "--repeatable") {
            // Tried last, after all the options above.
            result.Repeatable = true;
        } else if (!result.Match.Read(word)) {
            throw ArgumentError("Unknown word " + std::string(word) + ".");
        }
    }
    const Hosting::MatchRequest& match = result.Match;
    if (!BiomeDefinitions::TryGet(match.Biome)) {
        throw ArgumentError("A biome is missing, such as temperate.");
    }
    if (match.Seed == 0) {
        throw ArgumentError("A seed is missing, such as 12.");
    }
    // The three flags add up as 0 or 1 each, so a sum of 2 means two players for one seat.
    if (result.Beginner + result.CommandersOnly + result.Rush.has_value() > 1) {
        throw ArgumentError("Only one of --beginner, --rush and --commanders-only can play the first seat.");
    }
    if (result.CommandersOnly && !Match::IsContest(match.Kind)) {
        throw ArgumentError("Lessons and sandboxes are for a human.");
    }
    // Must come before the handicap check, which would otherwise look up an empty name.
    if (result.First.empty()) {
        result.First = match.Difficulty;
    }
    if (!GameDefinition::Default.TryHandicap(match.Difficulty) || !GameDefinition::Default.TryHandicap(result.First)) {
        throw ArgumentError("--difficulty and --first are easy, normal or hard.");
    }
    return result;
}

}  // namespace Ordovan::Tools
