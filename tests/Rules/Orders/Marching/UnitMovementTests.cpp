#include <numeric>

#include "Match/Ground/DirectMovement.h"
#include "Match/Ground/Step.h"
#include "Rules/Maps/MapGenerator.h"
#include "Rules/Orders/Marching/LoneMarches.h"
#include "Rules/Orders/OrdersFixture.h"

namespace Ordovan::Rules {
namespace {

struct OpenGround : ::testing::Test, OrdersFixture {};

struct RiverBanks : ::testing::Test, OrdersFixture {
    RiverBanks() : OrdersFixture(MapGenerator::Generate("river", 1)) {}

    WorldPosition Base(std::size_t site) const { return Grid.Blueprint().BaseSites()[site].Position; }
};

TEST_F(RiverBanks, AGroupOfThirtyCrossesABridgeAndArrives) {
    const std::vector<EntityKey> group = AddGroup(Base(0));
    ASSERT_FALSE(CanTraverse(Grid, Base(0), Base(1), {}));
    Send(CommandKind::Move, group, Base(1));
    const double direct = GroundDistance(Base(0), Base(1)) / UnitDefinitions::Get("MediumTank").Speed;

    double longestHalt = 0;
    while (PlayUntilArrived(group, 0.1) > 0 && Clock.Now < 3 * direct) {
        for (const EntityKey& unit : group) {
            longestHalt = std::max(longestHalt, Orders.Movement.StuckSeconds(unit));
        }
    }
    EXPECT_LT(Clock.Now, 1.5 * direct + 10);
    EXPECT_LT(longestHalt, 0.5);
    for (const EntityKey& unit : group) {
        EXPECT_LT(GroundDistance(At(unit), Base(1)), 40);
    }
}

TEST_F(RiverBanks, ArmiesPassEachOtherOnTheBridge) {
    const std::vector<EntityKey> there = AddGroup(Base(0));
    const std::vector<EntityKey> back = AddGroup(Base(1));
    Send(CommandKind::Move, there, Base(1));
    Send(CommandKind::Move, back, Base(0));
    EXPECT_LT(PlayUntilArrived(there, 100), 60);
    EXPECT_LT(PlayUntilArrived(back, 100), 10);
}

TEST_F(RiverBanks, AGroupAtTheWaterHasDryPlacesForAll) {
    int z = 0;
    while (z < Grid.GridHeight() && !Grid.IsWaterBlocked({10, z})) {
        ++z;
    }
    // Half of an ordinary formation would stand in the river.
    const WorldPosition bank = Grid.CellToWorld({10, z - 1}).value();
    const std::vector<EntityKey> group = AddGroup({bank.X, 0, bank.Z - 100});
    Send(CommandKind::Move, group, bank);
    EXPECT_LT(PlayUntilArrived(group, 60), 20);
    EXPECT_GT(SmallestGap(group), 4);
    for (const EntityKey& unit : group) {
        EXPECT_LT(GroundDistance(At(unit), bank), 50);
    }
}

TEST_F(OpenGround, AGroupSpreadsInTheCornerOfTheMap) {
    const std::vector<EntityKey> group = AddGroup({200, 0, 200});
    Send(CommandKind::Move, group, {0, 0, 0});
    PlayUntilArrived(group, 60);
    for (const EntityKey& unit : group) {
        EXPECT_LT(GroundDistance(At(unit), {}), 60);
    }
    // Nobody fidgets for long.
    Play(20);
    EXPECT_GT(SmallestGap(group), 5.5);
    const auto before = Authority.State().SnapshotEntities();
    Play(1);
    for (const EntityState& unit : *before) {
        EXPECT_LT(GroundDistance(unit.Position, At(unit.Key)), 0.2);
    }
}

TEST_F(OpenGround, AGroupFindsItsWayOutOfItsOwnBase) {
    // Nine buildings of 3 x 3 cells with lanes of one cell, and the goal right beside a wall.
    for (int x = 0; x < 3; ++x) {
        for (int z = 0; z < 3; ++z) {
            ASSERT_TRUE(Grid.TryReserveFootprint({20 + x * 4, 20 + z * 4, 3, 3}, x * 3 + z + 1));
        }
    }
    const std::vector<EntityKey> group = AddGroup({184.5, 0, 184.5}, 12);
    Send(CommandKind::Move, group, {300, 0, 159.9});
    EXPECT_LT(PlayUntilArrived(group, 60), 20);
    Send(CommandKind::Move, group, {255.5, 0, 200});
    EXPECT_LT(PlayUntilArrived(group, 60), 15);
    for (const EntityKey& unit : group) {
        EXPECT_LT(GroundDistance(At(unit), {255.5, 0, 200}), 30);
    }
}

TEST_F(OpenGround, WhoIsBuiltInWalksOn) {
    const EntityKey tank = AddUnit(PlayerOwner, 200, 200);
    ASSERT_TRUE(Grid.TryReserveFootprint({24, 24, 3, 3}, 1));
    Send(CommandKind::Move, {tank}, {100, 0, 210});
    EXPECT_LT(PlayUntilArrived({tank}, 60), 15);
    EXPECT_EQ(At(tank), (WorldPosition{100, 0, 210}));
}

TEST_F(OpenGround, NobodyStopsWhenAWallGoesUpAhead) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 300);
    Send(CommandKind::Move, {tank}, {500, 0, 300});
    Play(5);
    ASSERT_TRUE(Grid.TryReserveFootprint({40, 20, 2, 40}, 1));
    WorldPosition last = At(tank);
    while (Orders.Movement.HasMoveTarget(tank)) {
        Step();
        ASSERT_GT(GroundDistance(At(tank), last), 0.1);
        last = At(tank);
    }
    EXPECT_EQ(last, (WorldPosition{500, 0, 300}));
}

TEST_F(OpenGround, WhoseGoalIsBuiltOverStopsBesideIt) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 300);
    Send(CommandKind::Move, {tank}, {300, 0, 300});
    Play(5);
    ASSERT_TRUE(Grid.TryReserveFootprint({36, 36, 3, 3}, 1));
    EXPECT_LT(PlayUntilArrived({tank}, 60), 20);
    EXPECT_LT(GroundDistance(At(tank), {300, 0, 300}), 25);
}

TEST(LoneMarches, AreHardlyLongerThanTheShortestWay) {
    for (const std::string_view biome : {"temperate", "river"}) {
        const std::vector<double> excess = LoneMarches(biome, 8).Excess(20);
        const double mean = std::accumulate(excess.begin(), excess.end(), 0.0) / static_cast<double>(excess.size());
        EXPECT_LT(mean, 3) << biome;
        EXPECT_LT(std::ranges::max(excess), 12) << biome;
        EXPECT_GT(std::ranges::min(excess), -0.01) << biome << ": somebody has cut a corner";
    }
}

struct WalledIn : ::testing::Test, OrdersFixture {
    WalledIn() : OrdersFixture(MapBlueprint(Ground())) {}

    static MapBlueprintParts Ground() {
        MapBlueprintParts parts = TestGrid::Open(96, 96);
        const auto wall = [&](double x, double z, double width, double height) {
            parts.Obstacles.push_back({ObstacleKind::Rock, "", x, z, width, height, 4, 0, true});
        };
        wall(120, 44, 160, 8);
        wall(120, 204, 160, 8);
        wall(44, 124, 8, 168);
        wall(204, 124, 8, 168);
        return parts;
    }
};

TEST_F(WalledIn, AUnitWithoutAWayOutGivesUpAndCostsNothing) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    Send(CommandKind::Move, {tank}, {400, 0, 400});
    const double seconds = PlayUntilArrived({tank}, 60);
    EXPECT_GT(seconds, 2.5);
    EXPECT_LT(seconds, 5);
    EXPECT_GE(Orders.Movement.StuckSeconds(tank), 3);
    EXPECT_EQ(At(tank), (WorldPosition{100, 0, 100}));

    Play(1);
    const NavigationMetrics metrics = Paths.Metrics();
    EXPECT_EQ(metrics.Pending + metrics.RetainedResults, 0);
}

TEST_F(WalledIn, PrisonersHoldUpNobody) {
    std::vector<EntityKey> prisoners;
    for (int i = 0; i < 500; ++i) {
        prisoners.push_back(AddUnit(PlayerOwner, 55 + i % 25 * 5, 55 + i / 25 * 5));
        Orders.Commands.SendTo(prisoners.back(), {400.0 + i % 20 * 8, 0, 400.0 + i / 20 * 8});
    }
    const EntityKey last = AddUnit(PlayerOwner, 20, 124);
    Orders.Commands.SendTo(last, {400, 0, 124});
    Play(1);
    EXPECT_GT(GroundDistance(At(last), {20, 0, 124}), 3);
}

TEST_F(OpenGround, WaypointsAreVisitedInOrder) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    const std::vector<WorldPosition> places{{140, 0, 100}, {140, 0, 140}, {100, 0, 140}};
    for (const WorldPosition& place : places) {
        Send(CommandKind::QueueMove, {tank}, place);
    }
    std::size_t next = 0;
    while (Orders.Movement.HasMoveTarget(tank)) {
        Step();
        next += next < places.size() && At(tank) == places[next] ? 1 : 0;
    }
    EXPECT_EQ(next, places.size());
}

TEST_F(OpenGround, AVehicleBacksUpSlowlyAndFacesAway) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
    // It looks toward -z, so this lies right behind it.
    Send(CommandKind::Move, {tank}, {100, 0, 130});
    Play(1);
    EXPECT_NEAR(At(tank).Z, 100 + 16 * 0.6, 1e-6);
    EXPECT_NEAR(Entity(tank).HeadingRadians, 0, 1e-6);
}

TEST_F(OpenGround, AircraftWaitForTheEndOfTheStorm) {
    const EntityKey gunship = AddUnit(PlayerOwner, 100, 100, "Gunship");
    Send(CommandKind::Move, {gunship}, {200, 0, 100});
    Orders.Movement.AirGrounded = true;
    Play(2);
    EXPECT_EQ(At(gunship).X, 100);
    Orders.Movement.AirGrounded = false;
    Play(5);
    EXPECT_EQ(At(gunship).X, 200);
}

TEST_F(OpenGround, ImmobileUnitsDropTheirOrders) {
    const EntityKey truck = AddUnit(PlayerOwner, 100, 100, "SupplyTruck");
    Send(CommandKind::Move, {truck}, {200, 0, 100});
    Orders.Hooks.IsImmobile = [&](const EntityKey& unit) { return unit == truck; };
    Play(2);
    EXPECT_EQ(At(truck).X, 100);
    EXPECT_FALSE(Orders.Movement.HasMoveTarget(truck));
}

TEST_F(OpenGround, AHarvesterThatIsSentToTheSameCellAgainGoesOn) {
    const EntityKey harvester = AddUnit(PlayerOwner, 100, 100, "Harvester");
    Orders.Movement.RequestMove(harvester, {300, 0, 100});
    Play(1);
    Orders.Movement.RequestMove(harvester, {302, 0, 101});
    EXPECT_EQ(Orders.Book.OrderOf(harvester)->TargetPos, (WorldPosition{300, 0, 100}));
    Orders.Movement.RequestMove(harvester, {320, 0, 100});
    EXPECT_EQ(Orders.Book.OrderOf(harvester)->TargetPos, (WorldPosition{320, 0, 100}));
}

TEST_F(OpenGround, StepsSlideAlongWalls) {
    ASSERT_TRUE(Grid.TryReserveFootprint({14, 10, 1, 10}, 1));
    const Hull tank = UnitGround::HullOf(UnitDefinitions::Get("HeavyTank"));
    const auto isClear = [&](const auto& from, const auto& to) { return Orders.Ground.IsClear(from, to, tank); };
    const WorldPosition start{110, 0, 120};
    EXPECT_EQ(TakeStep(start, {1, 0.5}, isClear), (WorldPosition{110, 0, 120.5}));
    EXPECT_EQ(TakeStep(start, {1, 0}, isClear), start);
}

}  // namespace
}  // namespace Ordovan::Rules
