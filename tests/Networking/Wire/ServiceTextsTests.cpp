/*
 * Writes rooms, match descriptors, tickets, accounts, profiles and leaderboard pages to text,
 * reads them back and compares. The readers of rooms, accounts, profiles and leaderboards are then
 * given texts that contradict themselves or the question asked, and must throw FormatError, or
 * VersionError for a room text of another version. Rooms come from the fixture, the other values
 * are built in their tests.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/Tokens.h"
#include "Base/UtcTime.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/ProgressText.h"
#include "Networking/Wire/RoomText.h"

namespace Ordovan::Networking {
namespace {

std::string Replace(std::string text, std::string_view what, std::string_view by) {
    const std::size_t at = text.find(what);
    // The check doesn't stop the test, but replace throws std::out_of_range on npos, so a stale
    // pattern can't pass as a FormatError.
    EXPECT_NE(at, std::string::npos) << what;
    return text.replace(at, what.size(), by);
}

class RoomTextTests : public testing::Test {
protected:
    static Room Lobby(RoomMode mode) {
        return {.Id = FreshUid(),
                .Mode = mode,
                .Host = 7,
                .Players = {{7, "anna", true, Faction::Syndicate}, {9, "ben-2", false, Faction::Vanguard}}};
    }
    static Room Running(RoomMode mode) {
        // Starts from Lobby so that RosterOf gets a room that already has players 7 and 9 in it.
        Room room = Lobby(mode);
        room.Now = Room::Phase::Running;
        room.Match = {.ProcessId = FreshUid(),
                      .Stamp = {FreshUid(), 1, 1},
                      .Mode = mode,
                      .BlueprintHash = std::string(64, 'a'),
                      .Roster = RosterOf(room, Faction::Syndicate)};
        return room;
    }
};

TEST_F(RoomTextTests, ReadsWhatTheServerWrites) {
    for (const RoomMode mode : {RoomMode::Pvp, RoomMode::Coop}) {
        const Room lobby = Lobby(mode);
        const Room running = Running(mode);
        // The second argument is a player who has to be in the room: 7 and 9 are, and 8 is refused
        // in the next test.
        EXPECT_EQ(ReadRoom(WriteRoom(lobby).View(), 7), lobby);
        EXPECT_EQ(ReadRoom(WriteRoom(running).View(), 9), running);
        EXPECT_EQ(ReadDescriptor(WriteDescriptor(*running.Match), running), *running.Match);
        // Player 9 is on team 1 in co-op and on team 2 in PvP. The computer's owner number gives
        // team 0 in both.
        EXPECT_EQ(running.Match->TeamOf(9), mode == RoomMode::Coop ? 1 : 2);
        EXPECT_EQ(running.Match->TeamOf(MatchDescriptor::ComputerOwner), 0);
        const MatchTicket ticket{FreshToken(), 1'800'000'000, *running.Match};
        const MatchTicket read = ReadTicket(WriteTicket(ticket).View(), running);
        EXPECT_EQ(read.Secret.View(), ticket.Secret.View());
        EXPECT_EQ(read.ExpiresAt, ticket.ExpiresAt);
    }
}

TEST_F(RoomTextTests, RefusesWhatCannotBe) {
    // The strings are copies, because the text behind View is gone at the end of the statement.
    const std::string lobby(WriteRoom(Lobby(RoomMode::Pvp)).View());
    const std::string running(WriteRoom(Running(RoomMode::Pvp)).View());
    // Each case spoils one thing in an otherwise good room: phase running without a match, host 8
    // among players 7 and 9, player 7 twice, or both PvP players on team 1. The content identity
    // and rules version get an extra 9 in front.
    const std::tuple<const std::string&, std::string_view, std::string_view> cases[] = {
        {lobby, R"("phase":"lobby")", R"("phase":"running")"},
        {lobby, R"("hostOwner":7)", R"("hostOwner":8)"},
        {lobby, R"("owner":9)", R"("owner":7)"},
        {lobby, R"("anna")", R"("an na")"},
        {lobby, R"("syndicate")", R"("Syndicate")"},
        {running, R"("team":2)", R"("team":1)"},
        {running, R"("temperate")", R"("desert")"},
        {running, R"("deadlineSeconds":1800)", R"("deadlineSeconds":1799)"},
        {running, R"("contentIdentity":")", R"("contentIdentity":"9)"},
        {running, R"("rulesVersion":")", R"("rulesVersion":"9)"},
        {running, R"("role":"human")", R"("role":"ai")"}};
    for (const auto& [text, what, by] : cases) {
        EXPECT_THROW(ReadRoom(Replace(text, what, by), 7), FormatError) << by;
    }
    EXPECT_THROW(ReadRoom(lobby, 8), FormatError) << "somebody who isn't in it";
}

TEST_F(RoomTextTests, TellsAnotherVersionFromNonsense) {
    const std::string own(WriteRoom(Lobby(RoomMode::Pvp)).View());
    // A missing version counts as another version, although the second text lacks the other fields
    // of a room too. So the version has to be judged before the rest.
    for (const std::string& other : {Replace(own, R"("version":")", R"("version":"0.)"),
                                     std::string(R"({"roomId":"of a server that says no version yet"})")}) {
        EXPECT_THROW(ReadRoom(other, 7), VersionError) << other;
    }
    EXPECT_NO_THROW(ReadRoom(own, 7));
}

TEST(AccountTextTests, ReadsWhatTheServerWrites) {
    NewAccount account;
    account.Session.Who = {FreshUid().ToString(), 7, "anna", 1};
    account.Session.Access = FreshToken();
    account.Session.Refresh = FreshToken();
    account.Session.AccessExpiresAt = 1'800'000'900;
    account.Session.RefreshExpiresAt = 1'800'604'800;
    for (std::size_t i = 0; i < NewAccount::CodeCount; ++i) {
        account.RecoveryCodes.push_back(FreshToken());
    }
    const SecretText text = WriteNewAccount(account);
    const NewAccount read = ReadNewAccount(text.View());
    EXPECT_EQ(read.Session.Who, account.Session.Who);
    EXPECT_EQ(read.Session.Refresh.View(), account.Session.Refresh.View());
    EXPECT_EQ(read.Session.AccessExpiresAt, account.Session.AccessExpiresAt);
    EXPECT_EQ(read.RecoveryCodes[3].View(), account.RecoveryCodes[3].View());
    // The code at index 2 takes the place of the one at index 3, so the count stays right and the
    // repetition alone is wrong.
    const std::string twice =
        Replace(std::string(text.View()), account.RecoveryCodes[3].View(), account.RecoveryCodes[2].View());
    EXPECT_THROW(ReadNewAccount(twice), FormatError);
}

TEST(AccountTextTests, TellsNamesAndPasswordsThatCanBe) {
    // The names that pass are 3 to 24 characters long, and the failures sit right outside, at 2
    // and 25. A space or a letter beyond ASCII fails as well.
    for (const std::string_view good : {"abc", "A_b-9", "123456789012345678901234"}) {
        EXPECT_TRUE(IsUsername(good)) << good;
    }
    for (const std::string_view bad : {"ab", "a b", "änne", "1234567890123456789012345"}) {
        EXPECT_FALSE(IsUsername(bad)) << bad;
    }
    EXPECT_TRUE(IsPassword("pässwörd"));
    EXPECT_TRUE(IsPassword(std::string(128, 'a')));
    // 128 characters pass above and 129 fail here. The last one isn't UTF-8: C3 opens a two-byte
    // character that 28 can't finish.
    for (const std::string& bad :
         {std::string("short"), std::string(129, 'a'), std::string("with\ttab"), std::string("\xC3\x28 no text")}) {
        EXPECT_FALSE(IsPassword(bad)) << bad;
    }
}

TEST(ProgressTextTests, ReadsWhatTheServerWritesAndNoContradictions) {
    const OnlineProfile profile{.TotalXp = 240,
                                .Pvp = {3, 1, 1},
                                .Coop = {1, 1, 0},
                                .Latest = OnlineAward{{FreshUid(), 1, 1}, OnlineAward::Status::Saved, 120, 4}};
    const std::string text = WriteProfile(profile);
    EXPECT_EQ(ReadProfile(text), profile);
    EXPECT_EQ(ReadProfile(WriteProfile({})), OnlineProfile{});
    EXPECT_THROW(ReadProfile(Replace(text, R"("revision":4)", R"("revision":5)")), FormatError);
    // An award of 999 can't be part of a total of 240.
    EXPECT_THROW(ReadProfile(Replace(text, R"("xp":120)", R"("xp":999)")), FormatError);

    LeaderboardPage page{.Number = 2, .Total = 27, .Rows = {{"anna", 500}, {"ben", 500}}};
    EXPECT_EQ(ReadLeaderboard(WriteLeaderboard(page), 2), page);
    EXPECT_THROW(ReadLeaderboard(WriteLeaderboard(page), 1), FormatError);
    // Equal xp of 500 is fine, but 501 below 500 breaks the falling order.
    page.Rows[1].TotalXp = 501;
    EXPECT_THROW(ReadLeaderboard(WriteLeaderboard(page), 2), FormatError) << "not in order";
}

}  // namespace
}  // namespace Ordovan::Networking
