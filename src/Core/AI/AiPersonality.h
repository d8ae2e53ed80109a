#pragma once

// What makes one computer commander play unlike another.

#include <cstdint>
#include <string_view>

namespace Ordovan::Core {

enum class AiPersonality : std::int32_t { Balanced, Rush, Turtle, Economy };

enum class AiDifficulty { Easy, Normal, Hard };

/// "easy" and "hard"; anything else is normal.
AiDifficulty ParseAiDifficulty(std::string_view text);

namespace AiPersonalityProfile {

/// Drawn by lot: each personality is as likely as the others.
AiPersonality FromSeed(std::int32_t seed);

/// How many units go to attack together.
int AttackThreshold(AiPersonality personality, AiDifficulty difficulty);

}  // namespace AiPersonalityProfile

}  // namespace Ordovan::Core
