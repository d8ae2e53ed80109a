#include "Commanders/Mind/AiPersonality.h"

#include "Base/Enums.h"

namespace Ordovan::Commanders {

AiDifficulty ParseAiDifficulty(std::string_view text) {
    return text == "easy" ? AiDifficulty::Easy : text == "hard" ? AiDifficulty::Hard : AiDifficulty::Normal;
}

const CommanderHabits& HabitsOf(AiDifficulty difficulty) {
    /// More than a match holds.
    constexpr int unlimited = 1'000'000;
    static constexpr EnumTable<AiDifficulty, CommanderHabits> habits{{
        // AttackPause, DefencePause, Guard, LargestArmy, MostRefineries, MostDerricks
        {45, 14, 0, 5, 1, 1},
        {25, 8, 15, unlimited, unlimited, unlimited},
        {15, 5, 20, unlimited, unlimited, unlimited},
    }};
    return habits[difficulty];
}

namespace AiPersonalityProfile {

AiPersonality FromSeed(std::int32_t seed) {
    return static_cast<AiPersonality>((seed >> 7) & 3);
}

int AttackThreshold(AiPersonality personality, AiDifficulty difficulty) {
    constexpr EnumTable<AiPersonality, EnumTable<AiDifficulty, int>> thresholds{
        {{{4, 7, 10}}, {{3, 4, 6}}, {{8, 12, 14}}, {{6, 9, 11}}}};
    return thresholds[personality][difficulty];
}

double FirstAttackAt(AiPersonality personality, AiDifficulty difficulty, MatchKind kind) {
    using Times = EnumTable<AiPersonality, EnumTable<AiDifficulty, double>>;
    constexpr Times times{{{{720, 240, 150}}, {{720, 170, 105}}, {{720, 385, 240}}, {{720, 325, 200}}}};
    // Otherwise, it would be over before some arrive.
    constexpr Times blitzTimes{{{{210, 240, 150}}, {{210, 170, 105}}, {{210, 300, 240}}, {{210, 270, 200}}}};
    return (kind == MatchKind::Blitz ? blitzTimes : times)[personality][difficulty];
}

}  // namespace AiPersonalityProfile

}  // namespace Ordovan::Commanders
