#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <map>
#include <set>

#include "Base/Faults.h"
#include "Base/Text.h"
#include "ExpectFaults.h"
#include "Networking/Match/OnlineMatch.h"
#include "Networking/RoughRoad.h"
#include "Networking/Services/Telemetry.h"
#include "Server/FullDisk.h"
#include "Server/RunningServer.h"
#include "Server/Slumber.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;
using Match::ConnectionState;
using Match::MatchPhase;

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// The game of one player, without its window.
struct Friend {
    explicit Friend(const std::string& server) { EXPECT_TRUE(Link->TrySetServer(server)); }
    Friend(const std::string& name, const std::string& server) : Friend(server) {
        Link->Account()->Register(name, SecretText("secret word"));
    }

    void Frame() {
        Link->Update(Now());
        if (Coming && !Match) {
            Match = Coming();
        } else if (Match) {
            Match->Advance(1.0 / 30);
        }
    }
    PrivateRoom& Room() { return *Link->Room(); }

    std::shared_ptr<Online> Link = std::make_shared<Online>();
    std::function<std::unique_ptr<Match::PlayedMatch>()> Coming;
    std::unique_ptr<Match::PlayedMatch> Match;
};

class FriendsPlayTests : public testing::Test {
protected:
    void TearDown() override { secondsSlept = 0; }

    template <typename Condition>
    void Until(const Condition& holds) {
        ASSERT_TRUE(WaitUntil(holds, [this] {
            for (Friend* each : friends) {
                each->Frame();
            }
        }));
    }
    template <typename Condition>
    void UntilAll(const Condition& holds) {
        Until([&] { return std::ranges::all_of(friends, [&](Friend* each) { return holds(*each); }); });
    }
    /// Anna invites all others. Until they have joined it, the match waits for them.
    void CallForMatch(RoomMode mode) {
        UntilAll([](Friend& each) { return each.Link->Room() != nullptr; });
        anna.Room().Open(mode);
        Until([&] { return !anna.Room().Invitation().IsEmpty(); });
        for (Friend* each : friends) {
            if (each != &anna) {
                each->Room().Join(anna.Room().Invitation().View());
                Until([&] { return each->Room().Current().has_value(); });
            }
            each->Room().SetReady(true, each == &anna ? Faction::Syndicate : Faction::Vanguard);
        }
        Until([&] {
            anna.Room().Watch();
            return anna.Room().Current()->AllReady();
        });
        anna.Room().Start();
        UntilAll([](Friend& each) {
            each.Room().Watch();
            return each.Room().Current()->Match.has_value();
        });
    }
    void BeginMatch(RoomMode mode) {
        CallForMatch(mode);
        for (Friend* each : friends) {
            each->Coming = JoinMatch(each->Link);
        }
        UntilAll([](Friend& each) { return each.Match != nullptr; });
    }

    /// Until the server tells for whom the match waits.
    void Join(Friend& player) {
        const auto isThere = std::make_shared<bool>(false);
        player.Coming = JoinMatch(player.Link, [isThere](const Match::PlayerPicture&) { *isThere = true; });
        Until([&] { return *isThere; });
    }
    /// In seconds: for longer than anybody waits.
    static constexpr std::time_t LongSleep = 150;
    void JoinAndSleep(Friend& player) {
        Join(player);
        secondsSlept += LongSleep;
    }
    /// On his first device, once it wakes.
    std::string WhatBenReadsWhilePlayingElsewhere() {
        friends = {&anna};
        Friend tablet(server.Address().ToString());
        tablet.Link->Account()->SignIn("ben", SecretText("secret word"));
        friends.push_back(&tablet);
        Until([&] { return tablet.Link->Room() && tablet.Room().Current(); });
        Join(tablet);
        std::string refusal;
        Until([&] {
            try {
                ben.Frame();
            } catch (const NoMatchError& error) {
                refusal = error.what();
            }
            return !refusal.empty();
        });
        anna.Coming = JoinMatch(anna.Link);
        UntilAll([](Friend& each) { return each.Match != nullptr; });
        EXPECT_NE(tablet.Match->Connection(), ConnectionState::Elsewhere);
        friends.pop_back();
        return refusal;
    }

    /// His first device has lost its line.
    void LetBenPlayOnWith(Friend& tablet) {
        road.Cut();
        Until([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
        tablet.Link->Account()->SignIn("ben", SecretText("secret word"));
        friends.push_back(&tablet);
        Until([&] { return tablet.Link->Room() && tablet.Room().Current(); });
        tablet.Coming = JoinMatch(tablet.Link);
        Until([&] { return tablet.Match != nullptr; });
    }

    /// It awaits everybody for as long as a busy machine takes.
    RunningServer server{{.Patience = {.Start = 600}}};
    RoughRoad road{server.Address().Port};
    Friend anna{"anna", server.Address().ToString()};
    Friend ben{"ben",
               ServerAddress{"localhost", road.Port(), server.Address().Key, server.Address().Secret}.ToString()};
    std::vector<Friend*> friends{&anna, &ben};
};

TEST_F(FriendsPlayTests, FromTheInvitationToTheResult) {
    BeginMatch(RoomMode::Pvp);
    const auto picture = ben.Match->Picture();
    EXPECT_EQ(picture->Players->size(), 2u);
    EXPECT_EQ(picture->Player.Faction, Faction::Vanguard);
    EXPECT_FALSE(picture->Buildings->empty());

    std::vector<Match::CommandAnswer> answers;
    const Subscription listening =
        ben.Match->Answered.Subscribe([&](const Match::CommandAnswer& answer) { answers.push_back(answer); });
    const std::int64_t yard = picture->Buildings->front().Key.Id;
    ben.Match->Submit(
        Match::CommandKind::SellBuilding,
        Match::Payload::Entity{{picture->View->Stamp.MatchUid, Match::EntityKind::Building, yard + 1000}});
    Until([&] { return !answers.empty(); });
    EXPECT_NE(answers.front().Result.Status, Match::CommandStatus::Accepted);

    anna.Match->Forfeit();
    EXPECT_EQ(anna.Match->Picture()->Verdict->Outcome, Match::MatchOutcome::Defeat);
    Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended; });
    EXPECT_EQ(ben.Match->Picture()->Verdict, (Match::MatchVerdict{Match::MatchOutcome::Victory, "abandon"}));
    ASSERT_EQ(ben.Match->Picture()->Missing->size(), 1u);
    EXPECT_EQ(ben.Match->Picture()->Missing->front().Reason, "abandon");
}

TEST_F(FriendsPlayTests, WhatAFullDiskRefusesIsAwardedOnceThereIsRoom) {
    ExpectFaults();
    BeginMatch(RoomMode::Pvp);
    {
        const FullDisk disk;
        const std::int64_t before = Faults::Total();
        anna.Match->Forfeit();
        Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended && Faults::Total() > before; });
    }
    const auto stamp = ben.Match->Picture()->View->Stamp;
    Until([&] {
        const auto profile = AccountStore(server.Folder()).Profile(ben.Link->Account()->Who().Owner);
        return profile.Latest && profile.Latest->Match == stamp;
    });
}

TEST_F(FriendsPlayTests, FourFriendsSeeEachOthersBasesAndFightOnWhenOneLeaves) {
    Friend cleo("cleo", server.Address().ToString());
    Friend dan("dan", server.Address().ToString());
    friends.insert(friends.end(), {&cleo, &dan});
    BeginMatch(RoomMode::Coop);
    const auto basesSeenBy = [](const Friend& viewer) {
        std::set<std::int64_t> owners;
        for (const auto& entity : *viewer.Match->Picture()->View->Entities) {
            if (entity->Key.Kind == Match::EntityKind::Building && entity->Team == 1) {
                owners.insert(entity->Owner);
            }
        }
        return owners.size();
    };
    UntilAll([&](Friend& each) { return basesSeenBy(each) == 4; });
    EXPECT_EQ(dan.Match->Picture()->Players->size(), 5u) << "and the computer";

    cleo.Match->Forfeit();
    Until([&] { return basesSeenBy(dan) == 3; });
    EXPECT_EQ(dan.Match->Picture()->Phase, MatchPhase::Running);
}

TEST_F(FriendsPlayTests, ASteeredUnitAnswersInTheNextFrameHoweverFarTheServer) {
    road.Delay = std::chrono::milliseconds(100);
    BeginMatch(RoomMode::Pvp);
    const auto harvester = std::ranges::find(*ben.Match->Picture()->View->Entities, Match::EntityKind::Unit,
                                             [](const auto& entity) { return entity->Key.Kind; });
    const Subscription listening = ben.Match->SteeringRefused.Subscribe([](Match::PossessionRefusal refusal) {
        EXPECT_NE(refusal, Match::PossessionRefusal::AlreadyPossessing) << "nobody is refused what they get";
    });
    Until([&] {
        if (!ben.Match->Picture()->Steered) {
            ben.Match->BeginSteering((*harvester)->Key);
        }
        return ben.Match->Picture()->Steered.has_value();
    });
    const auto shown = [&] { return ben.Match->Picture()->Steered->HeadingRadians; };
    const auto confirmed = [&] {
        return ben.Match->Picture()->View->Find(ben.Match->Picture()->Steered->Unit)->Heading;
    };
    const double before = shown();
    ben.Match->Steer({.MoveX = 1});
    ben.Frame();
    EXPECT_NE(shown(), before);
    EXPECT_EQ(confirmed(), before);
    Until([&] { return confirmed() != before; });
    ben.Match->Steer({});
    Until([&] { return std::fabs(shown() - confirmed()) < 1e-3; });
}

TEST_F(FriendsPlayTests, AUnitThatWasRefusedForSilenceIsNotGivenLater) {
    BeginMatch(RoomMode::Coop);
    Until([&] { return !ben.Match->Picture()->Harvesters->empty(); });
    bool isRefused = false;
    const Subscription listening =
        ben.Match->SteeringRefused.Subscribe([&](Match::PossessionRefusal) { isRefused = true; });
    road.Delay = std::chrono::seconds(1);
    ben.Match->BeginSteering(ben.Match->Picture()->Harvesters->front().Key);
    secondsSlept += 4;
    Until([&] { return isRefused; });
    // What the match says after this order, it says after both.
    const Match::EntityKey sold =
        std::ranges::find(*ben.Match->Picture()->Buildings, Name("PowerPlant"), &Match::BuildingSnapshot::DefinitionId)
            ->Key;
    ben.Match->Submit(Match::CommandKind::SellBuilding, Match::Payload::Entity{sold});
    Until([&] { return !ben.Match->Picture()->View->Find(sold); });
    EXPECT_FALSE(ben.Match->Picture()->Steered);
}

TEST_F(FriendsPlayTests, WhoAsksForAUnitOnceMoreOverABrokenLineIsRefusedAtOnce) {
    BeginMatch(RoomMode::Coop);
    Until([&] { return !ben.Match->Picture()->Harvesters->empty(); });
    const Match::EntityKey unit = ben.Match->Picture()->Harvesters->front().Key;
    bool isRefused = false;
    const Subscription listening =
        ben.Match->SteeringRefused.Subscribe([&](Match::PossessionRefusal) { isRefused = true; });
    ben.Match->BeginSteering(unit);
    road.Cut();
    Until([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
    ben.Match->BeginSteering(unit);
    ben.Match->Advance(0);
    EXPECT_TRUE(isRefused);
}

TEST_F(FriendsPlayTests, ABrokenLineTakesNoUnitFromWhoeverSteersItAndKeepsNoneThatTheyLeave) {
    BeginMatch(RoomMode::Coop);
    Until([&] { return !ben.Match->Picture()->Harvesters->empty(); });
    const auto picture = ben.Match->Picture();
    const Match::EntityKey sold =
        std::ranges::find(*picture->Buildings, Name("PowerPlant"), &Match::BuildingSnapshot::DefinitionId)->Key;
    road.Delay = std::chrono::milliseconds(500);
    ben.Match->BeginSteering(picture->Harvesters->front().Key);
    ben.Match->Submit(Match::CommandKind::SellBuilding, Match::Payload::Entity{sold});
    // Then the match has given the unit, too, and its word is on the way.
    Until([&] { return !anna.Match->Picture()->View->Find(sold); });
    bool isSeated = true;
    const auto playUntil = [&](const auto& holds) {
        Until([&] {
            if (isSeated && ben.Match->Picture()->Steered) {
                ben.Match->Steer({});
            }
            return holds();
        });
    };
    const auto playOn = [&] {
        const double before = ben.Match->Picture()->ElapsedSeconds;
        playUntil([&] { return ben.Match->Picture()->ElapsedSeconds > before + 1; });
    };
    for (const bool stays : {true, true, false}) {
        road.Cut();
        playUntil([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
        if (!stays) {
            ben.Match->EndSteering();
            isSeated = false;
        }
        road.Delay = std::chrono::milliseconds(0);
        road.Mend();
        playUntil([&] { return ben.Match->Connection() == ConnectionState::Connected; });
        playOn();
        EXPECT_EQ(ben.Match->Picture()->Steered.has_value(), stays);
    }
}

TEST_F(FriendsPlayTests, AfterACutLineTheMatchGoesOnWhereItIs) {
    road.Delay = std::chrono::milliseconds(75);
    road.BytesPerSecond = 40'000;
    BeginMatch(RoomMode::Coop);
    const double before = ben.Match->Picture()->ElapsedSeconds;
    const auto buildings = ben.Match->Picture()->Buildings;
    road.Cut();
    Until([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
    EXPECT_NE(anna.Match->Connection(), ConnectionState::Reconnecting);
    const auto& missing = [&]() -> const auto& {
        return *anna.Match->Picture()->Missing;
    };
    // On a busy machine, others may be silent for a moment, too.
    Until([&] {
        return std::ranges::any_of(missing(), [&](const Match::MissingPlayer& player) {
            return player.Owner == ben.Link->Account()->Who().Owner && player.SecondsLeft > 60;
        });
    });
    road.Mend();
    Until([&] { return ben.Match->Connection() == ConnectionState::Connected; });
    Until([&] { return missing().empty(); });
    EXPECT_GT(ben.Match->Picture()->ElapsedSeconds, before);
    EXPECT_EQ(ben.Match->Picture()->Buildings, buildings) << "what did not change is the same object";
}

TEST_F(FriendsPlayTests, OrdersAreCarriedOutOnceAlsoWhenTheLineIsCut) {
    BeginMatch(RoomMode::Coop);
    std::vector<Match::CommandStatus> answers;
    const Subscription listening = ben.Match->Answered.Subscribe(
        [&](const Match::CommandAnswer& answer) { answers.push_back(answer.Result.Status); });
    Until([&] { return !ben.Match->Picture()->Harvesters->empty(); });
    const auto picture = ben.Match->Picture();
    const Match::EntityKey sold =
        std::ranges::find(*picture->Buildings, Name("PowerPlant"), &Match::BuildingSnapshot::DefinitionId)->Key;
    road.Delay = std::chrono::milliseconds(500);
    ben.Match->Submit(Match::CommandKind::SellBuilding, Match::Payload::Entity{sold});
    Until([&] { return !anna.Match->Picture()->View->Find(sold); });
    // The answer is on its way, and so are more orders than the server lets in at once. None of them gets there.
    road.Delay = std::chrono::minutes(1);
    for (int i = 0; i < 20; ++i) {
        ben.Match->Submit(Match::CommandKind::Stop, Match::Payload::Units{{picture->Harvesters->front().Key.Id}});
    }
    road.Cut();
    Until([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
    road.Delay = std::chrono::milliseconds(0);
    road.Mend();
    Until([&] { return answers.size() == 21; });
    EXPECT_EQ(std::ranges::count(answers, Match::CommandStatus::Accepted), 13);
    EXPECT_EQ(answers.back(), Match::CommandStatus::Accepted) << "the latest counts";
}

TEST_F(FriendsPlayTests, OfMoreOrdersThanTheServerLetsInAtOnceTheLastCounts) {
    BeginMatch(RoomMode::Coop);
    std::map<std::int64_t, Match::CommandStatus> answers;
    const Subscription listening = ben.Match->Answered.Subscribe(
        [&](const Match::CommandAnswer& answer) { answers[answer.Result.Sequence] = answer.Result.Status; });
    Until([&] { return !ben.Match->Picture()->Harvesters->empty(); });
    const std::int64_t harvester = ben.Match->Picture()->Harvesters->front().Key.Id;
    for (int i = 0; i < 20; ++i) {
        ben.Match->Submit(Match::CommandKind::Stop, Match::Payload::Units{{harvester}});
    }
    Until([&] { return answers.size() == 20; });
    EXPECT_EQ(answers.rbegin()->second, Match::CommandStatus::Accepted);
}

TEST_F(FriendsPlayTests, TheNewestDeviceKeepsThePlaceUntilThePlayerTakesItBack) {
    BeginMatch(RoomMode::Pvp);
    Friend tablet(server.Address().ToString());
    LetBenPlayOnWith(tablet);
    road.Mend();
    Until([&] { return ben.Match->Connection() == ConnectionState::Elsewhere; });
    const double end = Now() + 3;
    Until([&] { return Now() > end; });
    EXPECT_NE(tablet.Match->Connection(), ConnectionState::Elsewhere) << "nobody takes it away by itself";
    EXPECT_EQ(ben.Match->Connection(), ConnectionState::Elsewhere);

    ben.Match->TakeBack();
    Until([&] { return ben.Match->Connection() == ConnectionState::Connected; });
    Until([&] { return tablet.Match->Connection() == ConnectionState::Elsewhere; });

    // From here on, nothing that ends the match has to do with the other device.
    road.Cut();
    Until([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
    ben.Room().Leave();
    road.Mend();
    Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended; });
    EXPECT_FALSE(ben.Match->Picture()->Verdict) << "nobody tells him how it ends";
}

TEST_F(FriendsPlayTests, WhoWakesWhileOthersAreAwaitedGetsIn) {
    CallForMatch(RoomMode::Pvp);
    JoinAndSleep(ben);
    anna.Coming = JoinMatch(anna.Link);
    UntilAll([](Friend& each) { return each.Match != nullptr; });
    EXPECT_EQ(ben.Match->Picture()->Phase, MatchPhase::Running);
}

TEST_F(FriendsPlayTests, WhoWakesWhileOthersAreAwaitedTakesTheMatchFromNoOtherDevice) {
    CallForMatch(RoomMode::Pvp);
    JoinAndSleep(ben);
    EXPECT_EQ(WhatBenReadsWhilePlayingElsewhere(), "connectionElsewhere");
}

TEST_F(FriendsPlayTests, NorDoesWhoHadJustBegunToJoinIt) {
    CallForMatch(RoomMode::Pvp);
    ben.Coming = JoinMatch(ben.Link);
    secondsSlept += LongSleep;
    EXPECT_EQ(WhatBenReadsWhilePlayingElsewhere(), "tps_failed");
}

TEST_F(FriendsPlayTests, WhoComesBackAfterTheEndLearnsHowItEndedWhateverTheirOtherDevicesDo) {
    BeginMatch(RoomMode::Pvp);
    Friend tablet(server.Address().ToString());
    LetBenPlayOnWith(tablet);
    anna.Match->Forfeit();
    Until([&] { return tablet.Match->Picture()->Phase == MatchPhase::Ended; });
    tablet.Match.reset();
    tablet.Coming = nullptr;
    Until([&] {
        tablet.Room().Watch();
        return !tablet.Room().Current();
    });

    road.Mend();
    Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended; });
    EXPECT_EQ(ben.Match->Picture()->Verdict, (Match::MatchVerdict{Match::MatchOutcome::Victory, "abandon"}));
}

TEST_F(FriendsPlayTests, AMatchCanBePutAsideWhileItsTicketIsAwaited) {
    BeginMatch(RoomMode::Pvp);
    anna.Match->Forfeit();
    Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended; });
    ben.Room().AskForTicket();
    ben.Room().PutAside();
    Until([&] { return !ben.Room().IsBusy(); });
    EXPECT_FALSE(ben.Room().TakeTicket());
    EXPECT_FALSE(ben.Room().Current());
    EXPECT_EQ(ben.Room().Trouble(), "");
}

TEST_F(FriendsPlayTests, WhoHasLostTheirServerFindsTheMatchOnceItAnswers) {
    BeginMatch(RoomMode::Pvp);
    ben.Match.reset();
    ben.Coming = nullptr;
    road.Cut();
    ben.Room().PutAside();
    Until([&] { return ben.Room().Trouble() == "online_unreachable"; });
    EXPECT_FALSE(ben.Room().Current());
    road.Mend();
    // Though nobody looks.
    Until([&] { return ben.Room().Current().has_value(); });
}

TEST_F(FriendsPlayTests, WhoGivesUpWithoutANetworkHasDoneSoOnceItIsBack) {
    BeginMatch(RoomMode::Pvp);
    road.Cut();
    Until([&] { return ben.Match->Connection() == ConnectionState::Reconnecting; });
    ben.Match->Forfeit();
    EXPECT_EQ(ben.Match->Connection(), ConnectionState::Connected) << "nothing is missing any more";
    ben.Match.reset();
    ben.Coming = nullptr;
    road.Mend();
    Until([&] { return anna.Match->Picture()->Phase == MatchPhase::Ended; });
    Until([&] { return !ben.Room().Current(); });
    EXPECT_EQ(ben.Room().Trouble(), "");
}

TEST_F(FriendsPlayTests, WhoSignsOutMayComeBackAndWhoDeletesTheirAccountHasLost) {
    BeginMatch(RoomMode::Pvp);
    ben.Match.reset();
    ben.Coming = nullptr;
    ben.Link->Account()->SignOut();
    Until([&] { return !ben.Link->Room(); });
    ben.Link->Account()->SignIn("ben", SecretText("secret word"));
    Until([&] { return ben.Link->Room() && ben.Room().Current(); });
    ben.Coming = JoinMatch(ben.Link);
    Until([&] { return ben.Match != nullptr; });
    EXPECT_EQ(ben.Match->Picture()->Phase, MatchPhase::Running);

    ben.Link->Account()->Delete(SecretText("secret word"));
    Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended; });
    EXPECT_EQ(ben.Match->Picture()->Verdict->Outcome, Match::MatchOutcome::Defeat);
    Until([&] { return anna.Match->Picture()->Phase == MatchPhase::Ended; });
}

TEST_F(FriendsPlayTests, WhoIsRemovedHasLostAndIsSignedOut) {
    BeginMatch(RoomMode::Coop);
    AccountStore(server.Folder()).Remove("ben");
    Until([&] { return ben.Match->Picture()->Phase == MatchPhase::Ended; });
    EXPECT_EQ(ben.Match->Picture()->Verdict->Outcome, Match::MatchOutcome::Defeat);
    ben.Room().Refresh();
    Until([&] { return ben.Link->Account()->Now() == Account::State::Dismissed; });
    EXPECT_EQ(anna.Match->Picture()->Phase, MatchPhase::Running);
}

TEST_F(FriendsPlayTests, OnlyWhatIsNotedWithLeaveReachesTheServer) {
    Telemetry telemetry("1.0", "test");
    double now = 0;
    const auto work = [&] { telemetry.Update(now += 31, ben.Link->Http()); };
    const auto reports = [&] {
        std::ifstream file(server.Folder() / "reports.jsonl");
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    telemetry.Track("too_early", {});
    work();
    telemetry.SetAllowed(true);
    telemetry.Track("session_start", {{"cores", std::int64_t{8}}});
    Until([&] {
        work();
        return !reports().empty();
    });
    telemetry.Track("too_late", {});
    telemetry.SetAllowed(false);
    Log::Exception("Test", "too_late");
    telemetry.SetAllowed(false);
    telemetry.SetAllowed(true);
    telemetry.Track("again", {});
    Until([&] {
        work();
        return reports().find("again") != std::string::npos;
    });
    EXPECT_NE(reports().find(R"({"e":"session_start","cores":8})"), std::string::npos);
    EXPECT_EQ(reports().find("too_"), std::string::npos);

    for (int i = 0; i < 3; ++i) {
        Log::Exception("Test", "the bridge is gone\n  at ordovan+0x1f");
    }
    telemetry.Hurry();
    Until([&] {
        telemetry.Update(now, ben.Link->Http());
        return !telemetry.IsSending();
    });
    const std::string last = reports();
    EXPECT_NE(last.find(R"({"e":"error","kind":"Exception","hash":")"), std::string::npos) << last;
    EXPECT_NE(last.find(R"("msg":"[Test] the bridge is gone","stack":"  at ordovan+0x1f"})"), std::string::npos);
    EXPECT_NE(last.find(R"("repeat":2})"), std::string::npos);
}

}  // namespace
}  // namespace Ordovan::Server
