// Matches of a special kind, as the application plays them.

#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Definitions/FactionDefinitions.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/LocalMatchHost.h"

namespace Ordovan::Hosting {
namespace {

// Blitz

class BlitzTests : public ::testing::Test {
protected:
    BlitzTests() { Hosted.Match.Start(); }
    void PlayToTheEnd() {
        Hosted.Play(1);
        Hosted.Match.Advance(0.1, ModeDefinitions::Blitz.Duration - 2);
        EXPECT_FALSE(Hosted.Match.Referee().Result());
        Hosted.Play(1);
    }

    HostedMatch Hosted{SmallMatch(MatchKind::Blitz)};
    const MatchReferee& Referee = Hosted.Match.Referee();
};

TEST_F(BlitzTests, NobodyWinsWhenBothBasesStandAtTheEnd) {
    PlayToTheEnd();
    EXPECT_EQ(Referee.ResultCodeFor(1), "draw:timeout");
    EXPECT_NEAR(Referee.ElapsedSeconds(), 420, 0.2);
}

TEST_F(BlitzTests, ABaseOnWheelsIsNoneAtTheEnd) {
    Hosted.Add(HostedMatch::Human, "MCV", 100, 300);
    Hosted.TakeBase(HostedMatch::Human);
    PlayToTheEnd();
    EXPECT_EQ(Referee.ResultCodeFor(1), "defeat:bases");
    EXPECT_EQ(Referee.ResultCodeFor(2), "victory:bases");
}

TEST(BlitzHostTests, TellsTheTimeAndWhatToPlayAgain) {
    const MatchSetup setup = SmallMatch();
    LocalMatchHost host(setup.Blueprint, setup.Roster, MatchKind::Blitz);
    EXPECT_EQ(host.BlitzRemainingSeconds(), 420);
    host.Start();
    EXPECT_EQ(host.Own().GetEconomy()->Credits, 15000);
    host.Advance(0.2);
    EXPECT_NEAR(host.BlitzRemainingSeconds(), 419.8, 1e-9);
    EXPECT_FALSE(host.CaptureBlitzReplay());
    host.Forfeit();
    EXPECT_EQ(host.ResultCode(), "defeat:abandon");
    EXPECT_EQ(host.CaptureBlitzReplay(), (BlitzReplayMetadata{setup.Blueprint->Biome(), "normal"}));

    EXPECT_THROW(LocalMatchHost(setup.Blueprint, {{1, 1, ActorNamespace::Human}}, MatchKind::Blitz), ArgumentError);
}

// Training

class TrainingMatchTests : public ::testing::Test {
protected:
    TrainingMatchTests() { Host.Start(); }

    TrainingSnapshot Lesson() { return Host.Training()->Snapshot(); }
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            Host.Advance(0.1);
        }
    }
    /// Plays until the lesson has reached this step.
    bool Reaches(int step, double seconds) {
        for (double played = 0; played < seconds && Lesson().Step + 1 < step; played += 0.5) {
            Play(0.5);
        }
        return Lesson().Step + 1 == step;
    }
    void Order(CommandKind kind, CommandPayload payload) {
        EXPECT_EQ(Host.Ingress().Submit(kind, std::move(payload)).Status, CommandStatus::Queued);
        Play(0.1);
        const auto refusal = Host.Feedback().TryPollRefusal();
        EXPECT_FALSE(refusal) << static_cast<int>(refusal->Reason);
    }
    std::vector<std::int64_t> Units(std::int64_t owner, std::string_view type) {
        std::vector<std::int64_t> ids;
        const auto entities = Host.State().SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.Owner == owner && entity.DefinitionId == type) {
                ids.push_back(entity.Key.Id);
            }
        }
        return ids;
    }
    std::vector<std::int64_t> Squad() { return Units(HostedMatch::Human, "Minigunner"); }
    EntityKey Building(std::string_view type) {
        return {Host.Stamp().MatchUid, EntityKind::Building, Units(HostedMatch::Human, type).at(0)};
    }
    bool Select() { return Host.Training()->ReportSelection(Lesson().Attempt, Lesson().Scenario.MarkedUnit); }

    MatchSetup Setup = SmallMatch();
    LocalMatchHost Host{Setup.Blueprint, Setup.Roster, MatchKind::Training};
};

TEST_F(TrainingMatchTests, ThePlayerLearnsInSixSteps) {
    const TrainingAnchors anchors = Host.Training()->Anchors().value();
    EXPECT_EQ(Squad().size(), 3u);
    const auto outpost = Host.State().TryGetEntity(Lesson().Scenario.Outpost);
    EXPECT_EQ(outpost->HitPoints, TrainingRules::OutpostHp);

    ASSERT_TRUE(Select());
    Order(CommandKind::AttackMove, CommandPayload::UnitsAt(Squad(), anchors.Target));
    ASSERT_TRUE(Reaches(3, 60)) << "the target falls";

    Order(CommandKind::PlaceBuilding, CommandPayload::Placement("Barracks", 10, 20));
    ASSERT_TRUE(Reaches(4, 60)) << "the barracks are finished";
    ASSERT_TRUE(Reaches(5, 180)) << "the harvester comes home";

    Order(CommandKind::ProduceUnit, CommandPayload::Production(Building("Barracks"), "Minigunner"));
    ASSERT_TRUE(Reaches(6, 60)) << "the soldier is trained";

    Order(CommandKind::AttackMove, CommandPayload::UnitsAt(Squad(), anchors.Outpost));
    EXPECT_FALSE(Host.Training()->TryTakeCompletion());
    ASSERT_TRUE(Reaches(7, 120)) << "the outpost falls";
    EXPECT_TRUE(Host.Training()->TryTakeCompletion());
    EXPECT_FALSE(Host.Training()->TryTakeCompletion());
    EXPECT_FALSE(Host.Training()->IsRetireDue());
    Play(TrainingRules::CompleteDelaySeconds + 0.1);
    EXPECT_TRUE(Host.Training()->IsRetireDue());
    EXPECT_EQ(Host.Outcome(), LocalMatchOutcome::None);
}

TEST_F(TrainingMatchTests, ARetryBringsAFreshSquadAndTheBaseBack) {
    const TrainingSnapshot before = Lesson();
    for (const std::string_view lost : {"PowerPlant", "Refinery"}) {
        Order(CommandKind::SellBuilding, CommandPayload::Entity(Building(lost)));
    }
    ASSERT_TRUE(Host.Training()->RequestRetry(before.Attempt));
    Play(1);
    EXPECT_EQ(Lesson().CurrentStep(), 1);
    EXPECT_NE(Lesson().Attempt, before.Attempt);
    EXPECT_EQ(Squad().size(), 3u);
    EXPECT_NE(Lesson().Scenario.MarkedUnit, before.Scenario.MarkedUnit);
    EXPECT_EQ(Lesson().Scenario.Target, before.Scenario.Target);
    EXPECT_EQ(Host.Own().GetOwnBuildings().size(), 3u);
    EXPECT_TRUE(Select());
}

TEST_F(TrainingMatchTests, WithoutRoomForALessonTheMatchGoesOnWithoutOne) {
    MapBlueprintParts parts = SmallBattlefield();
    parts.ResourceFields.push_back({4, 18, 500, 500});
    // Around the base.
    parts.Obstacles.emplace_back(ObstacleKind::Rock, "East", 180, 92, 8, 184, 10, 0, true);
    parts.Obstacles.emplace_back(ObstacleKind::Rock, "South", 92, 180, 184, 8, 10, 0, true);
    LocalMatchHost host(std::make_shared<const MapBlueprint>(parts), Setup.Roster, MatchKind::Training);
    ASSERT_TRUE(host.Start());
    host.Advance(0.2);
    EXPECT_FALSE(host.Training()->Anchors());
    EXPECT_FALSE(host.Training()->Snapshot().Valid);
    EXPECT_FALSE(host.Training()->RequestRetry(host.Training()->Snapshot().Attempt));
    EXPECT_EQ(host.Phase(), MatchPhase::Running);
}

// Sandbox

class SandboxMatchTests : public ::testing::Test {
protected:
    SandboxMatchTests() { Host.Start(); }

    SandboxSpawnResult Spawn(std::string_view type, SandboxSpawnSide side, int count, double x = 250, double z = 250) {
        return Host.Sandbox()->TrySpawn(type, side, count, {x, 0, z});
    }
    std::vector<EntityState> All(std::string_view type) {
        std::vector<EntityState> found;
        const auto entities = Host.State().SnapshotEntities();
        std::ranges::copy_if(*entities, std::back_inserter(found),
                             [&](const EntityState& entity) { return entity.DefinitionId == type; });
        return found;
    }

    MatchSetup Setup = SmallMatch();
    LocalMatchHost Host{Setup.Blueprint, Setup.Roster, MatchKind::Sandbox, [] {
                            LocalMatchOptions options;
                            options.NeutralDerricks = false;
                            options.ScriptedSandboxOpponent = true;
                            return options;
                        }()};
};

TEST_F(SandboxMatchTests, TargetsAreShotAndDontShootBack) {
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Target, 5), (SandboxSpawnResult{5, ""}));
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Own, 1, 262, 250), (SandboxSpawnResult{1, ""}));
    for (int i = 0; i < 50; ++i) {
        Host.Advance(0.1);
    }
    double lost = 0;
    for (const EntityState& tank : All("HeavyTank")) {
        const double full = FactionDefinitions::Unit(Host.FactionOf(tank.Owner), "HeavyTank").Hp;
        EXPECT_EQ(tank.MaxHitPoints, full) << "as its owner's faction has it";
        lost += full - tank.HitPoints;
        if (tank.Owner == HostedMatch::Human) {
            EXPECT_EQ(tank.HitPoints, full);
        }
    }
    EXPECT_GT(lost, 0);
}

TEST_F(SandboxMatchTests, UnitsFindRoomOrStayAway) {
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Own, 3), (SandboxSpawnResult{0, "unavailable"}));
    EXPECT_EQ(Spawn("Sofa", SandboxSpawnSide::Own, 1), (SandboxSpawnResult{0, "unavailable"}));
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Own, 1, -1), (SandboxSpawnResult{0, "unavailable"}));
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Own, 1, 0, 512), (SandboxSpawnResult{1, ""})) << "on the very edge";

    int spawned = 0;
    SandboxSpawnResult result;
    while (result.Reason.empty()) {
        result = Spawn("HeavyTank", SandboxSpawnSide::Own, 5);
        spawned += result.Spawned;
    }
    EXPECT_EQ(result.Reason, "noSpace");
    EXPECT_GT(spawned, 20);
    const std::vector<EntityState> tanks = All("HeavyTank");
    for (std::size_t i = 0; i < tanks.size(); ++i) {
        for (std::size_t j = 0; j < i; ++j) {
            EXPECT_GE(GroundDistance(tanks[i].Position, tanks[j].Position), 8 - 1e-9);
        }
    }
    for (int i = 0; i < 60 && result.Reason != "unitLimit"; ++i) {
        result = Spawn("Minigunner", SandboxSpawnSide::Own, 5, 50.0 + 50 * (i % 9), 300 + 50 * (i / 9));
    }
    EXPECT_EQ(result.Reason, "unitLimit");
    EXPECT_EQ(Host.Sandbox()->Rules().UnitCount(), SandboxRules::UnitLimit);
}

TEST_F(SandboxMatchTests, ThePlayerChangesTheRulesAndStartsAnew) {
    ASSERT_TRUE(Host.Sandbox()->TrySetOptions({.FreeCredits = false, .RevealFog = false, .Instant = true}));
    EXPECT_FALSE(Host.CreateView()->Fog.RevealAll);
    Spawn("HeavyTank", SandboxSpawnSide::Own, 1);
    ASSERT_TRUE(Host.TrySandboxReset());
    EXPECT_TRUE(All("HeavyTank").empty());
    EXPECT_TRUE(Host.Sandbox()->Rules().GetOptions().FreeCredits);
    EXPECT_FALSE(Host.Sandbox()->RetireRequired());
    Host.Retire();
    EXPECT_FALSE(Host.Sandbox()->TrySetOptions({}));
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Own, 1).Reason, "unavailable");
}

}  // namespace
}  // namespace Ordovan::Hosting
