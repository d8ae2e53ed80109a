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

/// How a commander of one difficulty goes about things. Pauses are seconds.
struct CommanderHabits {
    /// Between two orders to attack.
    double AttackPause;
    /// Between two orders to come home.
    double DefencePause;
    /// Fighters that it has before it builds a vehicle factory.
    int Guard;
    /// With so many units, it trains no more. Whoever learns the game must be able to catch up.
    int LargestArmy;
    int MostRefineries;
    /// It leaves the other derricks to the enemy.
    int MostDerricks;
};

const CommanderHabits& HabitsOf(AiDifficulty difficulty);

namespace AiPersonalityProfile {

/// Drawn by lot: each personality is as likely as the others.
AiPersonality FromSeed(std::int32_t seed);

/// So many units make an attack.
int AttackThreshold(AiPersonality personality, AiDifficulty difficulty);

/// Seconds from the start of the match. So long, others can build up, however many units there are.
double FirstAttackAt(AiPersonality personality, AiDifficulty difficulty, MatchKind kind);

}  // namespace AiPersonalityProfile

}  // namespace Ordovan::Commanders
