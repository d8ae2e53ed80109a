#include <gtest/gtest.h>

#include "Base/Json.h"
#include "Networking/Wire/ReceiptText.h"
#include "Server/Matches/Ear.h"
#include "Server/Matches/HostedMatch.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

class HostedMatchTests : public testing::Test {
protected:
    static constexpr std::int64_t Anna = 5;
    static constexpr std::int64_t Ben = 6;

    static MatchDescriptor Describe(const Room& room, const Hosting::MultiplayerMatchHost& host) {
        const Rules::MatchRules& rules = host.Match().Rules();
        return {.ProcessId = FreshUid(),
                .Stamp = rules.State().Stamp(),
                .Mode = room.Mode,
                .BlueprintHash = rules.Setup.Blueprint->BlueprintHash(),
                .Roster = RosterOf(room, Faction::Vanguard)};
    }
    HostedMatchTests() {
        auto host = HostedMatch::Make(room);
        const MatchDescriptor match = Describe(room, *host);
        Hosted.emplace(std::move(host), match, HostedMatch::Patience{.Start = 60, .Return = 120, .Farewell = 60},
                       [](std::int64_t, const Match::OnlineMatchFacts&) {});
    }

    std::shared_ptr<Ear> Connect(std::int64_t owner, std::string_view session = {}) {
        const auto ear = std::make_shared<Ear>();
        Hosted->Connect(owner, ear, session);
        return ear;
    }
    void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1) {
            Hosted->Advance(1);
        }
    }
    /// Whom a player is told to miss: how long they are waited for yet, and why they are out.
    static std::string MissingIn(const Ear& ear) {
        const std::size_t start = ear.Last.find(R"("missing":)");
        return ear.Last.substr(start, ear.Last.find(']', start) + 1 - start);
    }

    Room room{.Id = FreshUid(), .Mode = RoomMode::Pvp, .Host = Anna, .Players = {{Anna, "anna"}, {Ben, "ben"}}};
    std::optional<HostedMatch> Hosted;
};

TEST_F(HostedMatchTests, WhoeverIsMissingIsAwaitedAndThenOut) {
    Connect(Anna);
    Pass(20);
    // A picture that nobody has answered is the last one on a connection: each look takes a new one.
    auto anna = Connect(Anna);
    Pass(1);
    EXPECT_EQ(MissingIn(*anna), R"("missing":[{"owner":6,"secondsLeft":39,"reason":"","loading":false}])");
    Pass(40);
    anna = Connect(Anna);
    Pass(1);
    EXPECT_EQ(MissingIn(*anna), R"("missing":[{"owner":6,"secondsLeft":null,"reason":"absent","loading":false}])");
    EXPECT_TRUE(Hosted->IsEnded());
}

TEST_F(HostedMatchTests, WhoeverWasThereAndHasLostTheLineWhenItBeginsMayReturn) {
    Connect(Anna)->HangUp();
    Pass(1);
    Connect(Ben);
    Pass(61);
    EXPECT_FALSE(Hosted->IsOut(Anna));
    const auto ben = Connect(Ben);
    Pass(1);
    EXPECT_EQ(MissingIn(*ben), R"("missing":[{"owner":5,"secondsLeft":58,"reason":"","loading":false}])");
    Pass(58);
    EXPECT_TRUE(Hosted->IsOut(Anna));
}

TEST_F(HostedMatchTests, OnlyWhoPlaysKeepsAPlaceOnTheServer) {
    EXPECT_TRUE(Connect(Anna)->HasPlace);
    EXPECT_FALSE(Connect(Anna, "another device")->HasPlace);
}

TEST_F(HostedMatchTests, WhoeverLoadsForLongIsTold) {
    Connect(Anna);
    Connect(Ben);
    const auto pass = [this](double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            Hosted->Advance(0.1);
        }
    };
    pass(3.4);
    const auto anna = Connect(Anna);
    pass(0.1);
    EXPECT_EQ(MissingIn(*anna), R"("missing":[{"owner":6,"secondsLeft":null,"reason":"","loading":true}])");
}

TEST_F(HostedMatchTests, WhoeverIsGoneWithoutAWordMissesNoNews) {
    const auto anna = Connect(Anna);
    Pass(1);
    EXPECT_FALSE(std::exchange(anna->Last, "").empty());
    Pass(14);
    EXPECT_TRUE(anna->Last.empty()) << "another picture would take them along into nowhere";
    Hosted->Leave(Ben);
    Pass(1);
    EXPECT_NE(anna->Last.find(R"("resultReason":"abandon")"), std::string::npos)
        << "the match may be gone when she wakes";
}

TEST_F(HostedMatchTests, AMatchThatAllHaveLeftIsOverAtOnce) {
    Hosted->Leave(Anna);
    Pass(1);
    EXPECT_FALSE(Hosted->IsDone()) << "Ben may still come";
    Hosted->Leave(Ben);
    Pass(1);
    EXPECT_TRUE(Hosted->IsDone());
}

TEST_F(HostedMatchTests, WhoIsOutAfterTheirTimeMayStillSeeIt) {
    Connect(Anna);
    Pass(59);
    EXPECT_FALSE(Hosted->IsOut(Ben));
    Pass(2);
    EXPECT_TRUE(Hosted->IsOut(Ben));
    const auto ben = Connect(Ben);
    Pass(1);
    EXPECT_NE(ben->Last.find(R"("resultReason":"absent")"), std::string::npos) << ben->Last;
}

TEST_F(HostedMatchTests, APlayerIsToldWhyAnAcceptedOrderCameToNothing) {
    const auto host = HostedMatch::Make(room);
    Hosting::HumanSeat& seat = *host->Connect(Anna);
    const auto ear = std::make_shared<Ear>();
    Bootstrap welcome;
    welcome.Match = Describe(room, *host);
    welcome.Binding = {welcome.Match.Stamp, "tables", "rules", 1, "session", 1};
    welcome.Map = host->Match().Rules().Setup.Blueprint;
    PlayerLink link(seat, welcome, ear, 0);
    const auto missing = EmptyList<Match::MissingPlayer>();
    link.Update(0, missing);
    Match::CommandResult result;
    result.Status = Match::CommandStatus::Refused;
    result.Reason = Match::SafeRefusal::InsufficientCredits;
    seat.Feedback().Tell({Match::CommandKind::UseUnitAbility, {}, result});
    link.Update(0, missing);
    EXPECT_EQ(ReadReceipt(Json::Read(ear->Last, 999)),
              (CommandReceipt{0, result.Status, result.Reason, Match::CommandKind::UseUnitAbility}));
}

TEST_F(HostedMatchTests, WhoeverIsAwayAtTheEndMayStillLearnOfIt) {
    Connect(Anna);
    const auto ben = Connect(Ben);
    Pass(10);
    ben->HangUp();
    Pass(1);
    Hosted->Leave(Anna);
    Pass(100);
    EXPECT_TRUE(Hosted->HasEndedFor(3)) << "a server that ends waits no longer";
    EXPECT_FALSE(Hosted->IsDone());
    Pass(21);
    EXPECT_TRUE(Hosted->IsDone());
}

TEST_F(HostedMatchTests, WhoeverComesBackLateHasTimeToSeeHowItEnded) {
    Connect(Anna);
    Connect(Ben)->HangUp();
    Pass(1);
    Hosted->Leave(Anna);
    Pass(100);
    Connect(Ben);
    Pass(59);
    EXPECT_FALSE(Hosted->IsDone());
    Pass(1);
    EXPECT_TRUE(Hosted->IsDone());
}

}  // namespace
}  // namespace Ordovan::Server
