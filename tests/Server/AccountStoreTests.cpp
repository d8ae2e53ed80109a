#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/TemporaryFolder.h"
#include "Server/Accounts/AccountStore.h"
#include "Server/FullDisk.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;
using Core::OnlineRewardMode;
using Core::OnlineRewardOutcome;

class AccountStoreTests : public testing::Test {
protected:
    NewAccount Register(std::string_view name) { return std::get<NewAccount>(store.Register(name, "secret")); }
    static Core::OnlineMatchFacts Won(OnlineRewardMode mode) {
        return {.AuthoritativeOnline = true,
                .Mode = mode,
                .Outcome = OnlineRewardOutcome::Win,
                .ElapsedSeconds = 600,
                .AcceptedActions = 5,
                .PvpEnabled = true};
    }
    static Core::MatchStamp Match(std::uint64_t number) { return {{1, number}, 1, 1}; }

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
    EXPECT_EQ(profile.Coop.Matches, Core::OnlineRewardRules::AiDailyLimit);
    EXPECT_EQ(profile.Latest->Now, OnlineAward::Status::Ineligible);
    EXPECT_EQ(ReadProfile(WriteProfile(profile)), profile);
    const LeaderboardPage board = store.Leaderboard(1);
    EXPECT_EQ(board.Rows, (std::vector<LeaderboardPage::Row>{{"Ana", 9 * 40}, {"Bob", 40}}));
    EXPECT_EQ(ReadLeaderboard(WriteLeaderboard(store.Leaderboard(2)), 2).Total, 2);
}

TEST_F(AccountStoreTests, AFullDiskLosesNothing) {
    const NewAccount ana = Register("Ana");
    {
        const FullDisk disk(std::filesystem::file_size(folder.Path() / "accounts.db-wal"));
        EXPECT_THROW(store.Register("Bob", "secret"), IoError);
        EXPECT_TRUE(store.Find(ana.Session.Access.View()));
    }
    EXPECT_FALSE(store.SignIn("Bob", "secret"));
    Register("Bob");
    EXPECT_TRUE(AccountStore(folder.Path()).SignIn("Ana", "secret"));
}

}  // namespace
}  // namespace Ordovan::Server
