// Armies on the march that stay together, whatever happens on their way.

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <set>
#include <vector>

#include "Hosting/HostedMatch.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class MarchTests : public ::testing::Test, protected HostedMatch {
protected:
    explicit MarchTests(MatchSetup setup = SmallMatch()) : HostedMatch(std::move(setup)) { Match.Start(); }

    std::vector<EntityKey> AddLine(std::int64_t owner, const std::vector<Name>& types, double x, double z) {
        std::vector<EntityKey> line;
        for (const Name type : types) {
            line.push_back(Add(owner, type, x, z + 8 * static_cast<double>(line.size())));
        }
        return line;
    }
    double X(const EntityKey& unit) const { return Entity(unit).Position.X; }
    /// To the right, for seven seconds.
    void RunAway(const EntityKey& unit, double speed) {
        for (int step = 0; step < 70; ++step) {
            EntityState leaving = Entity(unit);
            leaving.Position.X += 0.1 * speed;
            Match.Rules().Authority.TryUpdateEntity(leaving);
            Play(0.1);
        }
    }
};

class RiverMarchTests : public MarchTests {
protected:
    RiverMarchTests() : MarchTests(RiverMatch()) {}
};

/// A ridge lies across the map, and the ways around its ends are as long as each other.
class RidgeMarchTests : public MarchTests {
protected:
    RidgeMarchTests() : MarchTests(RidgeMatch()) {}

private:
    static MatchSetup RidgeMatch() {
        MapBlueprintParts parts = SmallBattlefield();
        parts.Obstacles.push_back({ObstacleKind::Rock, "", 256, 240, 208, 16, 4, 0, true});
        MatchSetup setup = SmallMatch();
        setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
        return setup;
    }
};

TEST_F(MarchTests, NobodyOnTheGroundFollowsAnAircraftHome) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto soldiers = AddLine(Human, {"RocketSoldier", "RocketSoldier", "Medic"}, 150, 200);
    const EntityKey gunship = Add(Computer, "Gunship", 210, 200);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(soldiers), gunship});
    RunAway(gunship, 28);
    Play(15);
    for (const EntityKey& soldier : soldiers) {
        EXPECT_LT(X(soldier), 210);
    }

    // One that stays where it is they do shoot down.
    const EntityKey parked = Add(Computer, "Gunship", 330, 200);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(soldiers), parked});
    Play(30);
    EXPECT_FALSE(Exists(parked));
}

TEST_F(MarchTests, ADogLeadsNobodyAcrossTheMapButAHarvesterIsFollowed) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto follow = [&](Name enemy, double speed) {
        const EntityKey soldier = Add(Human, "Minigunner", 100, 200);
        const EntityKey prey = Add(Computer, enemy, 150, 200);
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{{soldier.Id}, prey});
        RunAway(prey, speed);
        RunAway(prey, speed);
        return X(soldier);
    };
    EXPECT_LT(follow("AttackDog", 26), 150);
    EXPECT_GT(follow("Harvester", 12), 230);
}

TEST_F(MarchTests, TroopsWhoScatterGoOnWithTheirWayAfterwards) {
    const auto tanks = AddLine(Human, {"MediumTank", "MediumTank", "MediumTank"}, 100, 200);
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(tanks), {150, 0, 200}});
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(tanks), {150, 0, 300}, /*AfterRest=*/true});
    Play(1);
    for (int again = 0; again < 3; ++again) {
        Order(CommandKind::Scatter, Payload::Units{IdsOf(tanks)});
    }
    const double before = X(tanks[1]);
    Play(0.5);
    EXPECT_LT(X(tanks[1]), before) << "first they part";
    Play(18);
    for (const EntityKey& tank : tanks) {
        EXPECT_LT(GroundDistance(Entity(tank).Position, {150, 0, 300}), 10);
    }
    Order(CommandKind::Scatter, Payload::Units{IdsOf(tanks)});
    Play(10);
    EXPECT_GT(GroundDistance(Entity(tanks[0]).Position, Entity(tanks[1]).Position), 15) << "idle ones stay apart";
}

TEST_F(MarchTests, WhoCannotFightDoesNotReachTheDarkBeforeTheTanks) {
    const EntityKey tank = Add(Human, "HeavyTank", 100, 200);
    const auto others = AddLine(Human, {"AttackDog", "SupplyTruck", "AntiAir", "Engineer", "APC"}, 110, 210);
    std::vector group = others;
    group.push_back(tank);
    const EntityKey scout = Add(Human, "Humvee", 100, 190);
    group.push_back(scout);
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(group), {420, 0, 200}});
    Play(12);
    EXPECT_GT(X(scout), 350);
    for (const EntityKey& unit : others) {
        EXPECT_LT(X(unit), X(tank) + 48);
    }
    Play(20);
    for (const EntityKey& unit : others) {
        EXPECT_GT(X(unit), 400);
    }
    // Home they run.
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(group), {84, 0, 84}});
    Play(12);
    EXPECT_LT(X(others[0]), X(tank) - 100);
}

TEST_F(MarchTests, WhoHuntsAircraftStaysAmongTheTanks) {
    auto group = AddLine(Human, {"HeavyTank", "HeavyTank", "HeavyTank", "AntiAir", "AttackDog"}, 80, 200);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(group), {420, 0, 200}});
    for (int second = 0; second < 25; ++second) {
        Play(1);
        EXPECT_LT(std::max(X(group[3]), X(group[4])), X(group[0]) + 20);
    }
    EXPECT_GT(X(group[3]), 350);
}

TEST_F(MarchTests, ManyTanksAndTheirHelpersDontWaitForOneSlowGun) {
    std::vector<Name> types(9, "MediumTank");
    types.insert(types.end(), {"Artillery", "RepairVehicle"});
    const auto group = AddLine(Human, types, 80, 180);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(group), {420, 0, 220}});
    Play(18);
    EXPECT_LT(X(group[9]), X(group[0]) - 100);
    EXPECT_GT(X(group[10]), X(group[0]) - 50);
}

TEST_F(MarchTests, ArtilleryAndRocketsArriveWithTheRestOfTheArmy) {
    const auto group = AddLine(Human,
                               {"HeavyTank", "HeavyTank", "HeavyTank", "HeavyTank", "MediumTank", "Minigunner",
                                "Minigunner", "RocketSoldier", "RocketSoldier", "Artillery", "Artillery"},
                               80, 180);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(group), {420, 0, 220}});
    while (X(group[0]) < 380) {
        Play(0.5);
        ASSERT_LT(Match.Rules().Clock.Now, 40);
    }
    for (const EntityKey& unit : group) {
        EXPECT_GT(X(unit), 340);
    }
}

TEST_F(MarchTests, WhoAttacksABuildingArrivesTogether) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey plant = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {48, 26}).value();
    const auto group =
        AddLine(Human, {"HeavyTank", "HeavyTank", "HeavyTank", "Humvee", "AntiAir", "AttackDog"}, 80, 190);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(group), plant});
    for (int second = 0; second < 20; ++second) {
        Play(1);
        for (const EntityKey& unit : group) {
            EXPECT_LT(X(unit), X(group[0]) + 48);
        }
    }
    Play(15);
    EXPECT_FALSE(Exists(plant));
}

TEST_F(MarchTests, HoweverAnArmyIsSentToFightItArrivesTogether) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    for (const CommandKind kind : {CommandKind::AttackMove, CommandKind::AttackTarget}) {
        for (const bool goesSomewhereFirst : {false, true}) {
            const EntityKey enemy = Add(Computer, "HeavyTank", 490, 200);
            auto army = AddLine(
                Human, {"Humvee", "MediumTank", "MediumTank", "MediumTank", "MediumTank", "RocketSoldier", "Artillery"},
                80, 180);
            if (goesSomewhereFirst) {
                Order(CommandKind::Move, Payload::UnitsAt{IdsOf(army), {380, 0, 200}});
            }
            Order(kind, kind == CommandKind::AttackMove
                            ? CommandPayload(Payload::UnitsAt{IdsOf(army), {490, 0, 200}, goesSomewhereFirst})
                            : Payload::UnitsTarget{IdsOf(army), enemy, goesSomewhereFirst});
            const auto isBehind = [this](const EntityKey& a, const EntityKey& b) { return X(a) < X(b); };
            const double start = Match.Rules().Clock.Now;
            while (X(*std::ranges::max_element(army, isBehind)) < 420) {
                Play(0.5);
                ASSERT_LT(Match.Rules().Clock.Now, start + 60);
            }
            EXPECT_GT(X(*std::ranges::min_element(army, isBehind)), 420 - 48);
            army.push_back(enemy);
            for (const EntityKey& unit : army) {
                Match.Rules().Authority.RemoveEntity(unit);
            }
        }
    }
}

TEST_F(MarchTests, AnArmyTooLargeForOneOrderArrivesTogether) {
    const auto fast = AddLine(Human, std::vector<Name>(CoreLimits::MaxSelection, "MediumTank"), 60, 140);
    const auto slow = AddLine(Human, std::vector<Name>(6, "HeavyTank"), 70, 180);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(fast), {440, 0, 200}});
    Play(1);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(slow), {440, 0, 210}});
    Play(24);
    EXPECT_LT(X(fast[0]) - X(slow[0]), 40);
    EXPECT_GT(X(fast[0]), 320);
}

TEST_F(MarchTests, WhoIsFarAheadOfItsArmyDrivesSlowlyOrAloneButNeverStands) {
    const auto army = AddLine(Human, std::vector<Name>(5, "MediumTank"), 40, 200);
    const auto orderFrom = [&](double x) {
        auto all = army;
        all.push_back(Add(Human, "MediumTank", x, 180));
        Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(all), {470, 0, 200}});
        return all.back();
    };
    const EntityKey ahead = orderFrom(300);
    Play(4);
    EXPECT_GT(X(ahead), 315);
    Play(11);
    EXPECT_LT(X(ahead), 440) << "it arrives with them";
    for (const EntityKey& tank : army) {
        EntityState back = Entity(tank);
        back.Position.X = 40;
        Match.Rules().Authority.TryUpdateEntity(back);
    }
    const EntityKey farAhead = orderFrom(400);
    Play(6);
    EXPECT_GT(X(farAhead), 450);
}

TEST_F(MarchTests, AGunshipWaitsForTanksThatAreRepairedBeforeTheyAttack) {
    const EntityKey depot = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {20, 24}).value();
    const std::vector tanks{AddHurt(Human, "MediumTank", 130, 190, 100), AddHurt(Human, "MediumTank", 130, 200, 100)};
    const EntityKey gunship = Add(Human, "Gunship", 120, 200);
    const std::vector army{tanks[0].Id, tanks[1].Id, gunship.Id};
    Order(CommandKind::Move, Payload::UnitsAt{army, Entity(depot).Position});
    Order(CommandKind::AttackMove, Payload::UnitsAt{army, {470, 0, 200}, /*AfterRest=*/true});
    for (int second = 0; second < 24; ++second) {
        Play(1);
        EXPECT_LT(X(gunship), std::max(X(tanks[0]), X(tanks[1])) + 60);
    }
    EXPECT_GT(X(gunship), 250);
}

TEST_F(MarchTests, TanksThatAreRepairedBeforeTheyAttackSetOutTogether) {
    const EntityKey depot = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {20, 24}).value();
    const EntityKey whole = Add(Human, "MediumTank", 130, 190);
    const EntityKey hurt = AddHurt(Human, "HeavyTank", 130, 200, 100);
    const std::vector tanks{whole.Id, hurt.Id};
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Entity(depot).Position});
    Order(CommandKind::AttackMove, Payload::UnitsAt{tanks, {470, 0, 200}, /*AfterRest=*/true});
    Play(4);
    Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Refinery", {33, 24});
    const EntityKey raider = Add(Computer, "Minigunner", 255, 200);
    Play(10);
    EXPECT_FALSE(Exists(raider)) << "who waits defends the base";
    ASSERT_LT(Entity(hurt).HitPoints, Entity(hurt).MaxHitPoints);
    for (int second = 0; second < 60; ++second) {
        Play(1);
        ASSERT_LT(X(whole), X(hurt) + 100);
    }
    EXPECT_GT(X(whole), 400);
}

TEST_F(MarchTests, TheFastestOfAnArmyCatchWhoCanOnlyFlee) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey truck = Add(Computer, "SupplyTruck", 400, 200);
    const auto army = AddLine(Human, {"Humvee", "Humvee", "HeavyTank", "HeavyTank", "HeavyTank"}, 80, 180);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(army), truck});
    Play(14);
    EXPECT_GT(X(army[0]), 360);
}

TEST_F(MarchTests, WhoIsNearToTheBaseDefendsItWithoutTheOthers) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey raider = Add(Computer, "HeavyTank", 110, 90);
    const auto near = AddLine(Human, {"MediumTank", "MediumTank", "MediumTank"}, 290, 90);
    auto army = AddLine(Human, std::vector<Name>(6, "MediumTank"), 480, 90);
    army.insert(army.end(), near.begin(), near.end());
    const auto expectHelp = [&] {
        Play(8);
        for (const EntityKey& tank : near) {
            EXPECT_LT(X(tank), 190);
        }
    };
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(army), {110, 0, 90}});
    expectHelp();
    for (std::size_t i = 0; i < near.size(); ++i) {
        EntityState back = Entity(near[i]);
        back.Position = {290, 0, 90 + 8 * static_cast<double>(i)};
        Match.Rules().Authority.TryUpdateEntity(back);
    }
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(army), raider});
    expectHelp();
}

TEST_F(MarchTests, WhoseTargetOthersHaveShotStillComesForThoseBesideIt) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto tanks = AddLine(Human, {"MediumTank", "MediumTank"}, 150, 200);
    const auto enemies = AddLine(Computer, {"Minigunner", "Minigunner"}, 400, 200);
    for (const EntityKey& enemy : enemies) {
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(tanks), enemy});
        Play(3);
        Match.Rules().Combat.ApplyHazardDamage(enemy, 1e9, DamageCause::Cannon, {});
        const double here = X(tanks[0]);
        Play(3);
        EXPECT_EQ(X(tanks[0]) > here + 20, enemy == enemies.front()) << "nobody goes on for nothing";
    }
}

TEST_F(MarchTests, NobodyWaitsForWhoHasSomethingElseToDoFirst) {
    const auto busy = AddLine(Human, {"MediumTank", "MediumTank", "MediumTank"}, 100, 200);
    const EntityKey idle = Add(Human, "MediumTank", 100, 180);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(busy), {100, 0, 480}});
    std::vector all = busy;
    all.push_back(idle);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(all), {340, 0, 180}, /*AfterRest=*/true});
    Play(17);
    EXPECT_GT(X(idle), 320);
    EXPECT_LT(X(busy[0]), 150);
}

TEST_F(MarchTests, AnArmyThatFirstGoesAroundTheFlankArrivesTogether) {
    const auto army = AddLine(Human, {"MediumTank", "MediumTank", "HeavyTank", "HeavyTank", "RocketSoldier"}, 100, 300);
    const WorldPosition goal{420, 0, 250};
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(army), {130, 0, 60}});
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(army), goal, /*AfterRest=*/true});
    const auto wayLeft = [&](const EntityKey& unit) { return GroundDistance(Entity(unit).Position, goal); };
    for (int seconds = 0; seconds < 90 && wayLeft(army.front()) > 60; ++seconds) {
        Play(1);
    }
    EXPECT_LT(wayLeft(army.front()), 61);
    EXPECT_LT(wayLeft(army.back()), 160);
}

TEST_F(MarchTests, AUnitThatWasSteeredFollowsItsArmy) {
    const auto tanks = AddLine(Human, {"MediumTank", "MediumTank", "MediumTank"}, 100, 200);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(tanks), {350, 0, 200}});
    Play(3);
    ASSERT_EQ(Match.Rules().Drivers.Begin(Human, tanks[1]), PossessionRefusal::None);
    const WorldPosition place = Entity(tanks[1]).Position;
    Play(4);
    EXPECT_EQ(Entity(tanks[1]).Position, place);
    Match.Rules().Drivers.End(Human);
    Play(16);
    EXPECT_GT(X(tanks[1]), 330);
}

TEST_F(RidgeMarchTests, AnArmyTakesOneWayToABuildingThoughAnotherIsAsLong) {
    Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {30, 48});
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    for (const CommandKind kind : {CommandKind::AttackMove, CommandKind::Move}) {
        std::vector<EntityKey> tanks;
        for (const double z : {150, 158, 166}) {
            for (const double x : {232, 240, 248, 256, 264, 272, 280}) {
                tanks.push_back(Add(Human, "MediumTank", x, z));
            }
        }
        Order(kind, Payload::UnitsAt{IdsOf(tanks), {252, 0, 396}});
        Play(11);
        const auto west = std::ranges::count_if(tanks, [&](const EntityKey& tank) { return X(tank) < 256; });
        EXPECT_TRUE(west == 0 || west == std::ssize(tanks)) << west << " in the west, order " << static_cast<int>(kind);
    }
}

TEST_F(RidgeMarchTests, AnArmyThatStandsAllOverItsBaseTakesOneWay) {
    for (const CellCoordinate place : {CellCoordinate{30, 13}, {24, 16}, {30, 19}, {36, 16}}) {
        Match.Rules().Buildings.TryCreateStartingBuilding(Human, "WarFactory", place);
    }
    std::vector<EntityKey> tanks;
    for (const double z : {96, 124, 178}) {
        for (const double x : {180, 210, 240, 272, 302, 332}) {
            tanks.push_back(Match.Rules().Arrivals.TrySpawn(Human, "MediumTank", {x, 0, z}).value());
        }
    }
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(tanks), {256, 0, 396}});
    std::set<bool> sides;
    for (int second = 0; second < 20; ++second) {
        Play(1);
        for (const EntityKey& tank : tanks) {
            if (std::abs(Entity(tank).Position.Z - 240) < 12) {
                sides.insert(X(tank) < 256);
            }
        }
    }
    EXPECT_EQ(sides.size(), 1);
}

TEST_F(RiverMarchTests, AnArmyWhoseBridgeFallsStaysOnOneBank) {
    Bridge& bridge = *Match.Rules().Bridges.Find(Match.Rules().Bridges.Snapshot().front().Center, 1);
    const WorldPosition deck = bridge.Center();
    // Onto its middle, and near its other end.
    for (const double farther : {0, 24}) {
        std::vector<EntityKey> tanks;
        for (int i = 0; i < 12; ++i) {
            tanks.push_back(Match.Rules().Arrivals.TrySpawn(Human, "MediumTank", {deck.X, 0, deck.Z - 110}).value());
        }
        Order(CommandKind::Move, Payload::UnitsAt{IdsOf(tanks), {deck.X, 0, deck.Z + farther}});
        Play(1);
        bridge.TakeHit(1e9);
        Play(70);
        const auto isAcross = [&](const EntityKey& tank) { return Entity(tank).Position.Z > deck.Z; };
        const auto across = std::ranges::count_if(tanks, isAcross);
        EXPECT_TRUE(across == 0 || across == 12) << across;
        for (const EntityKey& tank : tanks) {
            EXPECT_LT(GroundDistance(Entity(tank).Position, deck), 90);
        }
        bridge.Rebuild();
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
