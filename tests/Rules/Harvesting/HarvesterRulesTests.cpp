#include <gtest/gtest.h>
#include <map>
#include <numeric>
#include <stdexcept>

#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"
#include "Rules/Orders/UnitOrders.h"

namespace Ordovan::Rules {
namespace {

using enum HarvesterState;

/// Remembers where each harvester was sent; tests put it there.
class RecordedMotion final : public IHarvesterMotion {
public:
    bool HasMoveTarget(const EntityKey& unit) const override { return Targets.contains(unit); }
    void RequestMove(const EntityKey& unit, const WorldPosition& target) override { Targets[unit] = target; }
    void Stop(const EntityKey& unit) override { Targets.erase(unit); }
    double StuckSeconds(const EntityKey&) const override { return Stuck; }
    std::optional<bool> IsReachable(const WorldPosition&, const WorldPosition& to) const override {
        return to.X < ReachableBelowX;
    }

    std::map<EntityKey, WorldPosition> Targets;
    double Stuck = 0;
    double ReachableBelowX = 1e9;
};

MapBlueprintParts GroundWithCrystal(std::initializer_list<CellCoordinate> cells, double amount = 300) {
    MapBlueprintParts ground = OpenGround();
    for (const CellCoordinate cell : cells) {
        ground.ResourceFields.push_back({cell.X, cell.Z, amount, 1000});
    }
    return ground;
}

/// Crystal in two cells side by side, and one refinery whose footprint begins at (20, 20).
class HarvesterRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    static constexpr CellCoordinate Near{40, 20};
    static constexpr CellCoordinate Far{41, 20};

    HarvesterRulesTests() : HarvesterRulesTests(GroundWithCrystal({Near, Far}, 1000)) {}
    explicit HarvesterRulesTests(MapBlueprintParts ground) : EconomyFixture({.Ground = std::move(ground)}) {}

    EntityKey AddHarvester(const WorldPosition& position, double cargo = 0) {
        const auto key = Authority.TryAddEntity(EntityKind::Unit, "Harvester", PlayerOwner, position, 700, 700, cargo);
        return key.value();
    }
    void Put(const EntityKey& unit, const WorldPosition& position) {
        EntityState moved = Entity(unit);
        moved.Position = position;
        ASSERT_TRUE(Authority.TryUpdateEntity(moved));
    }
    void Arrive(const EntityKey& unit) {
        Put(unit, Motion.Targets.at(unit));
        Motion.Targets.erase(unit);
    }
    void Tick(int steps = 1) {
        for (int step = 0; step < steps; ++step) {
            Harvesters.Tick(0.5);
        }
    }
    HarvesterSnapshot Of(const EntityKey& unit) const { return Harvesters.TryGetSnapshot(unit).value(); }
    HarvesterState StateOf(const EntityKey& unit) const { return Of(unit).State; }

    RecordedMotion Motion;
    HarvesterRules Harvesters{Economy, Buildings, Motion};
};

TEST_F(HarvesterRulesTests, AHarvesterFillsUpUnloadsAndGoesBack) {
    const EntityKey refinery = Grant(PlayerOwner, "Refinery", {20, 20});
    const EntityKey harvester = AddHarvester(TestGrid::At(38, 20));
    double unloaded = 0;
    Harvesters.DepositHook = [&](std::int64_t owner, double amount) { unloaded += owner == PlayerOwner ? amount : 0; };

    Tick();
    EXPECT_EQ(StateOf(harvester), MovingToField);
    EXPECT_EQ(Motion.Targets.at(harvester), TestGrid::At(40, 20));
    Arrive(harvester);
    Tick();
    EXPECT_TRUE(Of(harvester).IsHarvesting());

    // 25 crystal in each of 28 steps.
    Tick(27);
    EXPECT_EQ(Of(harvester).Cargo, 675);
    EXPECT_EQ(StateOf(harvester), Harvesting);
    Tick();
    EXPECT_EQ(StateOf(harvester), ReturningToRefinery);
    EXPECT_EQ(Entity(harvester).ResourceAmount, 700);
    EXPECT_EQ(Economy.TryGetResource(Near)->Amount, 300);

    Tick();
    EXPECT_EQ(Of(harvester).RefineryKey, refinery);
    Arrive(harvester);
    Tick();
    EXPECT_EQ(StateOf(harvester), Depositing);
    Tick(13);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5650);
    Tick();
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5700);
    EXPECT_EQ(unloaded, 700);
    EXPECT_EQ(Entity(harvester).ResourceAmount, 0);
    Tick();
    EXPECT_EQ(StateOf(harvester), MovingToField);
}

TEST_F(HarvesterRulesTests, NoPartOfALoadIsLostWhenFramesAreUneven) {
    Grant(PlayerOwner, "Refinery", {20, 20});
    const EntityKey harvester = AddHarvester(TestGrid::At(40, 20));
    const auto work = [&](int steps) {
        for (int step = 0; step < steps; ++step) {
            Harvesters.Tick(0.499995);
        }
    };
    work(2 + 28);
    EXPECT_EQ(StateOf(harvester), ReturningToRefinery);
    EXPECT_NEAR(Economy.TryGetResource(Near)->Amount, 300, 1e-6);
    work(1);
    Arrive(harvester);
    work(1 + 14);
    EXPECT_EQ(StateOf(harvester), Idle);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5700);
}

TEST_F(HarvesterRulesTests, RicherCrystalFillsFasterAndLastsAsLong) {
    const EntityKey harvester = AddHarvester(TestGrid::At(40, 20));
    Harvesters.CellValueMultiplier = [](int, int) { return 2; };
    Tick(2);
    Tick();
    EXPECT_EQ(Of(harvester).Cargo, 50);
    EXPECT_EQ(Economy.TryGetResource(Near)->Amount, 975);
}

TEST_F(HarvesterRulesTests, HarvestersUnloadOnTheSideTheyComeFrom) {
    const auto refinery = Buildings.TryGetBuildingSnapshot(Grant(PlayerOwner, "Refinery", {20, 20}));
    const double x = 22 * 8;
    const double z = 22 * 8;
    EXPECT_EQ(Harvesters.GetDockingPoint(*refinery, {x + 100, 0, z + 30}), (WorldPosition{x + 22, 0, z + 14}));
    EXPECT_EQ(Harvesters.GetDockingPoint(*refinery, {x + 10, 0, z - 100}), (WorldPosition{x + 10, 0, z - 22}));

    // A neighbour covers the whole side: the nearest corner is still free.
    Grant(PlayerOwner, "Refinery", {24, 20});
    EXPECT_EQ(Harvesters.GetDockingPoint(*refinery, {x + 100, 0, z + 30}), TestGrid::At(24, 24));
}

TEST_F(HarvesterRulesTests, EachGetsCrystalOfItsOwn) {
    const EntityKey first = AddHarvester(TestGrid::At(30, 20));
    const EntityKey second = AddHarvester(TestGrid::At(30, 20));
    const EntityKey third = AddHarvester(TestGrid::At(30, 20));
    Tick();
    EXPECT_EQ(Of(first).TargetCell, Near);
    EXPECT_EQ(Of(second).TargetCell, Far);
    EXPECT_EQ(Of(third).TargetCell, Near);
}

TEST_F(HarvesterRulesTests, WhenItsCrystalIsGoneItGoesToTheNext) {
    const EntityKey harvester = AddHarvester(TestGrid::At(30, 20));
    Tick();
    ASSERT_EQ(Of(harvester).TargetCell, Near);
    ASSERT_TRUE(Economy.TryRemoveResourceCell(Near));
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Far);
    ASSERT_TRUE(Economy.TryRemoveResourceCell(Far));
    Tick();
    EXPECT_EQ(StateOf(harvester), Idle);
    EXPECT_FALSE(Motion.HasMoveTarget(harvester));
}

TEST_F(HarvesterRulesTests, ItTurnsAtOnceWhenItsGoalIsGone) {
    const EntityKey harvester = AddHarvester(TestGrid::At(36, 20), 100);
    const EntityKey refinery = Grant(PlayerOwner, "Refinery", {28, 20});
    Tick();
    ASSERT_EQ(Motion.Targets.at(harvester), TestGrid::At(40, 20));
    ASSERT_TRUE(Economy.TryRemoveResourceCell(Near));
    ASSERT_TRUE(Economy.TryRemoveResourceCell(Far));
    Tick(2);
    EXPECT_EQ(Motion.Targets.at(harvester).X, 32 * 8 + 6);

    // Nor does it turn for a refinery that is merely nearer by now.
    const EntityKey other = Grant(PlayerOwner, "Refinery", {34, 24});
    Tick(2);
    EXPECT_EQ(Of(harvester).RefineryKey, refinery);
    ASSERT_TRUE(Buildings.DestroyBuilding(refinery));
    Tick();
    EXPECT_EQ(Of(harvester).RefineryKey, other);
    EXPECT_EQ(Motion.Targets.at(harvester).Z, 24 * 8 - 6);
}

TEST_F(HarvesterRulesTests, CrystalUnderAWreckIsLeftAlone) {
    ASSERT_TRUE(Grid.StageVehicleBlock(Near, true));
    const EntityKey harvester = AddHarvester(TestGrid::At(30, 20));
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Far);
    EXPECT_TRUE(Economy.TryGetResource(Near));

    // One that falls on its crystal drives it on.
    Arrive(harvester);
    Tick(2);
    ASSERT_TRUE(Of(harvester).IsHarvesting());
    Grid.StageVehicleBlock(Near, false);
    Grid.StageVehicleBlock(Far, true);
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Near);
}

TEST_F(HarvesterRulesTests, CrystalUnderABuildingIsGone) {
    // Only what grew during the match can be built over.
    while (Economy.SnapshotResources()->size() == 2) {
        Earn(1);
    }
    const auto fields = Economy.SnapshotResources();
    const auto grown = std::ranges::find_if(
        *fields, [](const ResourceCellSnapshot& field) { return field.Cell != Near && field.Cell != Far; });
    const EntityKey harvester = AddHarvester(TestGrid::At(grown->Cell.X, grown->Cell.Z));
    Tick(2);
    ASSERT_EQ(Of(harvester).TargetCell, grown->Cell);
    ASSERT_TRUE(Grid.TryReserveFootprint({grown->Cell.X, grown->Cell.Z, 1, 1}, 99));
    Tick();
    EXPECT_EQ(Economy.TryGetResource(grown->Cell), std::nullopt);
    EXPECT_EQ(StateOf(harvester), MovingToField);
}

TEST_F(HarvesterRulesTests, ALongWayIsNoReasonToTurnRound) {
    const EntityKey harvester = AddHarvester(TestGrid::At(5, 20));
    Tick();
    for (int step = 0; step < 40; ++step) {
        WorldPosition position = Entity(harvester).Position;
        position.X += 5;
        Put(harvester, position);
        Tick();
        ASSERT_EQ(Of(harvester).TargetCell, Near);
    }
}

TEST_F(HarvesterRulesTests, CrystalOutOfReachIsTriedOnceThenItRests) {
    const EntityKey harvester = AddHarvester(TestGrid::At(30, 20));
    Tick(1);
    // The first step toward it counts as progress.
    Tick(17);
    EXPECT_EQ(Of(harvester).TargetCell, Near);
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Far);

    Motion.Stuck = 2.6;
    Tick();
    EXPECT_EQ(StateOf(harvester), Waiting);
    Tick(8);
    EXPECT_EQ(StateOf(harvester), Idle);
    Motion.Stuck = 0;
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Near);
}

TEST_F(HarvesterRulesTests, AFullOneWaitsForARefineryThatItCanReach) {
    const EntityKey harvester = AddHarvester(TestGrid::At(30, 20), 699.995);
    Tick();
    EXPECT_EQ(StateOf(harvester), Waiting);
    Tick(12);
    EXPECT_EQ(StateOf(harvester), Idle);

    Motion.ReachableBelowX = TestGrid::At(40, 0).X;
    Grant(EnemyOwner, "Refinery", {30, 30});
    Grant(PlayerOwner, "Refinery", {50, 20});
    Tick();
    EXPECT_EQ(StateOf(harvester), Waiting);
    const EntityKey refinery = Grant(PlayerOwner, "Refinery", {5, 20});
    Tick(14);
    EXPECT_EQ(Of(harvester).RefineryKey, refinery);
}

TEST_F(HarvesterRulesTests, AfterAnOrderItWorksWhereItIsOrWaits) {
    Grant(PlayerOwner, "Refinery", {20, 20});
    const struct {
        const char* Where;
        WorldPosition Target;
        double Cargo;
        HarvesterState Then;
    } cases[] = {
        {"on crystal", TestGrid::At(40, 20), 0, Harvesting},
        {"near crystal", TestGrid::At(38, 20), 0, MovingToField},
        {"at the refinery, loaded", TestGrid::At(22, 26), 10, ReturningToRefinery},
        {"at the refinery, empty", TestGrid::At(22, 26), 0, Idle},
        {"far away", TestGrid::At(80, 80), 10, Idle},
    };
    for (const auto& [where, target, cargo, then] : cases) {
        const EntityKey harvester = AddHarvester(TestGrid::At(10, 60), cargo);
        Motion.RequestMove(harvester, target);
        Harvesters.NotifyManualMove(harvester);
        Tick();
        EXPECT_EQ(StateOf(harvester), ManualMove) << where;
        Arrive(harvester);
        Tick();
        EXPECT_EQ(StateOf(harvester), then) << where;
        if (then == Idle) {
            Tick(20);
            EXPECT_EQ(StateOf(harvester), Idle) << where;
        }
        Authority.RemoveEntity(harvester);
    }
}

TEST_F(HarvesterRulesTests, StoppedItStaysEvenWhenItIsFull) {
    Grant(PlayerOwner, "Refinery", {20, 20});
    const EntityKey harvester = AddHarvester(TestGrid::At(38, 20), 700);
    Tick();
    Harvesters.NotifyStop(harvester);
    Motion.Stop(harvester);
    Tick(40);
    EXPECT_EQ(StateOf(harvester), Idle);
    EXPECT_FALSE(Motion.HasMoveTarget(harvester));
}

TEST_F(HarvesterRulesTests, OnlyCrystalToWhichAWayLeadsIsWorthGoingFor) {
    Motion.ReachableBelowX = TestGrid::At(41, 20).X;
    const EntityKey harvester = AddHarvester(TestGrid::At(45, 20));
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Near);
    Motion.ReachableBelowX = 0;
    const EntityKey other = AddHarvester(TestGrid::At(45, 20));
    Tick();
    EXPECT_EQ(StateOf(other), Idle);
}

TEST_F(HarvesterRulesTests, ItStaysAtAWreckUntilThatIsSalvaged) {
    Harvesters.HoldForSalvage = [](const WorldPosition& position) { return position.X < 100; };
    const EntityKey released = AddHarvester(TestGrid::At(5, 20));
    const EntityKey pushedAway = AddHarvester(TestGrid::At(6, 20));
    for (const EntityKey& harvester : {released, pushedAway}) {
        Harvesters.NotifyManualMove(harvester);
    }
    Tick(20);
    EXPECT_EQ(StateOf(released), Idle);
    EXPECT_EQ(StateOf(pushedAway), Idle);

    Harvesters.ReleaseManualHold(released);
    Put(pushedAway, TestGrid::At(20, 20));
    Tick();
    EXPECT_EQ(StateOf(released), MovingToField);
    EXPECT_EQ(StateOf(pushedAway), MovingToField);
}

TEST_F(HarvesterRulesTests, TheEscapeLeadsHome) {
    const EntityKey harvester = AddHarvester(TestGrid::At(60, 20));
    Tick();

    Harvesters.TurboEscape(harvester);
    EXPECT_EQ(Of(harvester).TargetCell, std::nullopt);

    Grant(PlayerOwner, "ConstructionYard", {10, 10});
    Harvesters.TurboEscape(harvester);
    EXPECT_EQ(StateOf(harvester), ManualMove);
    EXPECT_EQ(Motion.Targets.at(harvester), (WorldPosition{12 * 8, 0, 12 * 8}));
    Arrive(harvester);
    Tick(20);
    EXPECT_EQ(StateOf(harvester), Idle) << "it would drive back into danger";

    Put(harvester, TestGrid::At(60, 20));
    Grant(PlayerOwner, "Refinery", {20, 20});
    Harvesters.TurboEscape(harvester);
    EXPECT_EQ(StateOf(harvester), ReturningToRefinery);
    EXPECT_EQ(Motion.Targets.at(harvester).X, 24 * 8 + 6);
}

struct TwoFieldsTests : HarvesterRulesTests {
    TwoFieldsTests() : HarvesterRulesTests(GroundWithCrystal({Near, {70, 20}, {71, 20}}, 1000)) {}
};

TEST_F(TwoFieldsTests, ItComesBackToTheCrystalThatItWasSentTo) {
    Grant(PlayerOwner, "Refinery", {20, 20});
    const EntityKey harvester = AddHarvester(TestGrid::At(38, 20));
    Motion.RequestMove(harvester, TestGrid::At(70, 20));
    Harvesters.NotifyManualMove(harvester);
    Arrive(harvester);
    Tick();
    ASSERT_EQ(Of(harvester).TargetCell, (CellCoordinate{70, 20}));
    // To the refinery and back, as long as there is some.
    Put(harvester, TestGrid::At(25, 20));
    ASSERT_TRUE(Economy.TryRemoveResourceCell({70, 20}));
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, (CellCoordinate{71, 20}));
    ASSERT_TRUE(Economy.TryRemoveResourceCell({71, 20}));
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, Near);
}

TEST_F(TwoFieldsTests, WhoeverStepsIntoItForAMomentChangesNothing) {
    const EntityKey harvester = AddHarvester(TestGrid::At(70, 20));
    Harvesters.NotifyManualMove(harvester);
    Tick();
    Put(harvester, TestGrid::At(50, 20));
    Tick();
    Motion.Stop(harvester);
    Tick();
    EXPECT_EQ(Of(harvester).TargetCell, (CellCoordinate{70, 20}));
}

TEST_F(TwoFieldsTests, ItLoadsWhereItIsSteeredAndNothingOnTheWay) {
    const EntityKey harvester = AddHarvester(TestGrid::At(40, 20));
    Harvesters.NotifyManualMove(harvester);
    Tick(3);
    const double loaded = Of(harvester).Cargo;
    ASSERT_GT(loaded, 0);
    const auto steerTo = [&](int cell) {
        Put(harvester, TestGrid::At(cell, 20));
        Tick();
        // It goes nowhere by itself.
        Motion.Stop(harvester);
    };
    for (int cell = 42; cell < 69; ++cell) {
        steerTo(cell);
        ASSERT_EQ(Of(harvester).Cargo, loaded) << cell;
    }
    for (int tick = 0; tick < 4; ++tick) {
        steerTo(70);
    }
    EXPECT_GT(Of(harvester).Cargo, loaded);
}

TEST_F(HarvesterRulesTests, OnlyLivingHarvestersOfThisMatchAreKnown) {
    const EntityKey harvester = AddHarvester(TestGrid::At(30, 20));
    AddUnit(PlayerOwner, 8, 8);
    EXPECT_TRUE(Harvesters.TryRegisterHarvester(harvester));
    EXPECT_FALSE(Harvesters.TryRegisterHarvester(harvester));
    Tick();
    EXPECT_EQ(Harvesters.HarvesterCount(), 1u);
    Authority.RemoveEntity(harvester);
    Tick();
    EXPECT_EQ(Harvesters.HarvesterCount(), 0u);
}

/// One field of 14 x 14 cells, rocks on the way, and two refineries: 20 minutes as a player watches them.
class HarvesterTrafficTests : public ::testing::Test, protected EconomyFixture {
protected:
    static constexpr double MovementStep = 0.1;

    HarvesterTrafficTests() : EconomyFixture({.Ground = Ground(), .Economy = {.StartingMaxStorage = 1e9}}) {
        Grant(PlayerOwner, "Refinery", {42, 28});
        Grant(PlayerOwner, "Refinery", {50, 28});
        Orders.Hooks.Harvesters = &Harvesters;
    }
    static MapBlueprintParts Ground() {
        MapBlueprintParts ground = OpenGround();
        ground.Obstacles.push_back({ObstacleKind::Rock, "", 48 * 8, 37 * 8, 64, 16, 10, 0, true});
        for (int z = 40; z < 54; ++z) {
            for (int x = 41; x < 55; ++x) {
                ground.ResourceFields.push_back({x, z, 300, 300});
            }
        }
        return ground;
    }

    void Drive() {
        for (int frame = 0; frame < 6; ++frame) {
            Paths.ProcessWork(8192);
        }
        Orders.Movement.Tick(MovementStep);
    }

    Navigation Paths{Grid};
    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
    UnitOrders Orders{Authority, Grid, Paths, Combat};
    HarvesterRules Harvesters{Economy, Buildings, Orders.Movement};
};

TEST_F(HarvesterTrafficTests, FourHarvestersKeepWorkingAndIncomeStaysSteady) {
    constexpr int stepsAMinute = 600;
    constexpr int minutes = 20;
    constexpr double longestRound = 80;
    constexpr double load = 700;

    double income = 0;
    Harvesters.DepositHook = [&](std::int64_t, double amount) { income += amount; };
    std::vector<double> incomes;
    std::map<EntityKey, double> lastUnloaded;
    std::map<EntityKey, int> idleSteps;
    for (int step = 1; step <= minutes * stepsAMinute; ++step) {
        Clock.Now = step * MovementStep;
        // As production delivers them, one after the other.
        if (step % 200 == 0 && step <= 800) {
            lastUnloaded[AddUnit(PlayerOwner, 47 * 8, 33 * 8, "Harvester", 700)] = Clock.Now;
        }
        Drive();
        if (step % 5 == 0) {
            Harvesters.Tick(0.5);
            for (const HarvesterSnapshot& harvester : Harvesters.SnapshotHarvesters()) {
                if (harvester.State == Depositing) {
                    lastUnloaded[harvester.Key] = Clock.Now;
                }
                int& idle = idleSteps[harvester.Key];
                idle = harvester.State == Idle || harvester.State == Waiting ? idle + 1 : 0;
                ASSERT_LE(idle, 1) << "harvester " << harvester.Key.Id << " rests at " << Clock.Now;
                ASSERT_LE(Clock.Now - lastUnloaded[harvester.Key], longestRound)
                    << "harvester " << harvester.Key.Id << " has lost its way at " << Clock.Now;
            }
        }
        if (step % 10 == 0) {
            Earn(1);
        }
        if (step % stepsAMinute == 0) {
            incomes.push_back(std::exchange(income, 0));
        }
    }

    // The first two minutes bring the harvesters.
    incomes.erase(incomes.begin(), incomes.begin() + 2);
    const double mean = std::accumulate(incomes.begin(), incomes.end(), 0.0) / static_cast<double>(incomes.size());
    EXPECT_GT(mean, 3000);
    for (const double minute : incomes) {
        EXPECT_NEAR(minute, mean, 2 * load);
    }
}

}  // namespace
}  // namespace Ordovan::Rules
