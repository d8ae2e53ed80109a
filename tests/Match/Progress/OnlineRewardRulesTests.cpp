/*
 * Checks the pure rules for online rewards: facts about one match go in, and a decision with
 * reason, experience, wins and losses comes out. Nothing is stored between calls, so the day and
 * the count of earlier awards are passed in with each match. The level tests check both directions
 * of the experience table against each other.
 */
#include <cmath>
#include <functional>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Match/Progress/OnlineRewardRules.h"

namespace Ordovan::Match {
namespace {

using Reason = OnlineRewardReason;

TEST(OnlineRewardRulesTests, EachOutcomeHasItsReward) {
    OnlineMatchFacts match{
        .AuthoritativeOnline = true, .ElapsedSeconds = 120, .AcceptedActions = 1, .PvpEnabled = true};
    // Stands in the order of the outcome's numeric values, since the loop casts its index to the
    // outcome. Numbers left out are zero, so the third outcome counts as neither win nor loss.
    const OnlineRewardDecision rewards[] = {{Reason::Eligible, 40, 1, 0},
                                            {Reason::Eligible, 30, 0, 1},
                                            {Reason::Eligible, 30},
                                            {Reason::Eligible, 10, 0, 1}};
    for (int outcome = 0; outcome < 4; ++outcome) {
        match.Outcome = static_cast<OnlineRewardOutcome>(outcome);
        EXPECT_EQ(OnlineRewardRules::Evaluate(match), rewards[outcome]) << outcome;
    }
}

TEST(OnlineRewardRulesTests, WhatEarnsNothing) {
    struct Case {
        Reason Expected;
        std::function<void(OnlineMatchFacts&)> Change;
    };
    // Some cases break two rules to fix which is named first: a count of 9 is invalid even when
    // the match is also offline. A count of 8 is full for day 100 but no longer matters on day
    // 101, and day 99 lies before the last award.
    const Case cases[] = {
        {Reason::Eligible, [](auto&) {}},
        {Reason::Invalid, [](auto& match) { match.ElapsedSeconds = std::nan(""); }},
        {Reason::Invalid, [](auto& match) { match.AiDailyCount = 9, match.AuthoritativeOnline = false; }},
        {Reason::Invalid, [](auto& match) { match.UtcDay = -1; }},
        {Reason::OfflineOrUnsupportedMode, [](auto& match) { match.AuthoritativeOnline = false; }},
        {Reason::OfflineOrUnsupportedMode, [](auto& match) { match.Kind = MatchKind::Blitz; }},
        {Reason::PvpDisabled, [](auto& match) { match.Mode = OnlineRewardMode::Pvp; }},
        {Reason::NoAction, [](auto& match) { match.AcceptedActions = 0; }},
        {Reason::TooShort, [](auto& match) { match.ElapsedSeconds = 59.9; }},
        {Reason::TooShort, [](auto& match) { match.Outcome = OnlineRewardOutcome::Forfeit; }},
        {Reason::DailyLimit, [](auto& match) { match.AiDailyCount = 8; }},
        {Reason::Eligible, [](auto& match) { match.AiDailyCount = 8, match.UtcDay = 101; }},
        {Reason::ClockMovedBackwards, [](auto& match) { match.UtcDay = 99; }},
    };
    for (const Case& row : cases) {
        // Sits right on the limits, with 60 seconds and one action, so a small change tips it
        // over. A forfeit needs more than these 60 seconds.
        OnlineMatchFacts match{.AuthoritativeOnline = true,
                               .Mode = OnlineRewardMode::CoopAi,
                               .ElapsedSeconds = 60,
                               .AcceptedActions = 1,
                               .UtcDay = 100,
                               .PreviousAiDay = 100};
        row.Change(match);
        // The pointer difference prints the index of the failing case.
        EXPECT_EQ(OnlineRewardRules::Evaluate(match).Reason, row.Expected) << &row - cases;
    }
}

TEST(OnlineRewardRulesTests, LevelsTakeEverMoreExperience) {
    const std::pair<int, std::int64_t> levels[] = {{1, 0}, {2, 100}, {3, 250}, {10, 2700}, {100, 252450}};
    for (const auto& [level, xp] : levels) {
        EXPECT_EQ(OnlineRewardRules::XpForLevel(level), xp);
        EXPECT_EQ(OnlineRewardRules::LevelForXp(xp), level);
        // One point less must give the level below. Level 1 has none, so even -1 stays at level 1.
        EXPECT_EQ(OnlineRewardRules::LevelForXp(xp - 1), std::max(1, level - 1));
    }
    // Too much experience stops at level 100, but asking for a level outside 1 to 100 throws.
    EXPECT_EQ(OnlineRewardRules::LevelForXp(10'000'000), 100);
    EXPECT_THROW(OnlineRewardRules::XpForLevel(0), ArgumentRangeError);
    EXPECT_THROW(OnlineRewardRules::XpForLevel(101), ArgumentRangeError);
}

}  // namespace
}  // namespace Ordovan::Match
