/*
 * Keeps settings, experience and the bookkeeping of awards consistent while they change. Apply
 * first lets Judge decide, which changes nothing itself, and then writes only when the answer is
 * Awarded or Clock. Judge also makes sure beforehand that the counters have room, so Apply can add
 * without further checks. RememberAward gives each rewarded match the next serial, by which Judge
 * knows it again and the oldest entry is found once the list is full.
 */
#include "Match/Progress/LocalProgress.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

#include "Base/Enums.h"
#include "Base/Numbers.h"

namespace Ordovan::Match {

namespace {

constexpr std::size_t MaxMatchKeyLength = 64;
constexpr double LeastSeconds = 60;
/// Win, loss, draw, forfeit.
constexpr EnumTable<LocalAwardOutcome, std::int64_t> BaseXp{{40, 30, 30, 10}};

bool IsSafe(std::int64_t value) {
    return value >= 0 && value <= MaxExactInteger;
}

// Compares by ranges of characters instead of asking the C library, so the locale has no say in
// what a letter is.
bool IsMatchKey(std::string_view key) {
    return !key.empty() && key.size() <= MaxMatchKeyLength && std::ranges::all_of(key, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
               std::string_view("-.:_").find(c) != std::string_view::npos;
    });
}

// Any other text, the empty one too, counts as normal. A hard match that is lost brings 30 * 3 =
// 90.
std::int64_t MultiplierFor(std::string_view difficulty) {
    return difficulty == "easy" ? 1 : difficulty == "hard" ? 3 : 2;
}

}  // namespace

bool LocalSettings::IsValid() const {
    const auto volumes = {MasterVolume, MusicVolume, VoiceVolume, SfxVolume, AmbientVolume};
    return (Locale == "en" || Locale == "ro") &&
           std::ranges::all_of(volumes, [](int volume) { return volume >= 0 && volume <= FullVolume; });
}

int LocalSettings::VolumeFromUnit(double share) {
    // NaN has to go first: clamp would let it through, and it has no value as an int. 0.4567 gives
    // 457, 1.7 gives 1000.
    return std::isnan(share) ? FullVolume : static_cast<int>(std::round(std::clamp(share, 0.0, 1.0) * FullVolume));
}

bool LocalProgress::IsValid() const {
    const auto numbers = {Revision, TotalXp, AwardSerial, AiDailyDay, AiDailyCount, Ai.Matches, Ai.Wins, Ai.Losses};
    std::set<std::int64_t> serials;
    for (const auto& [key, serial] : RecentAwards) {
        // Serials must differ and lie within what AwardSerial has handed out, or the next award
        // could repeat one and the oldest entry would be unclear.
        if (!IsMatchKey(key) || serial < 1 || serial > AwardSerial || !serials.insert(serial).second) {
            return false;
        }
    }
    // What is neither won nor lost is a draw: 10 matches with 4 wins allow at most 6 losses.
    return Settings.IsValid() && std::ranges::all_of(numbers, IsSafe) && Ai.Wins <= Ai.Matches &&
           Ai.Losses <= Ai.Matches - Ai.Wins && RecentAwards.size() <= MaxRecentAwards;
}

bool LocalProgress::Change(const LocalSettings& settings) {
    // All refusals come before the first write. A Revision at its limit could not rise without
    // making the record invalid.
    if (settings == Settings || !settings.IsValid() || Revision >= MaxExactInteger) {
        return false;
    }
    Settings = settings;
    ++Revision;
    return true;
}

bool LocalProgress::CompleteTraining() {
    if (TrainingCompleted || Revision >= MaxExactInteger) {
        return false;
    }
    TrainingCompleted = true;
    ++Revision;
    return true;
}

// The first check that fails gives the answer, so their order matters: a match that is too short
// or was counted before must not get as far as Clock, for which Apply uses up a day.
LocalAwardStatus LocalProgress::Judge(const LocalMatchResult& result) const {
    const bool forfeited = result.Outcome == LocalAwardOutcome::Forfeit;
    if (!IsMatchKey(result.MatchKey) || !IsSafe(result.UtcDay) || !std::isfinite(result.ElapsedSeconds)) {
        return LocalAwardStatus::Invalid;
    }
    // A forfeit after 90 seconds is Ineligible, while a loss after 90 seconds may count.
    if (!IsContest(result.Kind) || !result.Acted ||
        result.ElapsedSeconds < (forfeited ? OnlineRewardRules::LeastSecondsOfForfeit : LeastSeconds)) {
        return LocalAwardStatus::Ineligible;
    }
    if (!forfeited && !result.Ended) {
        return LocalAwardStatus::Unfinished;
    }
    if (RecentAwards.contains(result.MatchKey)) {
        return LocalAwardStatus::Duplicate;
    }
    if (result.UtcDay < AiDailyDay) {
        return LocalAwardStatus::Clock;
    }
    // On a later day the old count doesn't matter: Apply starts again at 1.
    if (result.UtcDay == AiDailyDay && AiDailyCount >= AiDailyLimit) {
        return LocalAwardStatus::DailyLimit;
    }
    // Reckons with the largest award there is, 3 * 40 = 120, so the answer holds for every outcome
    // and difficulty.
    const std::int64_t highest =
        std::max({TotalXp + 3 * BaseXp[LocalAwardOutcome::Win], AwardSerial + 1, Ai.Matches + 1, Revision + 1});
    return highest > MaxExactInteger ? LocalAwardStatus::Overflow : LocalAwardStatus::Awarded;
}

LocalAwardStatus LocalProgress::Apply(const LocalMatchResult& result, std::int64_t& xp) {
    xp = 0;
    const LocalAwardStatus status = Judge(result);
    if (status == LocalAwardStatus::Clock) {
        // The date was wrong then or is now. That day counts as used up, and the next one brings awards again: else one
        // award from the far future would be the last.
        AiDailyDay = result.UtcDay;
        // With day 20500 stored, a result of day 20000 leaves day 20000 with a count of 8: another
        // match of that day gets DailyLimit, one of day 20001 can be awarded.
        AiDailyCount = AiDailyLimit;
        Revision = NextCounter(Revision);
    }
    if (status != LocalAwardStatus::Awarded) {
        return status;
    }
    xp = BaseXp[result.Outcome] * MultiplierFor(result.Difficulty);
    TotalXp += xp;
    ++Revision;
    ++Ai.Matches;
    Ai.Wins += result.Outcome == LocalAwardOutcome::Win;
    Ai.Losses += result.Outcome == LocalAwardOutcome::Loss || result.Outcome == LocalAwardOutcome::Forfeit;
    // Needs the day of the award before, so it must run before AiDailyDay is overwritten.
    AiDailyCount = result.UtcDay == AiDailyDay ? AiDailyCount + 1 : 1;
    AiDailyDay = result.UtcDay;
    RememberAward(result.MatchKey);
    return status;
}

void LocalProgress::RememberAward(const std::string& matchKey) {
    RecentAwards[matchKey] = ++AwardSerial;
    // One entry is added at a time, so erasing one is enough. The new entry has the highest serial
    // and stays.
    if (RecentAwards.size() > MaxRecentAwards) {
        RecentAwards.erase(std::ranges::min_element(RecentAwards, {}, [](const auto& award) { return award.second; }));
    }
}

}  // namespace Ordovan::Match
