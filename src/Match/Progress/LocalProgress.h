#pragma once

// What stays of a player without an account: settings, experience and the bookkeeping of awards. The level follows from
// the experience. Whoever keeps it on disk is Platform/LocalStore.
//
//     std::int64_t xp = 0;
//     if (progress.Apply(*match.TryCreateAwardResult(today), xp) == LocalAwardStatus::Awarded) ShowReward(xp);

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "Match/Progress/LocalMatchResult.h"
#include "Match/Progress/OnlineRewardRules.h"

namespace Ordovan::Match {

struct LocalSettings {
    static constexpr int FullVolume = 1000;

    /// "en" or "ro".
    std::string Locale = "en";
    // Each up to FullVolume
    int MasterVolume = FullVolume;
    int MusicVolume = FullVolume;
    int VoiceVolume = FullVolume;
    int SfxVolume = FullVolume;
    int AmbientVolume = FullVolume;

    bool IsValid() const;
    /// From 0 (silent) to 1. What is no number counts as full.
    static int VolumeFromUnit(double share);
    bool operator==(const LocalSettings&) const = default;
};

/// Only matches that earned experience count. A draw is neither won nor lost.
struct LocalModeStats {
    std::int64_t Matches = 0;
    std::int64_t Wins = 0;
    std::int64_t Losses = 0;

    bool operator==(const LocalModeStats&) const = default;
};

enum class LocalAwardStatus : std::int32_t {
    Awarded,
    /// Too short, without the player's doing, or a kind of match that brings nothing.
    Ineligible,
    Unfinished,
    /// Counted before.
    Duplicate,
    /// Enough for one day.
    DailyLimit,
    /// The device's date has gone back.
    Clock,
    Overflow,
    Invalid
};
constexpr LocalAwardStatus LastOf(LocalAwardStatus) {
    return LocalAwardStatus::Invalid;
}

struct LocalProgress {
    static constexpr int AiDailyLimit = 8;
    static constexpr std::size_t MaxRecentAwards = 32;

    /// Rises with every change.
    std::int64_t Revision = 0;
    LocalSettings Settings{};
    std::int64_t TotalXp = 0;
    LocalModeStats Ai{};
    bool TrainingCompleted = false;
    std::int64_t AwardSerial = 0;
    /// The last matches that were rewarded, with the serial of their award.
    std::map<std::string, std::int64_t> RecentAwards{};
    /// Whole days since 1970-01-01.
    std::int64_t AiDailyDay = 0;
    std::int64_t AiDailyCount = 0;

    bool IsValid() const;
    int Level() const { return OnlineRewardRules::LevelForXp(TotalXp); }

    // Each answers whether anything has changed.

    bool Change(const LocalSettings& settings);
    bool CompleteTraining();
    /// `xp` is what was awarded; 0 unless the answer is Awarded.
    LocalAwardStatus Apply(const LocalMatchResult& result, std::int64_t& xp);

    bool operator==(const LocalProgress&) const = default;

private:
    LocalAwardStatus Judge(const LocalMatchResult& result) const;
    void RememberAward(const std::string& matchKey);
};

}  // namespace Ordovan::Match
