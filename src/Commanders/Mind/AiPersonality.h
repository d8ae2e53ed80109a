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
    /// While fewer can fight, soldiers come before everything else.
    int Guard;
    /// After so long, the guard needs one more.
    double GuardSeconds;
    /// So many stand before anything expensive is built.
    int FirstTowers;
    /// The same for those against aircraft, which are expected before one is seen unless this is 0.
    int FirstAirTowers;
    /// With so many units, it trains no more. Whoever learns the game must be able to catch up.
    int LargestArmy;
    int MostRefineries;
    /// It leaves the other derricks to the enemy.
    int MostDerricks;
    /// Towers and bunkers.
    int MostDefences;
    /// What has less than this share of its health is repaired.
    double RepairedBelow;
    /// No more go to one attack.
    int LargestWave;
    /// So long an attack lasts; whoever is left goes home then.
    double AttackSeconds;
    /// No fewer set out, whatever the personality.
    int SmallestWave = 0;
};

/// In a Blitz, there are more credits for everything, and an attack comes sooner: bombers after a minute.
const CommanderHabits& HabitsOf(AiDifficulty difficulty, MatchKind kind);
/// Everybody's in a battle of computers that has lasted too long: all go to attack, and nothing is repaired or defended
/// anew, so that it ends.
const CommanderHabits& LastHabits();

namespace AiPersonalityProfile {

/// Drawn by lot: each personality is as likely as the others.
AiPersonality FromSeed(std::int32_t seed);

/// So many units make an attack.
int AttackThreshold(AiPersonality personality, AiDifficulty difficulty);

}  // namespace AiPersonalityProfile

}  // namespace Ordovan::Commanders
