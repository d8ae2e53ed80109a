// Walls as players use them against an army: around a building, or put up and sold again to hold it up.

#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class ShutGround : public ::testing::Test, protected HostedMatch {
protected:
    ShutGround() {
        Match.Start();
        Match.Rules().Visibility.SetSandboxReveal(1, true);
    }

    EntityKey Build(std::int64_t owner, Name type, const CellCoordinate& cell) {
        return Match.Rules().Buildings.TryCreateStartingBuilding(owner, type, cell).value();
    }
    void BuildWallsAround(const CellRectangle& yard, std::int64_t owner = Computer) {
        yard.GrownBy(1).ForEach([&](CellCoordinate cell) {
            if (!yard.Contains(cell)) {
                Build(owner, "Wall", cell);
            }
        });
    }
    /// A power plant in a yard, with walls on all sides.
    EntityKey BuildWalledYard() {
        const EntityKey plant = Build(Computer, "PowerPlant", {20, 40});
        BuildWallsAround({18, 38, 6, 6});
        return plant;
    }
    std::vector<std::int64_t> AddTanks(int count, const CellCoordinate& cell) {
        std::vector<std::int64_t> tanks;
        for (int i = 0; i < count; ++i) {
            const WorldPosition place = TestGrid::At(cell.X + i % 5, cell.Z + i / 5);
            tanks.push_back(Add(Human, "MediumTank", place.X, place.Z).Id);
        }
        return tanks;
    }
    WorldPosition PlaceOf(std::int64_t unit) const {
        return Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, unit}).Position;
    }
};

TEST_F(ShutGround, ATankShootsItsWayToASniperAmongBuildings) {
    for (int x = 18; x < 27; x += 3) {
        for (int z = 38; z < 47; z += 3) {
            Build(Computer, "PowerPlant", {x, z});
        }
    }
    Add(Human, "HeavyTank", 140, 340);
    const EntityKey sniper = Add(Computer, "Sniper", 180, 340);
    Play(40);
    EXPECT_FALSE(Exists(sniper));
}

TEST_F(ShutGround, AnAttackBreaksThroughTheWallsAroundItsTarget) {
    const EntityKey plant = BuildWalledYard();
    // Flamethrowers reach over no wall.
    std::vector<std::int64_t> soldiers;
    for (int i = 0; i < 8; ++i) {
        soldiers.push_back(Add(Human, "Flamethrower", 80.0 + i * 5, 220).Id);
    }
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{soldiers, plant});
    Play(90);
    EXPECT_FALSE(Exists(plant));
}

TEST_F(ShutGround, AnAttackBreaksThroughTheWallsAroundAVehicle) {
    BuildWallsAround({18, 38, 6, 6});
    const WorldPosition yard = TestGrid::At(20, 40);
    const EntityKey vehicle = Add(Computer, "MCV", yard.X, yard.Z);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{AddTanks(6, {14, 24}), vehicle});
    Play(60);
    EXPECT_FALSE(Exists(vehicle));
}

TEST_F(ShutGround, OnlyWhoIsSentSomewhereIsToldThatNoWayLeadsThere) {
    BuildWallsAround({18, 38, 6, 6}, Human);
    const WorldPosition yard = TestGrid::At(20, 40);
    const EntityKey sniper = Add(Human, "Sniper", yard.X, yard.Z);
    int told = 0;
    const Subscription listening =
        Match.Rules().Orders.Movement.ShutOut.Subscribe([&told](const EntityState&) { ++told; });
    const EntityKey prey = Add(Computer, "MCV", yard.X + 70, yard.Z);
    Play(20);
    EXPECT_EQ(told, 0);
    Order(CommandKind::Move, Payload::UnitsAt{{sniper.Id}, Entity(prey).Position});
    Play(20);
    EXPECT_EQ(told, 1);
}

TEST_F(ShutGround, WhoeverBreaksThroughAWallStillGoesForItsTarget) {
    for (int z = 0; z < 64; ++z) {
        Build(Computer, "Wall", {26, z});
    }
    const EntityKey onTheWay = Build(Computer, "PowerPlant", {36, 22});
    const EntityKey target = Build(Computer, "PowerPlant", {46, 22});
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{AddTanks(4, {18, 23}), target});
    for (int second = 0; second < 60 && Exists(target); ++second) {
        Play(1);
    }
    EXPECT_FALSE(Exists(target));
    EXPECT_EQ(Entity(onTheWay).HitPoints, Entity(onTheWay).MaxHitPoints);
}

TEST_F(ShutGround, AnEngineerTakesARefineryOverTheWallsAroundIt) {
    const EntityKey refinery = Build(Computer, "Refinery", {20, 40});
    BuildWallsAround({20, 40, 4, 4});
    // From the rest of the side that he comes from, he doesn't reach it.
    Build(Computer, "Wall", {18, 41});
    Build(Computer, "Wall", {18, 42});
    const EntityKey engineer = Add(Human, "Engineer", 56, 336);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, refinery});
    Play(20);
    EXPECT_EQ(Entity(refinery).Owner, Human);
}

TEST_F(ShutGround, WhoeverAttacksAWallKeepsToOneSideOfIt) {
    // The way to each side leads past the other.
    const std::string_view maze =
        "..##.."
        ".#..#."
        ".#...."
        ".#.#.."
        ".#..#."
        "....#."
        ".###..";
    for (int cell = 0; cell < 42; ++cell) {
        if (maze[static_cast<std::size_t>(cell)] == '#') {
            Build(Human, "Wall", {40 + cell % 6, 20 + cell / 6});
        }
    }
    const EntityKey wall = Build(Computer, "Wall", {40, 25});
    const WorldPosition start = TestGrid::At(45, 24);
    const EntityKey soldier = Add(Human, "Minigunner", start.X, start.Z);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{soldier.Id}, wall});
    Play(20);
    EXPECT_LT(Entity(wall).HitPoints, Entity(wall).MaxHitPoints);
}

TEST_F(ShutGround, AnAttackMoveBreaksThroughToItsGoal) {
    const EntityKey plant = BuildWalledYard();
    const auto tanks = AddTanks(6, {14, 24});
    Order(CommandKind::AttackMove, Payload::UnitsAt{tanks, Entity(plant).Position});
    Play(90);
    EXPECT_FALSE(Exists(plant));
}

TEST_F(ShutGround, WhoeverComesToTheWallAsItFallsGoesOn) {
    const EntityKey wall = Build(Human, "Wall", {28, 25});
    for (int z = 0; z < 64; ++z) {
        Match.Rules().Grid.TryReserveFootprint({28, z, 1, 1}, 9000);
    }
    // One comes in each step.
    std::vector<std::int64_t> tanks;
    for (int i = 0; i < 12; ++i) {
        const double z = TestGrid::At(0, 15 + 2 * i).Z;
        tanks.push_back(Add(Human, "MediumTank", 180 - 1.6 * i, z).Id);
        Order(CommandKind::Move, Payload::UnitsAt{{tanks.back()}, {400, 0, z}});
    }
    double last = 0;
    for (double here = 1; here > last; here = PlaceOf(tanks[6]).X) {
        last = here;
        Play(0.1);
    }
    Match.Rules().Buildings.DestroyBuilding(wall);
    Play(40);
    for (const std::int64_t tank : tanks) {
        EXPECT_GT(PlaceOf(tank).X, 380);
    }
}

TEST_F(ShutGround, NobodyHoldsUpAnArmyByBuildingAndSellingWalls) {
    const auto march = [&](const WorldPosition& goal, bool isDisturbed) {
        const auto tanks = AddTanks(10, {4, 20});
        Order(CommandKind::Move, Payload::UnitsAt{tanks, goal});
        std::vector<EntityKey> walls;
        double seconds = 0;
        const auto isThere = [&](std::int64_t tank) { return GroundDistance(PlaceOf(tank), goal) < 30; };
        for (; seconds < 60 && !std::ranges::all_of(tanks, isThere); seconds += 0.1) {
            if (isDisturbed && walls.empty()) {
                // Beside the goal, and right in front of the first tank.
                const WorldPosition first = PlaceOf(tanks.front());
                const CellCoordinate ahead{static_cast<int>(first.X / 8) + 2, static_cast<int>(first.Z / 8)};
                for (const CellCoordinate& cell : {CellCoordinate{50, 24}, ahead}) {
                    if (const auto wall = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "Wall", cell)) {
                        walls.push_back(*wall);
                    }
                }
            } else {
                for (const EntityKey& wall : walls) {
                    Match.Rules().Buildings.DestroyBuilding(wall);
                }
                walls.clear();
            }
            Play(0.1);
        }
        return seconds;
    };
    // A rock in the middle: nobody gets there straight on.
    for (int z = 12; z < 36; ++z) {
        Build(Computer, "Wall", {28, z});
    }
    const WorldPosition goal = TestGrid::At(48, 21);
    const double undisturbed = march(goal, false);
    EXPECT_LT(undisturbed, 40);
    EXPECT_LT(march(goal, true), undisturbed + 3);
}

}  // namespace
}  // namespace Ordovan::Hosting
