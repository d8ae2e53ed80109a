/*
 * Follows a player's local progress from match results to experience, level and the saved
 * document. A result passes through one call that either awards experience or gives the reason for
 * refusing, and that call also keeps the daily count, the current day and the list of recent
 * matches. The order of calls therefore matters in the tests about limits and dates. The document
 * tests then check that this state survives writing and reading, and that altered text is refused.
 */
#include <gtest/gtest.h>

#include "Match/Progress/LocalProgress.h"
#include "Match/Progress/ProgressDocument.h"

namespace Ordovan::Match {
namespace {

using Outcome = LocalAwardOutcome;
using Status = LocalAwardStatus;

// A result that earns the full 120 as it stands; tests change one or two fields to see what that
// costs. The key must differ between matches, or the second counts as a duplicate.
LocalMatchResult Won(std::string key) {
    return {.MatchKey = std::move(key),
            .Difficulty = "hard",
            .Outcome = Outcome::Win,
            .Ended = true,
            .Acted = true,
            .ElapsedSeconds = 300,
            .UtcDay = 20'000};
}

TEST(LocalProgressTests, LevelsFollowFromExperience) {
    // The steps fit 25 * (level - 1) * (level + 2): level 10 needs 25 * 9 * 12 = 2700, and 2699 is
    // still level 9. Level 100 is the last, however much is added.
    constexpr std::pair<std::int64_t, int> cases[] = {{0, 1},        {99, 1},        {100, 2},
                                                      {2'699, 9},    {2'700, 10},    {63'700, 50},
                                                      {252'449, 99}, {252'450, 100}, {900'000, 100}};
    for (const auto& [xp, level] : cases) {
        EXPECT_EQ(LocalProgress{.TotalXp = xp}.Level(), level) << xp;
    }
}

TEST(LocalProgressTests, AMatchIsWorthWhatItTook) {
    struct Case {
        const char* What;
        void (*Change)(LocalMatchResult&);
        Status Answer;
        std::int64_t Xp;
    };
    // A forfeit is paid although the match never ended, while any other outcome without an end is
    // unfinished. A forfeit must also last longer: 119 seconds are too few for it, while other
    // matches are refused at 59. The last key is invalid because of its space.
    const Case cases[] = {
        {"a hard win", [](auto&) {}, Status::Awarded, 120},
        {"an easy loss",
         [](auto& r) {
             r.Difficulty = "easy";
             r.Outcome = Outcome::Loss;
         },
         Status::Awarded, 30},
        {"a normal draw",
         [](auto& r) {
             r.Difficulty = "normal";
             r.Outcome = Outcome::Draw;
         },
         Status::Awarded, 60},
        {"given up",
         [](auto& r) {
             r.Outcome = Outcome::Forfeit;
             r.Ended = false;
         },
         Status::Awarded, 30},
        {"given up early",
         [](auto& r) {
             r.Outcome = Outcome::Forfeit;
             r.ElapsedSeconds = 119;
         },
         Status::Ineligible, 0},
        {"short", [](auto& r) { r.ElapsedSeconds = 59; }, Status::Ineligible, 0},
        {"only watched", [](auto& r) { r.Acted = false; }, Status::Ineligible, 0},
        {"a sandbox", [](auto& r) { r.Kind = MatchKind::Sandbox; }, Status::Ineligible, 0},
        {"broken off", [](auto& r) { r.Ended = false; }, Status::Unfinished, 0},
        {"without a name", [](auto& r) { r.MatchKey = "a b"; }, Status::Invalid, 0},
    };
    for (const Case& row : cases) {
        // New progress each time, because the same key is used in every case and would otherwise
        // be a duplicate.
        LocalProgress progress;
        LocalMatchResult result = Won("local:1");
        row.Change(result);
        std::int64_t xp = 0;
        EXPECT_EQ(progress.Apply(result, xp), row.Answer) << row.What;
        EXPECT_EQ(xp, row.Xp) << row.What;
        EXPECT_EQ(progress.TotalXp, row.Xp) << row.What;
        // The comparison turns true into 1: an awarded match is counted once, a refused one not at
        // all.
        EXPECT_EQ(progress.Ai.Matches, row.Answer == Status::Awarded) << row.What;
    }
}

TEST(LocalProgressTests, EightAwardsADayAndEachMatchOnce) {
    LocalProgress progress;
    std::int64_t xp = 0;
    EXPECT_EQ(progress.Apply(Won("0"), xp), Status::Awarded);
    // The duplicate must not use up a place: the loop below still gets all the remaining awards of
    // the day.
    EXPECT_EQ(progress.Apply(Won("0"), xp), Status::Duplicate);
    for (int match = 1; match < LocalProgress::AiDailyLimit; ++match) {
        EXPECT_EQ(progress.Apply(Won(std::to_string(match)), xp), Status::Awarded);
    }
    LocalMatchResult next = Won("next");
    EXPECT_EQ(progress.Apply(next, xp), Status::DailyLimit);
    // The refusal did not record the key, so the same match can be awarded on the next day.
    ++next.UtcDay;
    EXPECT_EQ(progress.Apply(next, xp), Status::Awarded);
}

TEST(LocalProgressTests, AWrongDateCostsOneDay) {
    LocalProgress progress;
    std::int64_t xp = 0;
    LocalMatchResult result = Won("future");
    result.UtcDay += 5000;
    EXPECT_EQ(progress.Apply(result, xp), Status::Awarded);
    result = Won("today");
    // The stored day is 25000 and this result says 20000. It is refused, but the stored day moves
    // back and counts as used up, which is why the same call then answers with the daily limit.
    // Day 20001 is open again, so a wrong date does not block the player for 5000 days.
    EXPECT_EQ(progress.Apply(result, xp), Status::Clock);
    EXPECT_EQ(progress.Apply(result, xp), Status::DailyLimit);
    ++result.UtcDay;
    EXPECT_EQ(progress.Apply(result, xp), Status::Awarded);
}

TEST(LocalProgressTests, TheDocumentKeepsEverything) {
    LocalProgress progress;
    // Fixes the exact text of a fresh profile, including the order of its fields.
    EXPECT_EQ(
        WriteProgress(progress),
        R"({"schemaVersion":1,"kind":"ov.localProfile","trust":"local-untrusted","revision":0,)"
        R"("settings":{"locale":"en","volume":{"master":1000,"music":1000,"voice":1000,"sfx":1000,"ambient":1000}},)"
        R"("progress":{"totalXp":0,"stats":{"ai":{"matches":0,"wins":0,"losses":0}},"trainingCompleted":false,)"
        R"("awardSerial":0,"recentAwards":{},"aiDailyDay":0,"aiDailyCount":0}})");
    std::int64_t xp = 0;
    for (int match = 0; match < 40; ++match) {
        LocalMatchResult result = Won("local:" + std::to_string(match));
        // A new day for each match keeps the daily limit out of the way, so that 40 awards can
        // fill the list of recent matches up to its own limit.
        result.UtcDay += match;
        EXPECT_EQ(progress.Apply(result, xp), Status::Awarded);
    }
    EXPECT_EQ(progress.RecentAwards.size(), LocalProgress::MaxRecentAwards);
    progress.CompleteTraining();
    // Changes values away from their defaults, so a field lost in writing or reading would show in
    // the comparison.
    progress.Change({.Locale = "ro", .MusicVolume = 250});
    const ProgressReading reading = ReadProgress(WriteProgress(progress));
    EXPECT_EQ(reading.State, DocumentState::Intact);
    EXPECT_EQ(reading.Progress, progress);
}

TEST(LocalProgressTests, ADocumentIsReadStrictly) {
    const std::string sound = WriteProgress({});
    // Replaces the first match in a copy of the sound text. The part must occur in it, or replace
    // throws.
    const auto with = [&](std::string_view part, std::string_view other) {
        std::string text = sound;
        return text.replace(text.find(part), part.size(), other);
    };
    // Damaged text breaks the format or its own rules: a win without a match, a volume over 1000,
    // a repeated field, or a revision of 2^53, from which doubles no longer hold every whole
    // number. Foreign text is well formed but has another kind, another version or an unknown
    // field. Extra white space between parts is no fault.
    const std::pair<std::string, DocumentState> cases[] = {
        {with(":{", " : \n{"), DocumentState::Intact},
        {with("\"revision\":0", "\"revision\":-1"), DocumentState::Damaged},
        {with("\"revision\":0", "\"revision\":9007199254740992"), DocumentState::Damaged},
        {with("\"revision\":0", "\"revision\":0,\"revision\":0"), DocumentState::Damaged},
        {with("\"wins\":0", "\"wins\":1"), DocumentState::Damaged},
        {with("\"music\":1000", "\"music\":1001"), DocumentState::Damaged},
        {with("false", "null"), DocumentState::Damaged},
        {with("local-untrusted", "trusted"), DocumentState::Damaged},
        {with("{}", "{\"a b\":1}"), DocumentState::Damaged},
        {sound + "x", DocumentState::Damaged},
        {"", DocumentState::Damaged},
        {with("\"revision\":0", "\"revision\":0,\"more\":0"), DocumentState::Foreign},
        {with("ov.localProfile", "other"), DocumentState::Foreign},
        {with("Version\":1", "Version\":2"), DocumentState::Foreign},
    };
    for (const auto& [text, state] : cases) {
        EXPECT_EQ(ReadProgress(text).State, state) << text;
    }
}

}  // namespace
}  // namespace Ordovan::Match
