#pragma once

// What an online match is worth to a commander: experience, and a win or a loss. And which level the experience makes.

#include <cstdint>

#include "Match/Commands/Commands.h"

namespace Ordovan::Match {

enum class OnlineRewardMode : std::int32_t { Pvp, CoopAi };
enum class OnlineRewardOutcome : std::int32_t { Win, Loss, Draw, Forfeit };

enum class OnlineRewardReason : std::int32_t {
    Invalid,
    Eligible,
    OfflineOrUnsupportedMode,
    PvpDisabled,
    NoAction,
    TooShort,
    DailyLimit,
    ClockMovedBackwards
};

/// Nothing but the reason unless it is Eligible.
struct OnlineRewardDecision {
    OnlineRewardReason Reason = OnlineRewardReason::Invalid;
    int Xp = 0;
    int Wins = 0;
    int Losses = 0;

    bool operator==(const OnlineRewardDecision&) const = default;
};

/// A finished match as the server saw it. Days are whole days of UTC since 1970-01-01.
struct OnlineMatchFacts {
    /// The server ran the match itself.
    bool AuthoritativeOnline = false;
    MatchKind Kind{};
    OnlineRewardMode Mode{};
    OnlineRewardOutcome Outcome{};
    double ElapsedSeconds = 0;
    /// Accepted commands for which CountsAsAction is true.
    std::int64_t AcceptedActions = 0;
    std::int64_t UtcDay = 0;
    /// The day of the last rewarded match against computers, and how many there were on it.
    std::int64_t PreviousAiDay = 0;
    int AiDailyCount = 0;
    bool PvpEnabled = false;
};

namespace OnlineRewardRules {

inline constexpr int MaxLevel = 100;
/// Rewarded matches against computers a day.
inline constexpr int AiDailyLimit = 8;
/// Whoever gives up earlier has neither played nor lost.
inline constexpr double LeastSecondsOfForfeit = 120;

constexpr bool CountsAsAction(CommandKind kind) {
    return kind != CommandKind::RequestFullSnapshot;
}

OnlineRewardDecision Evaluate(const OnlineMatchFacts& match);

/// The experience at which a level (1 to MaxLevel) begins. Throws ArgumentRangeError for any other.
std::int64_t XpForLevel(int level);
int LevelForXp(std::int64_t totalXp);

}  // namespace OnlineRewardRules

}  // namespace Ordovan::Match
