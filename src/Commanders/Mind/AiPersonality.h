#pragma once

// What makes one computer commander play unlike another.

#include <cstdint>
#include <string_view>

#include "Rules/Computers/HostAiDriver.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

enum class AiDifficulty { Easy, Normal, Hard };
constexpr AiDifficulty LastOf(AiDifficulty) {
    return AiDifficulty::Hard;
}

/// "easy" and "hard"; anything else is normal.
AiDifficulty ParseAiDifficulty(std::string_view text);

/// How a commander of one difficulty goes about things. Times are seconds, counted from the start of the match.
struct CommanderHabits {
    /// From then on, a few units harass the enemy now and then, until the first attack.
    double FirstRaidAt;
    int RaidSize;
    double FirstAttackAt;
    /// Between two groups that set out.
    double DeparturePause;
    /// Between two orders to those who defend the base.
    double DefencePause;
    /// With fewer units, credits are spent as they come, and not saved for something better.
    int GuardBeforeSaving;
    /// With so many units, it trains no more. Whoever learns the game must be able to catch up.
    int LargestArmy;
    int MostRefineries;
    /// It leaves the other derricks to the enemy.
    int MostDerricks;
    /// Towers and bunkers.
    int MostDefences;
    /// No more go to one attack.
    int LargestWave;
    /// So long an attack lasts; whoever is left goes home then.
    double AttackSeconds;
};

/// A Blitz is over before an easy commander would otherwise set out.
const CommanderHabits& HabitsOf(AiDifficulty difficulty, MatchKind kind);

namespace AiPersonalityProfile {

/// Drawn by lot: each personality is as likely as the others.
AiPersonality FromSeed(std::int32_t seed);

/// So many units make an attack.
int AttackThreshold(AiPersonality personality, AiDifficulty difficulty);

}  // namespace AiPersonalityProfile

}  // namespace Ordovan::Commanders
