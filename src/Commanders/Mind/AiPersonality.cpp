#include "Commanders/Mind/AiPersonality.h"

#include "Base/Enums.h"

namespace Ordovan::Commanders {

AiDifficulty ParseAiDifficulty(std::string_view text) {
    return text == "easy" ? AiDifficulty::Easy : text == "hard" ? AiDifficulty::Hard : AiDifficulty::Normal;
}

const CommanderHabits& HabitsOf(AiDifficulty difficulty, MatchKind kind) {
    using Table = EnumTable<AiDifficulty, CommanderHabits>;
    // clang-format off
    static constexpr Table normal{{
        // Easy
        {.FirstRaidAt = 720, .RaidSize = 0, .FirstAttackAt = 720, .DeparturePause = 150,
         .LargestWave = 2, .WatchesUntil = 0, .AttackSeconds = 40,
         .DefencePause = 14, .OpeningSeconds = 0, .Guard = 2, .GuardSeconds = Unlimited, .GuardBeforeSaving = 4,
         .FirstTowers = 0, .AircraftAt = Unlimited, .RepairedBelow = 0,
         .LargestArmy = 4, .Harvesters = 2, .MostDerricks = 1, .MostDefences = 1},
        // Normal
        {},
        // Hard
        {.FirstRaidAt = 90, .FirstAttackAt = 150, .DeparturePause = 25, .LargestWave = Unlimited,
         .WatchesUntil = 600, .OverrunsFrom = 80, .OverrunsBelow = Unlimited, .HomeGuard = 2500,
         .KeepsStrikesUntil = 480, .StrikesArmies = true,
         .Guard = 14, .GuardBeforeSaving = 0, .RepairedBelow = 0.85, .MostRefineries = Unlimited,
         .Harvesters = 8},
    }};
    static constexpr Table blitz{{
        // Easy
        {.FirstRaidAt = 210, .RaidSize = 0, .FirstAttackAt = 210, .DeparturePause = 75,
         .LargestWave = 3, .WatchesUntil = 0, .AttackSeconds = 30,
         .DefencePause = 14, .OpeningSeconds = 0, .Guard = 4, .GuardSeconds = Unlimited, .GuardBeforeSaving = 4,
         .FirstTowers = 0, .AircraftAt = Unlimited, .RepairedBelow = 0.3,
         .LargestArmy = 5, .Harvesters = 2, .MostDerricks = 1, .MostDefences = 2},
        // Normal
        {.FirstRaidAt = 150, .FirstAttackAt = 270, .DeparturePause = 45, .LargestWave = Unlimited,
         .GuardForUnseen = 1, .KeepsStrikesUntil = 300, .OpeningSeconds = 0, .Guard = 20, .GuardSeconds = 60, .GuardBarracks = 4,
         .FirstTowers = 4, .FirstAirTowers = 4, .AircraftAt = 0, .Savings = 1500, .MostRefineries = Unlimited,
         .Harvesters = 5},
        // Hard
        {.FirstRaidAt = 90, .FirstAttackAt = 150, .DeparturePause = 25, .LargestWave = Unlimited,
         .WatchesUntil = Unlimited, .OverrunsFrom = 120, .OverrunsBelow = Unlimited, .HomeGuard = 2500,
         .GuardForUnseen = 2, .KeepsStrikesUntil = 300, .StrikesArmies = true,
         .OpeningSeconds = 0, .Guard = 26, .GuardSeconds = 40, .GuardBarracks = 4, .GuardBeforeSaving = 0,
         .FirstAirTowers = 4, .AircraftAt = 0, .Savings = 1500, .RepairedBelow = 0.85, .MostRefineries = Unlimited,
         .Harvesters = 10},
    }};
    // clang-format on
    return (kind == MatchKind::Blitz ? blitz : normal)[difficulty];
}

const CommanderHabits& LastHabits() {
    static constexpr CommanderHabits habits{.FirstRaidAt = 0,
                                            .RaidSize = 0,
                                            .FirstAttackAt = 0,
                                            .DeparturePause = 25,
                                            .LargestWave = CoreLimits::MaxSelection,
                                            .SmallestWave = 15,
                                            .WatchesUntil = 0,
                                            .KeepsStrikesUntil = 0,
                                            .StrikesArmies = true,
                                            .OpeningSeconds = 0,
                                            .Guard = 0,
                                            .GuardSeconds = Unlimited,
                                            .GuardBeforeSaving = 0,
                                            .FirstTowers = 0,
                                            .RepairedBelow = 0,
                                            .MostDefences = 0};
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
