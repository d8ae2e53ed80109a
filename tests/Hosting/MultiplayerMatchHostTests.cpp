#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/Multiplayer/MultiplayerMatchHost.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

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
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            EXPECT_EQ(Host->Advance(0.1).Status, FrameStatus::Advanced);
        }
    }
    CommandResult Place(HumanSeat& player, std::int64_t sequence, std::string type, int x, int z) {
        const MatchStamp& stamp = Host->Match().Rules().Stamp();
        return player.Submit({stamp.MatchUid, stamp.Epoch, sequence, CommandKind::PlaceBuilding,
                              Payload::Placement{std::move(type), x, z}});
    }
    std::size_t CountOf(std::int64_t owner) const {
        const auto entities = Host->Match().Rules().State().SnapshotEntities();
        return static_cast<std::size_t>(std::ranges::count(*entities, owner, &EntityState::Owner));
    }

    /// What fate has in store for the players.
    MatchRules& Rules() { return const_cast<MatchRules&>(Host->Match().Rules()); }
    EntityKey Add(std::int64_t owner, double x, double z) {
        return Rules().Authority.TryAddEntity(EntityKind::Unit, "MediumTank", owner, {x, 0, z}, 200, 200).value();
    }
    void TakeBase(std::int64_t owner) {
        for (const BuildingSnapshot& building : Rules().Buildings.SnapshotBuildings()) {
            if (building.Owner == owner) {
                Rules().Buildings.DestroyBuilding(building.Key);
            }
        }
    }

    std::function<void()> Meddle;
    std::shared_ptr<const MapBlueprint> Map = std::make_shared<const MapBlueprint>(SmallBattlefield());
    std::vector<RosterEntry> Roster{
        {Anna, 1, ActorNamespace::Human}, {Bela, 2, ActorNamespace::Human}, {Computer, 2, ActorNamespace::Ai}};
    std::optional<MultiplayerMatchHost> Host{std::in_place, Map, Roster, Options()};
};

TEST_F(MultiplayerMatchHostTests, StartsWhenEveryHumanIsThere) {
    EXPECT_FALSE(Host->Connect(Computer));
    EXPECT_FALSE(Host->Connect(77));
    EXPECT_TRUE(Host->Connect(Anna));
    EXPECT_FALSE(Host->Start());
    EXPECT_TRUE(Host->Connect(Bela));
    Host->Disconnect(Anna);
    EXPECT_FALSE(Host->Start());
    Host->Connect(Anna);
    EXPECT_TRUE(Host->Start());
    EXPECT_FALSE(Host->Start());
    EXPECT_FALSE(Host->DepartureOf(Anna));
}

TEST_F(MultiplayerMatchHostTests, WhoeverDoesNotComeForfeits) {
    HumanSeat& anna = *Host->Connect(Anna);
    EXPECT_TRUE(Host->StartWithoutMissing());
    EXPECT_EQ(Host->DepartureOf(Bela)->Reason, "absent");
    EXPECT_EQ(CountOf(Bela), 0u);
    Play(1);
    EXPECT_EQ(anna.TakePicture()->Phase, MatchPhase::Running) << "a computer is left";
}

TEST_F(MultiplayerMatchHostTests, EveryPlayerHearsOfTheirOwnCommandsAndSeesWhatIsTheirs) {
    HumanSeat& anna = *Host->Connect(Anna);
    HumanSeat& bela = *Host->Connect(Bela);
    Host->Start();
    EXPECT_EQ(Place(anna, 1, "Barracks", 10, 20).Status, CommandStatus::Queued);
    EXPECT_EQ(Place(bela, 1, "NuclearSilo", 50, 40).Status, CommandStatus::Queued);
    Play(0.1);
    const auto toAnna = anna.Feedback().TakeAnswers();
    ASSERT_EQ(toAnna.size(), 1u);
    EXPECT_EQ(toAnna[0].Result.Status, CommandStatus::Accepted);
    EXPECT_EQ(anna.TakePicture()->Buildings->size(), 4u);
    EXPECT_EQ(anna.TakePicture()->View->ViewerTeam, 1);
    const auto toBela = bela.Feedback().TakeAnswers();
    ASSERT_EQ(toBela.size(), 1u);
    EXPECT_EQ(toBela[0].Result.Status, CommandStatus::Refused);
    EXPECT_EQ(toBela[0].Result.Reason, SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(bela.TakePicture()->Buildings->size(), 3u);
    EXPECT_EQ(bela.TakePicture()->View->ViewerTeam, 2);
}

TEST_F(MultiplayerMatchHostTests, WhoeverComesBackFindsWhatTheyKnew) {
    HumanSeat& anna = *Host->Connect(Anna);
    Host->Connect(Bela);
    Host->Start();
    const EntityKey scout = Add(Anna, 390, 390);
    Play(1);
    const auto enemyBuildings = [&] {
        return std::ranges::count_if(*anna.TakePicture()->View->Entities, [](const auto& entity) {
            return entity->Team == 2 && entity->Key.Kind == EntityKind::Building;
        });
    };
    const auto known = enemyBuildings();
    EXPECT_GT(known, 0);
    Place(anna, 7, "Barracks", 10, 20);
    Place(anna, 8, "Sofa", 10, 20);
    Rules().Combat.ApplyHazardDamage(scout, 1e9, DamageCause::Cannon, {});
    Host->Disconnect(Anna);
    Play(20);

    ASSERT_EQ(Host->Connect(Anna), &anna);
    EXPECT_TRUE(anna.Feedback().TakeAnswers().empty()) << "meant for nobody by now";
    EXPECT_TRUE(anna.TakePicture()->View->Readouts->empty());
    EXPECT_EQ(enemyBuildings(), known);
    EXPECT_EQ(anna.LastSequence(), 7);
    EXPECT_EQ(anna.Feedback().AcceptedActions(), 1);
    EXPECT_EQ(Place(anna, 8, "PowerPlant", 4, 20).Status, CommandStatus::Queued);
}

TEST_F(MultiplayerMatchHostTests, WhoeverWasGoneForAMomentLearnsWhatTheyHaveLost) {
    HumanSeat& anna = *Host->Connect(Anna);
    Host->Connect(Bela);
    Host->Start();
    const EntityKey scout = Add(Anna, 390, 390);
    Play(20);
    anna.TakePicture();
    Host->Disconnect(Anna);
    Rules().Combat.ApplyHazardDamage(scout, 1, DamageCause::Cannon, {});
    Rules().Combat.ApplyHazardDamage(scout, 1e9, DamageCause::Cannon, {});
    Play(10);
    Host->Connect(Anna);
    const auto readouts = anna.TakePicture()->View->Readouts;
    ASSERT_EQ(readouts->size(), 1) << "hundreds of shots would be too much beside a whole picture";
    EXPECT_EQ(readouts->front().Kind, CombatReadoutKind::Destroyed);
    EXPECT_TRUE(anna.TakePicture()->View->Readouts->empty());
}

TEST_F(MultiplayerMatchHostTests, WhatALeaverHadCapturedWaitsForTheirTeamMate) {
    Host->Connect(Anna);
    Host->Connect(Bela);
    Host->Start();
    ASSERT_TRUE(Rules().ControlPoints.TryAdd({ControlPointKind::FuelDepot, {60, 60, 2, 2}}));
    const auto holder = [&] { return Rules().ControlPoints.Snapshot().back().Owner; };
    const EntityKey derrick = Rules().Buildings.TryCreateStartingBuilding(Bela, "OilDerrick", {40, 40}).value();
    Add(Bela, 488, 474);
    Play(11);
    ASSERT_EQ(holder(), Bela);
    Host->Forfeit(Bela);
    EXPECT_EQ(holder(), 0);
    ASSERT_TRUE(Rules().State().TryGetLiving(derrick));
    EXPECT_EQ(Rules().State().TryGetLiving(derrick)->Owner, 0);
    Add(Anna, 488, 474);
    Play(11);
    EXPECT_EQ(holder(), Anna);
}

TEST_F(MultiplayerMatchHostTests, WhoeverGivesUpLosesAllAndSeesIt) {
    HumanSeat& anna = *Host->Connect(Anna);
    HumanSeat& bela = *Host->Connect(Bela);
    EXPECT_FALSE(Host->Forfeit(Anna)) << "in the lobby";
    Host->Start();
    ASSERT_TRUE(Rules().Buildings.TryCreateStartingBuilding(Bela, "Airfield", {30, 4}));
    Play(3);
    bela.Submit(CommandKind::Airdrop, Payload::At{{300, 0, 300}});
    Play(0.5);
    EXPECT_FALSE(Host->FactsFor(Bela));
    EXPECT_TRUE(Host->Forfeit(Bela));
    EXPECT_FALSE(Host->Forfeit(Bela));
    EXPECT_EQ(bela.Submit(CommandKind::Airdrop, Payload::At{{300, 0, 300}}).Status, CommandStatus::Unauthorized);
    Play(5);
    EXPECT_EQ(CountOf(Bela), 0u) << "soldiers on their way, too";
    EXPECT_FALSE(Host->Match().Referee().Result()) << "their team still has a player";

    const auto sees = [&](std::int64_t owner) {
        const auto picture = Host->Connect(owner)->TakePicture();
        return std::pair(picture->Phase, picture->Verdict);
    };
    EXPECT_EQ(sees(Bela), std::pair(MatchPhase::Ended, std::optional(MatchVerdict{MatchOutcome::Defeat, "abandon"})));
    EXPECT_EQ(sees(Anna), std::pair(MatchPhase::Running, std::optional<MatchVerdict>()));
    TakeBase(Computer);
    Play(2);
    Host->Disconnect(Anna);
    EXPECT_EQ(sees(Anna), std::pair(MatchPhase::Ended, std::optional(MatchVerdict{MatchOutcome::Victory, "bases"})));
    EXPECT_EQ(sees(Bela).second->Outcome, MatchOutcome::Defeat);

    const auto facts = Host->FactsFor(Bela);
    EXPECT_EQ(facts->Outcome, OnlineRewardOutcome::Forfeit);
    EXPECT_EQ(facts->Mode, OnlineRewardMode::Pvp);
    EXPECT_NEAR(facts->ElapsedSeconds, 3.5, 0.3);
    EXPECT_EQ(facts->AcceptedActions, 1);
    EXPECT_EQ(Host->FactsFor(Anna)->Outcome, OnlineRewardOutcome::Win);
    EXPECT_FALSE(Host->FactsFor(Computer));
    EXPECT_EQ(anna.Feedback().AcceptedActions(), 0);
}

TEST_F(MultiplayerMatchHostTests, NoPlaceIsNearerToTheDerricks) {
    const std::vector<RosterEntry> duel{{Anna, 1, ActorNamespace::Human}, {Bela, 2, ActorNamespace::Human}};
    for (std::uint32_t seed = 1; seed <= 6; ++seed) {
        const auto map = std::make_shared<const MapBlueprint>(MapGenerator::Generate("temperate", seed));
        const MultiplayerMatchHost host(map, duel);
        const auto& sites = map->BaseSites();
        int derricks = 0;
        double lead = 0;
        for (const BuildingSnapshot& building : host.Match().Rules().Buildings.SnapshotBuildings()) {
            if (building.Owner == 0) {
                const WorldPosition place = building.Footprint.Centre(TestGrid::CellSize);
                lead += GroundDistance(place, sites[0].Position) - GroundDistance(place, sites[1].Position);
                ++derricks;
            }
        }
        EXPECT_EQ(derricks, 3) << seed;
        EXPECT_LT(std::fabs(lead), 60) << seed;
    }
}

TEST_F(MultiplayerMatchHostTests, ThereIsCrystalForAllWhoPlay) {
    const auto most = [&] { return Rules().Economy.SnapshotResources()->front().MaxAmount; };
    EXPECT_EQ(most(), 750) << "for three";
    Host.emplace(Map, std::vector(Roster.begin(), Roster.begin() + 2), Options());
    EXPECT_EQ(most(), 500);
}

TEST_F(MultiplayerMatchHostTests, WhoeverIsWipedOutSharesTheResultOfTheirFriendEvenAfterLeaving) {
    Host->Connect(Anna);
    Host->Connect(Bela);
    Host->Start();
    Play(3);
    TakeBase(Bela);
    Play(2);
    EXPECT_TRUE(Host->Forfeit(Bela));
    EXPECT_FALSE(Host->FactsFor(Bela)) << "not decided yet";
    TakeBase(Anna);
    Play(2);
    EXPECT_EQ(Host->FactsFor(Bela)->Outcome, OnlineRewardOutcome::Win);
    EXPECT_EQ(Host->Connect(Bela)->TakePicture()->Verdict, (MatchVerdict{MatchOutcome::Victory, "bases"}));
    EXPECT_EQ(Host->FactsFor(Anna)->Outcome, OnlineRewardOutcome::Loss);
}

TEST_F(MultiplayerMatchHostTests, TheWinnerLearnsThatTheOthersHaveLeft) {
    Host.emplace(Map, std::vector(Roster.begin(), Roster.begin() + 2), Options());
    HumanSeat& anna = *Host->Connect(Anna);
    HumanSeat& bela = *Host->Connect(Bela);
    Host->Start();
    Play(1);
    Host->Forfeit(Bela, "connection");
    EXPECT_EQ(anna.TakePicture()->Verdict, (MatchVerdict{MatchOutcome::Victory, "abandon"}));
    EXPECT_EQ(bela.TakePicture()->Verdict, (MatchVerdict{MatchOutcome::Defeat, "connection"}));
}

TEST_F(MultiplayerMatchHostTests, TheClockFollowsTimeEvenWhenTheMatchCannot) {
    EXPECT_EQ(Host->Advance(0.5), (AdvanceReport{FrameStatus::Advanced, 0.5, 0.2}));
    EXPECT_EQ(Host->Match().Rules().Clock.Now, 0.5);
    EXPECT_EQ(Host->Advance(-0.1).Status, FrameStatus::InvalidElapsedTime);
}

TEST_F(MultiplayerMatchHostTests, NobodyChangesWhoPlaysDuringAnAdvance) {
    Host->Connect(Anna);
    Host->Connect(Bela);
    Host->Start();
    bool hasMeddled = false;
    Meddle = [&] {
        hasMeddled = true;
        EXPECT_EQ(Host->Advance(0.1).Status, FrameStatus::Reentrant);
        EXPECT_FALSE(Host->Connect(Anna));
        Host->Disconnect(Anna);
        EXPECT_FALSE(Host->Forfeit(Anna));
    };
    for (int i = 0; i < 20 && !hasMeddled; ++i) {
        Host->Advance(0.1);
    }
    EXPECT_TRUE(hasMeddled);
    EXPECT_TRUE(Host->IsConnected(Anna));
    EXPECT_FALSE(Host->DepartureOf(Anna));
}

TEST_F(MultiplayerMatchHostTests, WhoeverDiesIsNoLongerSteered) {
    HumanSeat& anna = *Host->Connect(Anna);
    Host->Connect(Bela);
    Host->Start();
    const EntityKey scout = Add(Anna, 390, 390);
    anna.BeginSteering(scout);
    EXPECT_TRUE(anna.TakePicture()->Steered);
    Rules().Combat.ApplyHazardDamage(scout, 1e9, DamageCause::Cannon, {});
    EXPECT_FALSE(anna.TakePicture()->Steered) << "else the player is told why it stands";
}

TEST_F(MultiplayerMatchHostTests, AUnitStandsStillWhenItsPlayerFallsSilent) {
    HumanSeat& anna = *Host->Connect(Anna);
    HumanSeat& bela = *Host->Connect(Bela);
    Host->Start();
    const auto entities = Host->Match().Rules().State().SnapshotEntities();
    const EntityKey harvester = std::ranges::find_if(*entities, [](const EntityState& entity) {
                                    return entity.Owner == Anna && entity.Key.Kind == EntityKind::Unit;
                                })->Key;
    const auto place = [&] { return Host->Match().Rules().State().TryGetEntity(harvester)->Position; };

    bela.BeginSteering(harvester);
    EXPECT_EQ(bela.Feedback().TakeSteeringRefusals(), std::deque{PossessionRefusal::NotOwned});

    anna.BeginSteering(harvester);
    EXPECT_EQ(anna.TakePicture()->Steered->Unit, harvester);
    anna.Steer({.Unit = harvester, .Seq = 1, .MoveZ = 1});
    const WorldPosition start = place();
    Play(0.4);
    EXPECT_NE(place(), start);
    Play(0.4);
    const WorldPosition last = place();
    Play(1);
    EXPECT_EQ(place(), last);
    // From afar, the unit isn't named.
    anna.Steer({.Seq = 2, .MoveZ = 1});
    Play(0.3);
    EXPECT_NE(place(), last);
    // A line that mends soon takes no unit away. Whoever stays away leaves it to itself.
    const auto isSteered = [&] { return Host->Match().Rules().Possession.IsPossessed(harvester); };
    Host->Disconnect(Anna);
    Play(2);
    Host->Connect(Anna);
    EXPECT_TRUE(isSteered());
    Host->Disconnect(Anna);
    Play(11);
    EXPECT_FALSE(isSteered());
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
