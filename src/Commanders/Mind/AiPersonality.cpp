#include "Commanders/Mind/AiPersonality.h"

#include <array>
#include <cstddef>

#include "Base/Enums.h"

namespace Ordovan::Commanders {

AiDifficulty ParseAiDifficulty(std::string_view text) {
    return text == "easy" ? AiDifficulty::Easy : text == "hard" ? AiDifficulty::Hard : AiDifficulty::Normal;
}

/// More than a match holds.
constexpr int Unlimited = 1'000'000;

const CommanderHabits& HabitsOf(AiDifficulty difficulty, MatchKind kind) {
    static constexpr std::array<CommanderHabits, 4> habits{{
        // clang-format off
        // FirstRaidAt, RaidSize, FirstAttackAt, DeparturePause, DefencePause, GuardBeforeSaving,
        // LargestArmy, MostRefineries, MostDerricks, MostDefences, LargestWave, AttackSeconds
        {720, 0, 720, 150, 14, 4, 5, 1, 1, 2, 3, 40},
        {150, 3, 240, 45,  8, 2, Unlimited, Unlimited, Unlimited, Unlimited, Unlimited, Unlimited},
        { 90, 3, 150, 25,  5, 20, Unlimited, Unlimited, Unlimited, Unlimited, Unlimited, Unlimited},
        // An easy Blitz
        {210, 0, 210,  75, 14, 4, 5, 1, 1, 2, 3, 30},
        // clang-format on
    }};
    if (kind == MatchKind::Blitz && difficulty == AiDifficulty::Easy) {
        return habits.back();
    }
    return habits[static_cast<std::size_t>(difficulty)];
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

}  // namespace AiPersonalityProfile

}  // namespace Ordovan::Commanders
