#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "Hosting/Start/MatchRequest.h"
#include "Rusher.h"

namespace Ordovan::Tools {

/// What ordovan-match is told to do.
struct MatchArguments {
    Hosting::MatchRequest Match{.Seed = 0};
    int Opponents = 1;
    bool CommandersOnly = false;
    /// How the first of two commanders plays, where they differ.
    std::string First;
    /// The human plays as after the lesson, instead of doing nothing.
    bool Beginner = false;
    /// How the human wants to win cheaply, if at all.
    std::optional<RushPlan> Rush;
    /// The base site of the first player.
    int Side = 1;
    double Minutes = 30;
    bool MapOnly = false;
    /// Temperate, of always the same plan, in place of a generated one.
    bool FixedMap = false;
    bool Repeatable = false;

    /// Throws ArgumentError, with a message for whoever typed the words.
    static MatchArguments Parse(std::span<const char* const> words);
};

}  // namespace Ordovan::Tools
