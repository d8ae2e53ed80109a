#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/TemporaryFolder.h"
#include "Server/Accounts/AccountStore.h"
#include "Server/Accounts/Database.h"
#include "Server/FullDisk.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;
using Match::OnlineRewardMode;
using Match::OnlineRewardOutcome;

class AccountStoreTests : public testing::Test {
protected:
    NewAccount Register(std::string_view name) { return std::get<NewAccount>(store.Register(name, "secret")); }
    static Match::OnlineMatchFacts Won(OnlineRewardMode mode) {
        return {.AuthoritativeOnline = true,
                .Mode = mode,
                .Outcome = OnlineRewardOutcome::Win,
                .ElapsedSeconds = 600,
                .AcceptedActions = 5,
                .PvpEnabled = true};
    }
    static Match::MatchStamp Match(std::uint64_t number) { return {{1, number}, 1, 1}; }

    TemporaryFolder folder;
    std::int64_t now = 1'800'000'000;
    AccountStore store{folder.Path(), [this] { return now; }};
};

TEST_F(AccountStoreTests, KnowsItsPlayersAfterARestart) {
    const NewAccount ana = Register("Ana");
    AccountStore next(folder.Path(), [this] { return now; });
    EXPECT_EQ(next.Find(ana.Session.Access.View()), ana.Session.Who);
    const auto session = next.SignIn("ANA", "secret");
    ASSERT_TRUE(session);
    EXPECT_EQ(session->Who, ana.Session.Who);
    EXPECT_FALSE(next.SignIn("Ana", "Secret"));
    EXPECT_FALSE(next.SignIn("Bob", "secret"));
    EXPECT_EQ(std::get<AccountRefusal>(next.Register("ana", "another")), AccountRefusal::NameIsTaken);
}

TEST_F(AccountStoreTests, ACopyOfTheFolderMayBeLaidOverAnEarlierOne) {
    const TemporaryFolder server;
    const TemporaryFolder copy;
    const auto copyAll = [&] {
        using std::filesystem::copy_options;
        std::filesystem::copy(server.Path(), copy.Path(), copy_options::recursive | copy_options::overwrite_existing);
    };
    {
        AccountStore running(server.Path());
        running.Register("Ana", "secret");
        copyAll();
        running.Register("Bob", "secret");
    }
    copyAll();
    EXPECT_EQ(AccountStore(copy.Path()).Accounts().size(), 2u);
}

TEST_F(AccountStoreTests, ItsFileAloneHasEachNewAccountWhileTheServerRuns) {
    Register("Ana");
    const TemporaryFolder copy;
    std::filesystem::copy_file(folder.Path() / AccountStore::File, copy.Path() / AccountStore::File);
    EXPECT_TRUE(AccountStore(copy.Path()).SignIn("Ana", "secret"));
}

TEST_F(AccountStoreTests, ItsFileMayBePutWhereAnotherServerHasRun) {
    const TemporaryFolder here;
    const TemporaryFolder there;
    AccountStore(here.Path()).Register("Ana", "secret");
    AccountStore(there.Path()).Register("Bob", "secret");
    std::filesystem::copy_file(here.Path() / AccountStore::File, there.Path() / AccountStore::File,
                               std::filesystem::copy_options::overwrite_existing);
    EXPECT_TRUE(AccountStore(there.Path()).SignIn("Ana", "secret"));
}

// Servers have such files, so never change it.
constexpr const char* FileWithoutVersion = R"(
    PRAGMA journal_mode = WAL;
    CREATE TABLE accounts (
        owner INTEGER PRIMARY KEY AUTOINCREMENT,
        id TEXT NOT NULL,
        username TEXT NOT NULL UNIQUE COLLATE NOCASE,
        password TEXT NOT NULL);
    CREATE TABLE recovery_codes (
        owner INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
        code TEXT NOT NULL,
        PRIMARY KEY (owner, code)) WITHOUT ROWID;
    CREATE TABLE sessions (
        session INTEGER PRIMARY KEY AUTOINCREMENT,
        owner INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
        parent INTEGER NOT NULL,
        access_token TEXT NOT NULL UNIQUE,
        access_expires INTEGER NOT NULL,
        refresh_token TEXT NOT NULL UNIQUE,
        refresh_expires INTEGER NOT NULL);
    CREATE TABLE awards (
        award INTEGER PRIMARY KEY AUTOINCREMENT,
        owner INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
        match TEXT NOT NULL,
        epoch INTEGER NOT NULL,
        generation INTEGER NOT NULL,
        mode INTEGER NOT NULL,
        day INTEGER NOT NULL,
        xp INTEGER NOT NULL,
        wins INTEGER NOT NULL,
        losses INTEGER NOT NULL,
        revision INTEGER NOT NULL,
        UNIQUE (match, owner));
    INSERT INTO accounts VALUES (7, '00000000000000010000000000000002', 'Ana',
        'Y0ea1poJCyWCd-yPum-ZQZov-ySJgVEGV8lEzNEUjpc$q1oSP9cdbyqkbUJ8JgdPMritp0NyDxAqusx4XZNBNrY');
    INSERT INTO recovery_codes VALUES (7, '0f007385b6f9d4b7eeb2748605afe1a984a0a3bfa3f014d09e2a784ce9e5cd1a');
    INSERT INTO awards VALUES (1, 7, '00000000000000010000000000000003', 1, 1, 0, 20000, 40, 1, 0, 1);
)";

TEST_F(AccountStoreTests, KeepsAllOfAFileWithoutVersion) {
    const TemporaryFolder old;
    Database(old.Path() / "accounts.db").Execute(FileWithoutVersion);
    for (const char* start : {"first", "second"}) {
        AccountStore opened(old.Path(), [this] { return now; });
        const auto session = opened.SignIn("Ana", "secret");
        ASSERT_TRUE(session) << start;
        EXPECT_EQ(session->Who.Owner, 7);
        EXPECT_EQ(opened.Profile(7).TotalXp, 40) << start;
    }
    EXPECT_TRUE(AccountStore(old.Path()).Recover("Ana", std::string(43, 'A'), "renewed"));
}

TEST_F(AccountStoreTests, LeavesAFileOfANewerServerAlone) {
    Register("Ana");
    Database(folder.Path() / "accounts.db").Execute("PRAGMA user_version = 1000");
    try {
        const AccountStore older(folder.Path());
        FAIL() << "opened";
    } catch (const IoError& error) {
        EXPECT_NE(std::string_view(error.what()).find("newer ordovan-server"), std::string_view::npos) << error.what();
    }
    EXPECT_TRUE(store.SignIn("Ana", "secret"));
}

TEST(Database, TakesEachStepOnceAndWhole) {
    const TemporaryFolder folder;
    Database database(folder.Path() / "some.db");
    const std::vector<const char*> steps{"CREATE TABLE a (x); INSERT INTO a VALUES (1);",
                                         "ALTER TABLE a ADD COLUMN y; UPDATE a SET y = x + 1;"};
    const std::vector<const char*> broken{steps[0], "ALTER TABLE a ADD COLUMN y; DROP TABLE nothing;"};
    database.Upgrade(std::span(steps).first(1));
    EXPECT_THROW(database.Upgrade(broken), IoError);
    database.Upgrade(steps);
    database.Upgrade(steps);
    Query rows(database, "SELECT sum(y), count(*) FROM a");
    ASSERT_TRUE(rows.Next());
    EXPECT_EQ(rows.Integer(0), 2);
    EXPECT_EQ(rows.Integer(1), 1);
}

TEST_F(AccountStoreTests, KeepsNoPasswordAndNoToken) {
    const NewAccount ana = Register("Ana");
    for (const auto& entry : std::filesystem::directory_iterator(folder.Path())) {
        const auto bytes = ReadFile(entry.path(), 1 << 20).value();
        const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        for (const std::string_view secret : {std::string_view("secret"), ana.Session.Access.View(),
                                              ana.Session.Refresh.View(), ana.RecoveryCodes.front().View()}) {
            EXPECT_EQ(text.find(secret), std::string_view::npos) << entry.path();
        }
    }
}

TEST_F(AccountStoreTests, TokensEndInTime) {
    const NewAccount ana = Register("Ana");
    now = ana.Session.AccessExpiresAt;
    EXPECT_FALSE(store.Find(ana.Session.Access.View()));
    const auto next = store.Refresh(ana.Session.Refresh.View());
    ASSERT_TRUE(next);
    EXPECT_TRUE(store.Find(next->Access.View()));
    now = next->RefreshExpiresAt;
    EXPECT_FALSE(store.Refresh(next->Refresh.View()));
}

TEST_F(AccountStoreTests, ALostAnswerEndsNoSession) {
    const SecretText first = Register("Ana").Session.Refresh.Copy();
    const auto lost = store.Refresh(first.View());
    const auto second = store.Refresh(first.View());
    ASSERT_TRUE(second);
    EXPECT_FALSE(store.Refresh(lost->Refresh.View())) << "nobody received it";
    const auto third = store.Refresh(second->Refresh.View());
    ASSERT_TRUE(third);
    EXPECT_FALSE(store.Refresh(first.View())) << "its successor was used";
    store.SignOut(third->Access.View());
    EXPECT_FALSE(store.Refresh(third->Refresh.View()));
    EXPECT_FALSE(store.Refresh(second->Refresh.View()));
}

TEST_F(AccountStoreTests, ARecoveryCodeReplacesThePasswordOnce) {
    const NewAccount ana = Register("Ana");
    Register("Bob");
    const std::string_view code = ana.RecoveryCodes[1].View();
    EXPECT_FALSE(store.Recover("Bob", code, "stolen"));
    EXPECT_TRUE(store.Recover("Ana", code, "renewed"));
    EXPECT_FALSE(store.Find(ana.Session.Access.View()));
    EXPECT_FALSE(store.SignIn("Ana", "secret"));
    EXPECT_TRUE(store.SignIn("Ana", "renewed"));
    EXPECT_FALSE(store.Recover("Ana", code, "again!"));

    std::string typed(ana.RecoveryCodes[2].View());
    EXPECT_EQ(typed.find_first_of("01IOl"), std::string::npos) << "who writes it down must be sure of each letter";
    std::ranges::transform(typed, typed.begin(), [](unsigned char letter) { return std::tolower(letter); });
    EXPECT_TRUE(store.Recover("Ana", typed, "third time"));
}

TEST_F(AccountStoreTests, DeletesAllThatItKnewOfAPlayer) {
    const NewAccount ana = Register("Ana");
    const std::int64_t owner = ana.Session.Who.Owner;
    store.Award(Match(1), owner, Won(OnlineRewardMode::Pvp));
    EXPECT_FALSE(store.Delete(owner, "wrong!"));
    EXPECT_TRUE(store.Find(ana.Session.Access.View()));
    EXPECT_TRUE(store.Delete(owner, "secret"));
    EXPECT_FALSE(store.Find(ana.Session.Access.View()));
    EXPECT_EQ(store.Leaderboard(1).Total, 0);
    EXPECT_GT(Register("Ana").Session.Who.Owner, owner) << "nobody inherits a place in a match";
}

TEST_F(AccountStoreTests, CountsEachMatchOnce) {
    const std::int64_t ana = Register("Ana").Session.Who.Owner;
    const std::int64_t bob = Register("Bob").Session.Who.Owner;
    store.Award(Match(1), ana, Won(OnlineRewardMode::Pvp));
    store.Award(Match(1), ana, Won(OnlineRewardMode::Pvp));
    for (std::uint64_t i = 2; i < 12; ++i) {
        store.Award(Match(i), ana, Won(OnlineRewardMode::CoopAi));
    }
    store.Award(Match(1), bob, Won(OnlineRewardMode::Pvp));

    const OnlineProfile profile = store.Profile(ana);
    EXPECT_EQ(profile.Pvp, (OnlineStats{1, 1, 0}));
    EXPECT_EQ(profile.Coop.Matches, Match::OnlineRewardRules::AiDailyLimit);
    EXPECT_EQ(profile.Latest->Now, OnlineAward::Status::Ineligible);
    EXPECT_EQ(ReadProfile(WriteProfile(profile)), profile);
    const LeaderboardPage board = store.Leaderboard(1);
    EXPECT_EQ(board.Rows, (std::vector<LeaderboardPage::Row>{{"Ana", 9 * 40}, {"Bob", 40}}));
    EXPECT_EQ(ReadLeaderboard(WriteLeaderboard(store.Leaderboard(2)), 2).Total, 2);
}

TEST_F(AccountStoreTests, MatchesCountAgainOnceAClockThatWasAheadIsRight) {
    const std::int64_t ana = Register("Ana").Session.Who.Owner;
    for (const std::int64_t jump : {30, -30}) {
        now += jump * 86'400;
        store.Award(Match(now), ana, Won(OnlineRewardMode::CoopAi));
    }
    EXPECT_EQ(store.Profile(ana).Coop.Matches, 2);
}

TEST_F(AccountStoreTests, AFullDiskLosesNothing) {
    const NewAccount ana = Register("Ana");
    {
        const FullDisk disk;
        EXPECT_THROW(store.Register("Bob", "secret"), IoError);
        EXPECT_TRUE(store.Find(ana.Session.Access.View()));
    }
    EXPECT_FALSE(store.SignIn("Bob", "secret"));
    Register("Bob");
    EXPECT_TRUE(AccountStore(folder.Path()).SignIn("Ana", "secret"));
}

TEST_F(AccountStoreTests, AnEarlierServersAccountsOpenOnAFullDisk) {
    Database(folder.Path() / AccountStore::File).Execute("DROP INDEX awards_by_player");
    const FullDisk disk;
    EXPECT_NO_THROW(AccountStore(folder.Path()));
}

}  // namespace
}  // namespace Ordovan::Server
