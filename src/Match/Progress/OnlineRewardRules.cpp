/*
 * Judges what an online match is worth and translates between experience and levels. Evaluate asks
 * Judge for a reason and gives experience, a win or a loss only when that is Eligible. LevelForXp
 * climbs the thresholds that XpForLevel computes. Nothing is kept between calls: the last rewarded
 * day and its count come in with the facts.
 */
#include "Match/Progress/OnlineRewardRules.h"

#include <cmath>

#include "Base/Errors.h"
#include "Base/Numbers.h"

namespace Ordovan::Match::OnlineRewardRules {
namespace {

/// A match must last so long to be worth anything.
constexpr double LeastSeconds = 60;

bool IsCount(std::int64_t value) {
    return value >= 0 && value <= MaxExactInteger;
}

// A daily count equal to the limit is still plausible and leads to DailyLimit; a higher one is
// Invalid. Judge relies on this when it compares with ==.
bool IsPlausible(const OnlineMatchFacts& match) {
    return std::isfinite(match.ElapsedSeconds) && match.ElapsedSeconds >= 0 && IsCount(match.AcceptedActions) &&
           IsCount(match.UtcDay) && IsCount(match.PreviousAiDay) && match.AiDailyCount >= 0 &&
           match.AiDailyCount <= AiDailyLimit;
}

OnlineRewardReason Judge(const OnlineMatchFacts& match) {
    if (!IsPlausible(match)) {
        return OnlineRewardReason::Invalid;
    }
    if (!match.AuthoritativeOnline || match.Kind != MatchKind::Normal) {
        return OnlineRewardReason::OfflineOrUnsupportedMode;
    }
    if (match.Mode == OnlineRewardMode::Pvp && !match.PvpEnabled) {
        return OnlineRewardReason::PvpDisabled;
    }
    if (match.AcceptedActions == 0) {
        return OnlineRewardReason::NoAction;
    }
    if (match.ElapsedSeconds < (match.Outcome == OnlineRewardOutcome::Forfeit ? LeastSecondsOfForfeit : LeastSeconds)) {
        return OnlineRewardReason::TooShort;
    }
    // Only matches against computers are bound to the day; a Pvp match passes whatever the date.
    if (match.Mode == OnlineRewardMode::CoopAi && match.UtcDay < match.PreviousAiDay) {
        return OnlineRewardReason::ClockMovedBackwards;
    }
    if (match.Mode == OnlineRewardMode::CoopAi && match.UtcDay == match.PreviousAiDay &&
        match.AiDailyCount == AiDailyLimit) {
        return OnlineRewardReason::DailyLimit;
    }
    return OnlineRewardReason::Eligible;
}

}  // namespace

OnlineRewardDecision Evaluate(const OnlineMatchFacts& match) {
    const OnlineRewardReason reason = Judge(match);
    if (reason != OnlineRewardReason::Eligible) {
        return {.Reason = reason};
    }
    switch (match.Outcome) {
        case OnlineRewardOutcome::Win:
            return {.Reason = reason, .Xp = 40, .Wins = 1};
        case OnlineRewardOutcome::Loss:
            return {.Reason = reason, .Xp = 30, .Losses = 1};
        case OnlineRewardOutcome::Draw:
            return {.Reason = reason, .Xp = 30};
        case OnlineRewardOutcome::Forfeit:
            return {.Reason = reason, .Xp = 10, .Losses = 1};
    }
    // Reached only by an outcome outside the enumeration; the default reason is Invalid.
    return {};
}

std::int64_t XpForLevel(int level) {
    if (level < 1 || level > MaxLevel) {
        throw ArgumentRangeError("level");
    }
    const std::int64_t steps = level - 1;
    // Each level costs 50 more than the one before: level 2 begins at 100, level 3 at 250, level 4
    // at 450 and level 100 at 252450.
    return steps * (25 * steps + 75);
}

int LevelForXp(std::int64_t totalXp) {
    if (!IsCount(totalXp)) {
        return 1;
    }
    int level = 1;
    // The bound is tested first, since XpForLevel throws above MaxLevel. 249 gives level 2, 250
    // gives level 3.
    while (level < MaxLevel && totalXp >= XpForLevel(level + 1)) {
        ++level;
    }
    return level;
}

}  // namespace Ordovan::Match::OnlineRewardRules
