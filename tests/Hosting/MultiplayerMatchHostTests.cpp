#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/Multiplayer/MultiplayerMatchHost.h"

namespace Ordovan::Hosting {

using namespace Core;
namespace {

using Player = std::shared_ptr<MultiplayerRecipient>;

class MultiplayerMatchHostTests : public ::testing::Test {
protected:
    static constexpr std::int64_t Anna = 1;
    static constexpr std::int64_t Bela = 2;
    static constexpr std::int64_t Computer = -1;

    /// Calls back into the host in the middle of an advance.
    class Meddler final : public IHostAiDriver {
    public:
        explicit Meddler(std::function<void()>& meddle) : meddle_(meddle) {}
        void Tick(double, double) override {
            if (const auto meddle = std::exchange(meddle_, nullptr)) {
                meddle();
            }
        }

    private:
        std::function<void()>& meddle_;
    };

    MatchOptions Options() {
        MatchOptions options;
        options.NeutralDerricks = false;
        options.AiFactory = [this](const HostAiContext&) { return std::make_unique<Meddler>(Meddle); };
        return options;
    }
    Player Join(std::int64_t owner) {
        Player player = Host->ConnectHuman(owner);
        player->SetReady(true);
        return player;
    }
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            EXPECT_EQ(Host->Advance(0.1).Status, FrameStatus::Advanced);
        }
    }
    CommandResult Place(const Player& player, std::int64_t sequence, std::string type, int x, int z) {
        const MatchStamp& stamp = Host->Match().Rules().Stamp();
        return player->Submit({stamp.MatchUid, stamp.Epoch, sequence, CommandKind::PlaceBuilding,
                               Payload::Placement{std::move(type), x, z}});
    }
    std::size_t CountOf(std::int64_t owner) const {
        const auto entities = Host->Match().Rules().State().SnapshotEntities();
        return static_cast<std::size_t>(std::ranges::count(*entities, owner, &EntityState::Owner));
    }

    std::function<void()> Meddle;
    std::shared_ptr<const MapBlueprint> Map = std::make_shared<const MapBlueprint>(SmallBattlefield());
    std::vector<RosterEntry> Roster{
        {Anna, 1, ActorNamespace::Human}, {Bela, 2, ActorNamespace::Human}, {Computer, 2, ActorNamespace::Ai}};
    std::optional<MultiplayerMatchHost> Host{std::in_place, Map, Roster, Options()};
};

TEST_F(MultiplayerMatchHostTests, StartsWhenEveryHumanIsThereAndReady) {
    const Player anna = Join(Anna);
    EXPECT_FALSE(Host->Start());
    const Player bela = Host->ConnectHuman(Bela);
    EXPECT_FALSE(Host->Start());
    bela->SetReady(true);
    EXPECT_TRUE(Host->Start());
    EXPECT_FALSE(Host->Start());
    EXPECT_FALSE(anna->SetReady(false));
    EXPECT_FALSE(Host->ConnectHuman(Computer));
    EXPECT_FALSE(Host->ConnectHuman(77));
}

TEST_F(MultiplayerMatchHostTests, EveryPlayerHearsOfHisOwnCommandsAndSeesWhatIsHis) {
    const Player anna = Join(Anna);
    const Player bela = Join(Bela);
    Host->Start();
    EXPECT_EQ(Place(anna, 1, "Barracks", 10, 20).Status, CommandStatus::Queued);
    EXPECT_EQ(Place(bela, 1, "NuclearSilo", 50, 40).Status, CommandStatus::Queued);
    Play(0.1);
    const auto toAnna = anna->Feedback().TakeAnswers();
    ASSERT_EQ(toAnna.size(), 1u);
    EXPECT_EQ(toAnna[0].Result.Status, CommandStatus::Accepted);
    EXPECT_EQ(anna->TakePicture()->Buildings->size(), 4u);
    EXPECT_EQ(anna->TakePicture()->View->ViewerTeam, 1);
    const auto toBela = bela->Feedback().TakeAnswers();
    ASSERT_EQ(toBela.size(), 1u);
    EXPECT_EQ(toBela[0].Result.Status, CommandStatus::Refused);
    EXPECT_EQ(toBela[0].Result.Reason, SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(bela->TakePicture()->Buildings->size(), 3u);
    EXPECT_EQ(bela->TakePicture()->View->ViewerTeam, 2);
}

TEST_F(MultiplayerMatchHostTests, WhoConnectsAnewTakesTheSeat) {
    const Player before = Join(Anna);
    Join(Bela);
    Host->Start();
    const Player after = Host->ConnectHuman(Anna);
    EXPECT_FALSE(before->IsConnected());
    EXPECT_EQ(Place(before, 1, "Barracks", 10, 20).Status, CommandStatus::Unauthorized);
    EXPECT_FALSE(before->TakePicture());
    EXPECT_FALSE(Host->Disconnect(*before));

    EXPECT_EQ(Place(after, 1, "Barracks", 10, 20).Status, CommandStatus::Queued);
    Play(0.1);
    EXPECT_EQ(after->Feedback().TakeAnswers().size(), 1u);
    EXPECT_TRUE(before->Feedback().TakeAnswers().empty());

    Host.reset();
    EXPECT_FALSE(after->IsConnected());
    EXPECT_FALSE(after->TakePicture());
}

TEST_F(MultiplayerMatchHostTests, WhoGivesUpLosesAllAndCannotReturn) {
    Join(Anna);
    Join(Bela);
    EXPECT_FALSE(Host->Forfeit(Anna)) << "in the lobby";
    Host->Start();
    EXPECT_TRUE(Host->Forfeit(Bela));
    EXPECT_TRUE(Host->HasForfeited(Bela));
    EXPECT_FALSE(Host->Forfeit(Bela));
    EXPECT_FALSE(Host->ConnectHuman(Bela));
    EXPECT_EQ(CountOf(Bela), 0u);
    EXPECT_FALSE(Host->Match().Referee().Result()) << "his team still has a player";
    EXPECT_TRUE(Host->Forfeit(Anna));
    EXPECT_EQ(Host->Match().Referee().VerdictFor(2), (MatchVerdict{MatchOutcome::Victory, "bases"}));
    EXPECT_EQ(Host->Match().FaultCount(), 0);
}

TEST_F(MultiplayerMatchHostTests, TheClockFollowsTimeEvenWhenTheMatchCannot) {
    EXPECT_EQ(Host->Advance(0.5), (AdvanceReport{FrameStatus::Advanced, 0.5, 0.2}));
    EXPECT_EQ(Host->Match().Rules().Clock.Now, 0.5);
    EXPECT_EQ(Host->Advance(-0.1).Status, FrameStatus::InvalidElapsedTime);
}

TEST_F(MultiplayerMatchHostTests, NobodyChangesWhoPlaysDuringAnAdvance) {
    const Player anna = Join(Anna);
    Join(Bela);
    Host->Start();
    bool hasMeddled = false;
    Meddle = [&] {
        hasMeddled = true;
        EXPECT_EQ(Host->Advance(0.1).Status, FrameStatus::Reentrant);
        EXPECT_FALSE(Host->ConnectHuman(Anna));
        EXPECT_FALSE(Host->Disconnect(*anna));
        EXPECT_FALSE(Host->Forfeit(Anna));
        EXPECT_FALSE(anna->TryBeginPossession(1));
        Host->Retire();
        EXPECT_TRUE(anna->IsConnected());
    };
    for (int i = 0; i < 20 && !hasMeddled; ++i) {
        Host->Advance(0.1);
    }
    EXPECT_TRUE(hasMeddled);
    EXPECT_TRUE(Host->Match().IsRetired());
    EXPECT_FALSE(anna->IsConnected());
}

TEST_F(MultiplayerMatchHostTests, AUnitStandsStillWhenItsPlayerFallsSilent) {
    const Player anna = Join(Anna);
    const Player bela = Join(Bela);
    Host->Start();
    const auto entities = Host->Match().Rules().State().SnapshotEntities();
    const EntityKey harvester = std::ranges::find_if(*entities, [](const EntityState& entity) {
                                    return entity.Owner == Anna && entity.Key.Kind == EntityKind::Unit;
                                })->Key;
    const auto place = [&] { return Host->Match().Rules().State().TryGetEntity(harvester)->Position; };

    EXPECT_FALSE(bela->TryBeginPossession(harvester.Id));
    EXPECT_FALSE(bela->TryBeginPossession(harvester.Id));
    EXPECT_EQ(bela->Refusal(), (SteeringRefusal{PossessionRefusal::NotOwned, 2}));

    ASSERT_TRUE(anna->TryBeginPossession(harvester.Id));
    EXPECT_EQ(anna->TakePicture()->Steered->Unit, harvester);
    ASSERT_TRUE(anna->SubmitPossessionInput({.Unit = harvester, .Seq = 1, .MoveZ = 1}));
    const WorldPosition start = place();
    Play(0.4);
    EXPECT_NE(place(), start);
    Play(0.4);
    const WorldPosition last = place();
    Play(1);
    EXPECT_EQ(place(), last);
    EXPECT_TRUE(anna->SubmitPossessionInput({.Unit = harvester, .Seq = 2, .MoveZ = 1}));
    Play(0.3);
    EXPECT_NE(place(), last);
    EXPECT_TRUE(Host->Disconnect(*anna));
    EXPECT_FALSE(Host->Match().Rules().Possession.IsPossessed(harvester));
}

TEST_F(MultiplayerMatchHostTests, OnlyRealContestsOfHumansAreHosted) {
    const auto message = [&](std::vector<RosterEntry> roster) -> std::string {
        try {
            MultiplayerMatchHost(Map, std::move(roster));
        } catch (const ArgumentError& error) {
            return error.what();
        }
        return "";
    };
    const RosterEntry anna = Roster[0];
    const RosterEntry bela = Roster[1];
    const std::string few = "Two to four humans and at least two opposing teams required.";
    EXPECT_EQ(message({anna, bela}), "");
    EXPECT_EQ(message({anna, {Computer, 2, ActorNamespace::Ai}}), few);
    EXPECT_EQ(message({anna, {Bela, 1, ActorNamespace::Human}}), few);
    EXPECT_EQ(message({anna, bela, {7, 2, ActorNamespace::Ai}}), "Invalid admitted roster.");
    EXPECT_EQ(message({anna, bela, {7, 2, ActorNamespace::Human, false}}), "Invalid admitted roster.");
    EXPECT_EQ(message({anna, {Bela, 3, ActorNamespace::Human}}),
              "Every participating team needs a blueprint base site.");
}

}  // namespace
}  // namespace Ordovan::Hosting
