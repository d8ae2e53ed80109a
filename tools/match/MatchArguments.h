#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "Match/Entities/Roster.h"

namespace Ordovan::Tools {

/// What ordovan-match is told to do.
struct MatchArguments {
    std::string Biome;
    std::uint32_t Seed = 0;
    Match::MatchKind Kind = Match::MatchKind::Normal;
    int Opponents = 1;
    std::string Difficulty = "normal";
    bool CommandersOnly = false;
    /// How the first of two commanders plays, where they differ.
    std::string First;
    /// The human plays as after the lesson, instead of doing nothing.
    bool Beginner = false;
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
