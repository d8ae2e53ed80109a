// Matches of a special kind, as the application plays them.

#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Definitions/FactionDefinitions.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/LocalMatch.h"
#include "Hosting/Start/MatchRequest.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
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
    EXPECT_EQ(Referee.VerdictFor(1), (MatchVerdict{MatchOutcome::Draw, "timeout"}));
    EXPECT_NEAR(Referee.ElapsedSeconds(), 420, 0.2);
}

TEST_F(BlitzTests, ABaseOnWheelsIsNoneAtTheEnd) {
    Hosted.Add(HostedMatch::Human, "MCV", 100, 300);
    Hosted.TakeBase(HostedMatch::Human);
    PlayToTheEnd();
    EXPECT_EQ(Referee.VerdictFor(1), (MatchVerdict{MatchOutcome::Defeat, "bases"}));
    EXPECT_EQ(Referee.VerdictFor(2), (MatchVerdict{MatchOutcome::Victory, "bases"}));
}

TEST(BlitzHostTests, ThePlayerSeesHowMuchTimeIsLeft) {
    LocalMatch match(SmallMatch(MatchKind::Blitz));
    EXPECT_EQ(match.Picture()->RemainingSeconds, 420);
    EXPECT_EQ(match.Picture()->Economy.Credits, 15000);
    match.Advance(0.2);
    EXPECT_NEAR(*match.Picture()->RemainingSeconds, 419.8, 1e-9);
    match.Forfeit();
    match.Advance(0.2);
    EXPECT_EQ(match.Picture()->Verdict, (MatchVerdict{MatchOutcome::Defeat, "abandon"}));

    MatchSetup alone = SmallMatch(MatchKind::Blitz);
    alone.Roster = {{1001, 1, ActorNamespace::Human}};
    EXPECT_THROW(LocalMatch{alone}, ArgumentError);
}

TEST(BlitzHostTests, OnceItIsOverItTellsItsTerms) {
    MatchSetup setup = SmallMatch(MatchKind::Blitz);
    setup.Options.AiDifficulty = "hard";
    setup.Options.IonStorms = false;
    LocalMatch match(setup);
    EXPECT_FALSE(match.CaptureBlitzReplay());
    match.Forfeit();
    EXPECT_EQ(match.CaptureBlitzReplay(), (BlitzReplayMetadata{.Biome = setup.Blueprint->Biome(),
                                                               .Difficulty = "hard",
                                                               .IonStorms = false,
                                                               .HumanFaction = Faction::Vanguard,
                                                               .AiFaction = Faction::Syndicate}));

    LocalMatch other(SmallMatch());
    other.Forfeit();
    EXPECT_FALSE(other.CaptureBlitzReplay());
}

// Training

class TrainingMatchTests : public ::testing::Test {
protected:
    explicit TrainingMatchTests(const MatchSetup& setup = SmallMatch(MatchKind::Training)) : Match(setup) {}

    TrainingSnapshot Lesson() { return Match.Lesson()->Snapshot(); }
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            Match.Advance(0.1);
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
        CommandResult result;
        const Subscription listening =
            Match.Answered.Subscribe([&](const CommandAnswer& answer) { result = answer.Result; });
        Match.Submit(kind, std::move(payload));
        Play(0.1);
        EXPECT_EQ(result.Status, CommandStatus::Accepted) << NameOf(result.Reason);
    }
    std::vector<std::int64_t> Units(std::int64_t owner, std::string_view type) {
        std::vector<std::int64_t> ids;
        const auto entities = Match.Rules().State().SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.Owner == owner && entity.DefinitionId == type) {
                ids.push_back(entity.Key.Id);
            }
        }
        return ids;
    }
    std::vector<std::int64_t> Squad() { return Units(HostedMatch::Human, "Minigunner"); }
    EntityKey Building(std::string_view type) {
        return {Match.Rules().Stamp().MatchUid, EntityKind::Building, Units(HostedMatch::Human, type).at(0)};
    }
    bool Select() { return Match.Lesson()->ReportSelection(Lesson().Attempt, Lesson().Scenario.MarkedUnit); }

    /// Does as the lesson says, up to the barracks.
    void PlayToTheBase() {
        ASSERT_TRUE(Select());
        Order(CommandKind::AttackMove, Payload::UnitsAt{Squad(), Match.Lesson()->Anchors()->Target});
        ASSERT_TRUE(Reaches(3, 60)) << "the target falls";
    }
    /// Up to its last step.
    void PlayToTheOutpost() {
        ASSERT_NO_FATAL_FAILURE(PlayToTheBase());
        Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 10, 20});
        ASSERT_TRUE(Reaches(4, 60)) << "the barracks are finished";
        ASSERT_TRUE(Reaches(5, 180)) << "the harvester comes home";

        Order(CommandKind::ProduceUnit, Payload::Production{Building("Barracks"), "Minigunner"});
        ASSERT_TRUE(Reaches(6, 60)) << "the soldier is trained";
    }

    LocalMatch Match;
};

TEST_F(TrainingMatchTests, ThePlayerLearnsInSixSteps) {
    const TrainingAnchors anchors = Match.Lesson()->Anchors().value();
    EXPECT_EQ(Squad().size(), 3u);
    const auto outpost = Match.Rules().State().TryGetEntity(Lesson().Scenario.Outpost);
    EXPECT_EQ(outpost->HitPoints, TrainingRules::OutpostHp);

    ASSERT_NO_FATAL_FAILURE(PlayToTheOutpost());
    Order(CommandKind::AttackMove, Payload::UnitsAt{Squad(), anchors.Outpost});
    ASSERT_TRUE(Reaches(7, 120)) << "the outpost falls";
    EXPECT_TRUE(Lesson().Completed());
    EXPECT_FALSE(Match.Lesson()->IsOver());
    Play(TrainingRules::CompleteDelaySeconds + 0.1);
    EXPECT_TRUE(Match.Lesson()->IsOver());
    EXPECT_FALSE(Match.Picture()->Verdict);
}

TEST_F(TrainingMatchTests, WhoBuildsSlowlyStillReadsOfCrystal) {
    ASSERT_NO_FATAL_FAILURE(PlayToTheBase());
    Play(120);
    ASSERT_GT(Match.Picture()->Economy.Earned, 0) << "a harvester has unloaded meanwhile";
    Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 10, 20});
    ASSERT_TRUE(Reaches(4, 60));
    // Another one unloads just now.
    Match.Rules().Harvesters.DepositHook(HostedMatch::Human, 10);
    Play(4);
    EXPECT_EQ(Lesson().CurrentStep(), 4) << "nobody has read it yet";
    EXPECT_TRUE(Reaches(5, 2));

    // Who has read it doesn't wait again.
    Order(CommandKind::SellBuilding, Payload::Entity{Building("Barracks")});
    Play(1);
    ASSERT_EQ(Lesson().CurrentStep(), 3);
    Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 10, 20});
    EXPECT_FALSE(Reaches(4, 60));
    EXPECT_EQ(Lesson().CurrentStep(), 5);
}

TEST_F(TrainingMatchTests, ARetryBringsAFreshSquadAndTheBaseBack) {
    const TrainingSnapshot before = Lesson();
    // Walls may have shut the refinery in.
    Order(CommandKind::PlaceBuilding, Payload::Placement{"Wall", 10, 20});
    for (const std::string_view lost : {"PowerPlant", "Refinery"}) {
        Order(CommandKind::SellBuilding, Payload::Entity{Building(lost)});
    }
    ASSERT_TRUE(Match.Lesson()->RequestRetry(before.Attempt));
    Play(1);
    EXPECT_EQ(Lesson().CurrentStep(), 1);
    EXPECT_NE(Lesson().Attempt, before.Attempt);
    EXPECT_EQ(Squad().size(), 3u);
    EXPECT_NE(Lesson().Scenario.MarkedUnit, before.Scenario.MarkedUnit);
    EXPECT_EQ(Lesson().Scenario.Target, before.Scenario.Target);
    EXPECT_EQ(Match.Picture()->Buildings->size(), 3u);
    EXPECT_TRUE(Select());
}

TEST_F(TrainingMatchTests, ALessonGoesOnWhateverBecomesOfTheBase) {
    ASSERT_TRUE(Select());
    // Soldiers who only walk by shoot the target all the same.
    const WorldPosition target = Match.Lesson()->Anchors()->Target;
    Order(CommandKind::Move, Payload::UnitsAt{Squad(), {target.X + 6, 0, target.Z}});
    ASSERT_TRUE(Reaches(3, 60));

    Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 10, 20});
    for (const std::string_view lost : {"PowerPlant", "Refinery"}) {
        Order(CommandKind::SellBuilding, Payload::Entity{Building(lost)});
    }
    ASSERT_TRUE(Reaches(4, 60));
    Order(CommandKind::Move, Payload::UnitsAt{Units(HostedMatch::Human, "Harvester"), target});
    ASSERT_TRUE(Reaches(5, 240)) << "the harvester goes back to work by itself";

    Order(CommandKind::SellBuilding, Payload::Entity{Building("Barracks")});
    Play(1);
    ASSERT_EQ(Lesson().CurrentStep(), 3);
    Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 10, 20});
    ASSERT_TRUE(Reaches(5, 60));
    Order(CommandKind::ProduceUnit, Payload::Production{Building("Barracks"), "Minigunner"});
    ASSERT_TRUE(Reaches(6, 60));
    const auto outpost = Match.Picture()->View->Find(Lesson().Scenario.Outpost);
    EXPECT_TRUE(outpost) << "they see where they are sent";
}

class OvergrownLessonTests : public TrainingMatchTests {
protected:
    OvergrownLessonTests()
        : TrainingMatchTests([] {
              MapBlueprintParts parts = SmallBattlefield();
              for (int x = 14; x < 40; x += 4) {
                  for (int z = 14; z < 32; ++z) {
                      parts.ResourceFields.push_back({x, z, 500, 500});
                  }
              }
              MatchSetup setup = SmallMatch(MatchKind::Training);
              setup.Blueprint = std::make_shared<const MapBlueprint>(parts);
              return setup;
          }()) {}

    bool IsOutpostOvergrown() {
        const WorldPosition outpost = Match.Lesson()->Anchors()->Outpost;
        return std::ranges::any_of(
            *Match.Rules().Economy.SnapshotResources(), [&](const ResourceCellSnapshot& crystal) {
                return GroundDistance(CellRectangle{crystal.Cell.X, crystal.Cell.Z, 1, 1}.Centre(8), outpost) < 24;
            });
    }
};

TEST_F(OvergrownLessonTests, ANewSquadIsNotPoisonedAtTheOutpost) {
    ASSERT_NO_FATAL_FAILURE(PlayToTheOutpost());
    ASSERT_TRUE(IsOutpostOvergrown());
    ASSERT_TRUE(Match.Lesson()->RequestRetry(Lesson().Attempt));
    Play(1);
    EXPECT_FALSE(IsOutpostOvergrown());
}

TEST(TrainingFieldTests, SoldiersStormTheOutpostWithoutSteppingIntoCrystal) {
    for (int seed = 1; seed <= 60; ++seed) {
        const auto match = CreateMatch(*MatchRequest::TryNormalize(MatchKind::Training, "temperate", seed, "easy"));
        const WorldPosition outpost = match->Lesson()->Anchors().value().Outpost;
        double nearest = 1000;
        for (const ResourceFieldCell& crystal : match->Map()->ResourceFields()) {
            const CellRectangle cell{crystal.CellX, crystal.CellZ, 1, 1};
            nearest = std::min(nearest, GroundDistance(cell.Centre(match->Map()->GridSize()), outpost));
        }
        EXPECT_GT(nearest, 24) << seed;
    }
}

TEST(TrainingFieldTests, NoBuildingHidesTheSquad) {
    for (int seed = 1; seed <= 20; ++seed) {
        const auto match = CreateMatch(*MatchRequest::TryNormalize(MatchKind::Training, "temperate", seed, "easy"));
        match->Advance(0.1);
        const WorldPosition squad = match->Lesson()->Anchors().value().Squad;
        const double size = match->Map()->GridSize();
        for (const BuildingSnapshot& building : *match->Picture()->Buildings) {
            for (const int south : {1, 2}) {
                const CellCoordinate cell{static_cast<int>(squad.X / size), static_cast<int>(squad.Z / size) - south};
                EXPECT_FALSE(building.Footprint.Contains(cell)) << building.DefinitionId.Text() << ", seed " << seed;
            }
        }
    }
}

TEST_F(TrainingMatchTests, WithoutRoomForALessonTheMatchGoesOnWithoutOne) {
    MapBlueprintParts parts = SmallBattlefield();
    parts.ResourceFields.push_back({4, 18, 500, 500});
    // Around the base.
    parts.Obstacles.emplace_back(ObstacleKind::Rock, "East", 180, 92, 8, 184, 10, 0, true);
    parts.Obstacles.emplace_back(ObstacleKind::Rock, "South", 92, 180, 184, 8, 10, 0, true);
    MatchSetup setup = SmallMatch(MatchKind::Training);
    setup.Blueprint = std::make_shared<const MapBlueprint>(parts);
    LocalMatch match(setup);
    match.Advance(0.2);
    EXPECT_FALSE(match.Lesson()->Anchors());
    EXPECT_FALSE(match.Lesson()->Snapshot().Valid);
    EXPECT_FALSE(match.Lesson()->RequestRetry(match.Lesson()->Snapshot().Attempt));
    EXPECT_EQ(match.Picture()->Phase, MatchPhase::Running);
}

// Sandbox

class SandboxMatchTests : public ::testing::Test {
protected:
    SandboxSpawnResult Spawn(std::string_view type, SandboxSpawnSide side, int count, double x = 250, double z = 250) {
        return Match.Sandbox()->TrySpawn(type, side, count, {x, 0, z});
    }
    std::vector<EntityState> All(std::string_view type) {
        std::vector<EntityState> found;
        const auto entities = Match.Rules().State().SnapshotEntities();
        std::ranges::copy_if(*entities, std::back_inserter(found),
                             [&](const EntityState& entity) { return entity.DefinitionId == type; });
        return found;
    }

    LocalMatch Match{[] {
        MatchSetup setup = SmallMatch(MatchKind::Sandbox);
        setup.Options.ScriptedSandboxOpponent = true;
        return setup;
    }()};
};

TEST_F(SandboxMatchTests, TargetsAreShotAndDontShootBack) {
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Target, 5), (SandboxSpawnResult{5, ""}));
    EXPECT_EQ(Spawn("HeavyTank", SandboxSpawnSide::Own, 1, 262, 250), (SandboxSpawnResult{1, ""}));
    for (int i = 0; i < 50; ++i) {
        Match.Advance(0.1);
    }
    double lost = 0;
    for (const EntityState& tank : All("HeavyTank")) {
        const double full =
            FactionDefinitions::Unit(FactionCatalog::FactionOf(Match.Rules().State(), tank.Owner), "HeavyTank").Hp;
        EXPECT_EQ(tank.MaxHitPoints, full) << "as its owner's faction has it";
        lost += full - tank.HitPoints;
        if (tank.Owner == HostedMatch::Human) {
            EXPECT_EQ(tank.HitPoints, full);
        }
    }
    EXPECT_GT(lost, 0);
}

TEST(SandboxMatchTest, TargetsDontRepairEachOther) {
    HostedMatch hosted(SmallMatch(MatchKind::Sandbox));
    hosted.Match.Start();
    MatchRules& rules = hosted.Match.Rules();
    const EntityKey tank = hosted.Add(HostedMatch::Computer, "HeavyTank", 250, 250);
    rules.Combat.ApplyHazardDamage(tank, 200, DamageCause::Lightning, {});
    const EntityKey target = hosted.Add(HostedMatch::Computer, "RepairVehicle", 258, 250);
    rules.Sandbox->MarkPassive(target);
    const double hurt = hosted.Entity(tank).HitPoints;
    hosted.Play(5);
    EXPECT_EQ(hosted.Entity(tank).HitPoints, hurt);
    hosted.Add(HostedMatch::Computer, "RepairVehicle", 242, 250);
    hosted.Play(5);
    EXPECT_GT(hosted.Entity(tank).HitPoints, hurt) << "by one who is no target";
    rules.Combat.ApplyHazardDamage(target, 1e9, DamageCause::Lightning, {});
    EXPECT_FALSE(rules.Sandbox->IsPassive(target));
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
    EXPECT_EQ(Match.Sandbox()->UnitCount(), SandboxRules::UnitLimit);
}

TEST(SandboxMatchTest, NobodyIsCalledWhomTheMatchWouldNotHold) {
    HostedMatch hosted(SmallMatch(MatchKind::Sandbox));
    hosted.Match.Start();
    MatchRules& rules = hosted.Match.Rules();
    ASSERT_TRUE(rules.Buildings.TryCreateStartingBuilding(HostedMatch::Human, "Airfield", {24, 40}));
    while (rules.Production.HasRoomForUnits(4)) {
        hosted.Add(HostedMatch::Human, "Bomber", 250, 250);
    }
    hosted.Order(CommandKind::Airdrop, Payload::At{{250, 0, 250}});
    EXPECT_EQ(hosted.Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::UnitLimit);
}

TEST_F(SandboxMatchTests, ThePlayerChangesTheRules) {
    EXPECT_TRUE(Match.Picture()->View->Fog.RevealAll);
    EXPECT_TRUE(Match.Picture()->IsTechUnlocked);
    ASSERT_TRUE(Match.Sandbox()->TrySetOptions({.UnlockTech = false, .RevealFog = false}));
    Match.Advance(0.1);
    EXPECT_FALSE(Match.Picture()->View->Fog.RevealAll);
    EXPECT_FALSE(Match.Picture()->IsTechUnlocked);
}

}  // namespace
}  // namespace Ordovan::Hosting
