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

/// More than a match holds.
constexpr int Unlimited = 1'000'000;

/// How a commander goes about things: as written here on normal difficulty. Times are seconds, counted from the start
/// of the match.
struct CommanderHabits {
    /// From then on, a few units harass the enemy now and then, until the first attack.
    double FirstRaidAt = 240;
    int RaidSize = 3;
    double FirstAttackAt = 400;
    /// Between two groups that set out.
    double DeparturePause = 180;
    /// No more go to one attack.
    int LargestWave = 4;
    /// No fewer set out, whatever the personality.
    int SmallestWave = 0;
    /// So long it looks at what its enemies build, and trains whoever beats them.
    double WatchesUntil = 400;
    /// From then on, whoever guards the yard with less is attacked at once, in credits. By then, everybody who plays
    /// for the first time has somebody.
    double OverrunsFrom = 240;
    double OverrunsBelow = 700;
    /// So much strength stays at home, in credits.
    double HomeGuard = 0;
    /// The same for what an enemy may have hidden, as a share of it: an army may wait beside the way until nobody is at
    /// home.
    double GuardForUnseen = 0;
    /// Its superweapons wait so long for an army that comes near, which they reach within seconds.
    double KeepsStrikesUntil = 720;
    /// Whether they fall on armies that wait at home, too.
    bool StrikesArmies = false;
    /// So long an attack lasts; whoever is left goes home then.
    double AttackSeconds = Unlimited;

    /// Between two orders to those who defend the base.
    double DefencePause = 3;
    /// For so long, it builds only what a guard needs.
    double OpeningSeconds = 70;
    /// While fewer can fight, soldiers come before everything else.
    int Guard = 12;
    /// After so long, the guard needs one more: ten tanks may come after four minutes. If it grew faster, nothing would
    /// be left for towers against aircraft.
    double GuardSeconds = 30;
    /// So many barracks train it.
    int GuardBarracks = 1;
    /// With fewer units, credits are spent as they come, and not saved for something better.
    int GuardBeforeSaving = 2;
    /// So many stand before anything expensive is built.
    int FirstTowers = 3;
    /// The same for those against aircraft.
    int FirstAirTowers = 0;
    /// From then on, aircraft are expected even if nobody has seen one or its airfield. Scouts are often stopped.
    double AircraftAt = 120;
    /// Credits that are always in hand, for soldiers and repairs once an attack comes.
    double Savings = 0;
    /// What has less than this share of its health is repaired.
    double RepairedBelow = 0.7;

    /// With so many units, it trains no more. Whoever learns the game must be able to catch up.
    int LargestArmy = Unlimited;
    /// With more, it would outgrow whoever builds up patiently.
    int MostRefineries = 1;
    /// So many it wants once the opening is over.
    int Harvesters = 3;
    /// It leaves the other derricks to the enemy.
    int MostDerricks = Unlimited;
    /// Towers and bunkers.
    int MostDefences = Unlimited;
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
