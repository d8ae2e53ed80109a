#include "Commanders/Mind/AiPersonality.h"

#include "Base/Enums.h"

namespace Ordovan::Commanders {

AiDifficulty ParseAiDifficulty(std::string_view text) {
    return text == "easy" ? AiDifficulty::Easy : text == "hard" ? AiDifficulty::Hard : AiDifficulty::Normal;
}

/// More than a match holds.
constexpr int Unlimited = 1'000'000;

const CommanderHabits& HabitsOf(AiDifficulty difficulty, MatchKind kind) {
    using Table = EnumTable<AiDifficulty, CommanderHabits>;
    // clang-format off
    // FirstRaidAt, RaidSize, FirstAttackAt, DeparturePause, DefencePause, GuardBeforeSaving, Guard, GuardSeconds,
    // FirstTowers, FirstAirTowers, LargestArmy, MostRefineries, MostDerricks, MostDefences, RepairedBelow,
    // LargestWave, AttackSeconds
    static constexpr Table normal{{
        {720, 0, 720, 150, 14, 4, 2, Unlimited, 0, 0, 4, 1, 1, 1, 0, 2, 40},
        {240, 3, 400, 90,  3, 2, 12, 60, 3, 0, Unlimited, Unlimited, Unlimited, Unlimited, 0.7, 6, Unlimited},
        { 90, 3, 150, 25,  3, 0, 14, 40, 3, 0, Unlimited, Unlimited, Unlimited, Unlimited, 0.85, Unlimited, Unlimited},
    }};
    static constexpr Table blitz{{
        {210, 0, 210,  75, 14, 4, 4, Unlimited, 0, 0, 5, 1, 1, 2, 0.3, 3, 30},
        {150, 3, 270, 45,  3, 2, 20, 60, 4, 4, Unlimited, Unlimited, Unlimited, Unlimited, 0.7, Unlimited, Unlimited},
        { 90, 3, 150, 25,  3, 0, 12, 40, 3, 4, Unlimited, Unlimited, Unlimited, Unlimited, 0.85, Unlimited, Unlimited},
    }};
    // clang-format on
    return (kind == MatchKind::Blitz ? blitz : normal)[difficulty];
}

const CommanderHabits& LastHabits() {
    static constexpr CommanderHabits habits{.FirstRaidAt = 0,
                                            .RaidSize = 0,
                                            .FirstAttackAt = 0,
                                            .DeparturePause = 25,
                                            .DefencePause = 3,
                                            .GuardBeforeSaving = 0,
                                            .Guard = 0,
                                            .GuardSeconds = Unlimited,
                                            .FirstTowers = 0,
                                            .FirstAirTowers = 0,
                                            .LargestArmy = Unlimited,
                                            .MostRefineries = Unlimited,
                                            .MostDerricks = Unlimited,
                                            .MostDefences = 0,
                                            .RepairedBelow = 0,
                                            .LargestWave = CoreLimits::MaxSelection,
                                            .AttackSeconds = Unlimited,
                                            .SmallestWave = 15};
    return habits;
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
