// Who fights whom when nobody has said so, and what becomes of orders to fight.

#include <algorithm>
#include <gtest/gtest.h>
#include <iterator>
#include <vector>

#include "Base/Angles.h"
#include "Hosting/HostedMatch.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class FightTests : public ::testing::Test, protected HostedMatch {
protected:
    FightTests() { Match.Start(); }

    EntityKey Build(std::int64_t owner, Name type, int x, int z) {
        return Match.Rules().Buildings.TryCreateStartingBuilding(owner, type, {x, z}).value();
    }
    std::vector<EntityKey> AddLine(std::int64_t owner, Name type, int count, double x) {
        std::vector<EntityKey> line;
        for (int i = 0; i < count; ++i) {
            line.push_back(Add(owner, type, x, 184 + 8 * i));
        }
        return line;
    }
    /// Four tanks beside a wall from one cell to another.
    std::vector<EntityKey> AddTanksAtWall(double x, int first, int last) {
        for (int cell = first; cell <= last; ++cell) {
            Build(Human, "Wall", cell, 27);
        }
        std::vector<EntityKey> tanks;
        for (int i = 0; i < 4; ++i) {
            tanks.push_back(Add(Human, "MediumTank", x + 8 * i, 200));
        }
        return tanks;
    }
    int CountLiving(const std::vector<EntityKey>& units) const {
        return static_cast<int>(std::ranges::count_if(units, [this](const EntityKey& unit) { return Exists(unit); }));
    }
    /// The computer player gives an order.
    void OrderAsEnemy(CommandKind kind, CommandPayload payload) {
        const MatchStamp& stamp = Match.Rules().Stamp();
        Match.Rules().Router.Submit(enemy_, {stamp.MatchUid, stamp.Epoch, ++enemyOrders_, kind, std::move(payload)});
    }
    /// The computer's engineer goes to take the building.
    void SendThief(const EntityKey& engineer, const EntityKey& building) {
        OrderAsEnemy(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, building});
    }

private:
    ActorHandle enemy_ = Match.Rules().Authority.IssueActor(Computer, ActorNamespace::Ai);
    std::int64_t enemyOrders_ = 0;
};

TEST_F(FightTests, TanksBesideAFactoryTurnToWhoShootsAtThem) {
    Build(Computer, "WarFactory", 26, 23);
    const auto tanks = AddLine(Human, "MediumTank", 5, 194);
    Play(3);
    const auto soldiers = AddLine(Computer, "RocketSoldier", 5, 165);
    Play(30);
    EXPECT_EQ(CountLiving(soldiers), 0);
    EXPECT_EQ(CountLiving(tanks), 5);
}

TEST_F(FightTests, TanksLeaveTheYardThatTheyShootAtToHelpAComrade) {
    const EntityKey yard = Build(Computer, "ConstructionYard", 26, 23);
    AddLine(Human, "MediumTank", 5, 188);
    Play(3);
    ASSERT_LT(Entity(yard).HitPoints, Entity(yard).MaxHitPoints);
    const EntityKey comrade = Add(Human, "HeavyTank", 188, 247);
    std::vector<EntityKey> soldiers;
    for (int i = 0; i < 5; ++i) {
        soldiers.push_back(Add(Computer, "RocketSoldier", 176 + 6 * i, 272));
    }
    Play(12);
    EXPECT_EQ(CountLiving(soldiers), 0);
    EXPECT_TRUE(Exists(comrade));
    Play(25);
    EXPECT_FALSE(Exists(yard)) << "then they go on";
}

TEST_F(FightTests, RiflemenLeaveNoPowerPlantForTanksThatWouldCrushThem) {
    const EntityKey plant = Build(Computer, "PowerPlant", 26, 24);
    const auto riflemen = AddLine(Human, "Minigunner", 4, 200);
    Add(Human, "HeavyTank", 200, 155);
    for (const double x : {176, 190, 204}) {
        Add(Computer, "HeavyTank", x, 135);
    }
    Play(4);
    for (const EntityKey& rifleman : riflemen) {
        EXPECT_EQ(Match.Rules().Orders.Combat.GetTarget(rifleman), plant);
    }
}

TEST_F(FightTests, ASniperDrawsOnlyAFewTanksFromTheYardThatTheyShootAt) {
    const EntityKey yard = Build(Computer, "ConstructionYard", 26, 23);
    const auto tanks = AddLine(Human, "MediumTank", 10, 188);
    Play(2);
    const EntityKey sniper = Add(Computer, "Sniper", 150, 220);
    std::set<EntityKey> drawn;
    for (int look = 0; look < 12; ++look) {
        Play(0.5);
        std::ranges::copy_if(tanks, std::inserter(drawn, drawn.end()), [&](const EntityKey& tank) {
            return Match.Rules().Orders.Combat.GetTarget(tank) == sniper;
        });
    }
    EXPECT_FALSE(Exists(sniper));
    EXPECT_LE(drawn.size(), 5u);
    EXPECT_TRUE(Exists(yard));
}

TEST_F(FightTests, TanksSpareTheFactoryThatTheirEngineerIsToTake) {
    const EntityKey factory = Build(Computer, "WarFactory", 26, 23);
    AddLine(Human, "MediumTank", 5, 194);
    const EntityKey engineer = Add(Human, "Engineer", 130, 200);
    Play(1);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, factory});
    Play(12);
    EXPECT_EQ(Entity(factory).Owner, Human);
    EXPECT_GT(Entity(factory).HitPoints, 0.7 * Entity(factory).MaxHitPoints);
}

TEST_F(FightTests, AnEngineerStaysBehindTheTanksUntilTheTowerOnHisWayHasFallen) {
    const EntityKey refinery = Build(Computer, "Refinery", 42, 23);
    Build(Computer, "GuardTower", 36, 24);
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    std::vector<std::int64_t> army = IdsOf(AddLine(Human, "HeavyTank", 4, 170));
    army.push_back(Add(Human, "Engineer", 175, 200).Id);
    Play(1);
    Order(CommandKind::AttackStructure, Payload::UnitsAt{army, Entity(refinery).Position});
    Play(35);
    EXPECT_EQ(Entity(refinery).Owner, Human);
    EXPECT_EQ(Entity(refinery).HitPoints, Entity(refinery).MaxHitPoints);
}

TEST_F(FightTests, AnArmyMarchesPastWallsAndNobodyShootsThemUntold) {
    std::vector<EntityKey> walls;
    for (int x = 20; x < 40; ++x) {
        walls.push_back(Build(Computer, "Wall", x, 27));
    }
    const EntityKey tank = Add(Human, "MediumTank", 130, 200);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id}, {340, 0, 200}});
    Play(16);
    EXPECT_GT(Entity(tank).Position.X, 325);
    EXPECT_EQ(CountLiving(walls), 20);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, walls.back()});
    Play(25);
    EXPECT_FALSE(Exists(walls.back()));
}

TEST_F(FightTests, AnEnemyWhoSlipsAwayBeforeTheOrderArrivesIsSoughtWhereHeWasSeen) {
    const EntityKey tank = Add(Human, "MediumTank", 200, 300);
    const EntityKey prey = Add(Computer, "RepairVehicle", 285, 300);
    Match.Rules().RefreshFog();
    EntityState away = Entity(prey);
    away.Position.X = 340;
    Match.Rules().Authority.TryUpdateEntity(away);
    ASSERT_FALSE(Match.Rules().Visibility.IsVisible(1, away));
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, prey});
    const UnitOrder* order = Match.Rules().Orders.Book.OrderOf(tank);
    ASSERT_TRUE(order);
    EXPECT_EQ(order->TargetPos, (WorldPosition{285, 0, 300}));
    Play(30);
    EXPECT_FALSE(Exists(prey));

    const EntityKey hidden = Add(Computer, "RepairVehicle", 450, 450);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, hidden});
    EXPECT_FALSE(Match.Rules().Orders.Book.OrderOf(tank)) << "nobody has ever seen it";
}

TEST_F(FightTests, WhoIsSentToABuildingOutOfSightAlsoFightsForWhatStandsAroundIt) {
    const EntityKey known = Build(Computer, "PowerPlant", 36, 24);
    const EntityKey other = Build(Computer, "PowerPlant", 41, 24);
    const auto tanks = IdsOf(AddLine(Human, "MediumTank", 4, 150));
    Order(CommandKind::AttackMove, Payload::UnitsAt{tanks, Entity(known).Position});
    Play(40);
    EXPECT_FALSE(Exists(known));
    EXPECT_FALSE(Exists(other));
}

TEST_F(FightTests, WhoIsToComeBackFromABuildingOutOfSightLeavesTheOthersAlone) {
    const EntityKey known = Build(Computer, "PowerPlant", 36, 24);
    const EntityKey other = Build(Computer, "PowerPlant", 36, 28);
    const auto tanks = AddLine(Human, "MediumTank", 4, 150);
    Order(CommandKind::AttackStructure, Payload::UnitsAt{IdsOf(tanks), Entity(known).Position});
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(tanks), {150, 0, 200}, /*AfterRest=*/true});
    Play(40);
    EXPECT_FALSE(Exists(known));
    EXPECT_EQ(Entity(other).HitPoints, Entity(other).MaxHitPoints);
    EXPECT_LT(GroundDistance(Entity(tanks.front()).Position, {150, 0, 200}), 20);
}

TEST_F(FightTests, WhoeverIsSentIntoABaseDestroysWhatIsLeftAroundThereAndComesBack) {
    const std::vector near{Build(Computer, "PowerPlant", 32, 24), Build(Computer, "PowerPlant", 39, 24),
                           Build(Computer, "PowerPlant", 42, 24)};
    const EntityKey far = Build(Computer, "PowerPlant", 52, 24);
    const WorldPosition middle = Entity(near.front()).Position;
    const auto tanks = AddLine(Human, "MediumTank", 4, 150);
    const WorldPosition outside{middle.X - 60, 0, middle.Z};
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(tanks), outside});
    Play(20);
    EXPECT_EQ(CountLiving(near), 3) << "they only wait there";
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(tanks), middle});
    Play(60);
    EXPECT_EQ(CountLiving(near), 0);
    EXPECT_TRUE(Exists(far));
    for (const EntityKey& tank : tanks) {
        EXPECT_LT(GroundDistance(Entity(tank).Position, middle), 24);
    }
}

TEST_F(FightTests, ArtilleryWithoutAnArmyDrivesNoDeeperIntoABase) {
    const std::vector plants{Build(Computer, "PowerPlant", 36, 24), Build(Computer, "PowerPlant", 46, 24)};
    const auto guns = AddLine(Human, "Artillery", 3, 200);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(guns), Entity(plants.front()).Position});
    Play(60);
    EXPECT_EQ(CountLiving(plants), 1);
}

TEST_F(FightTests, NoPowerPlantOnTheWayHoldsUpWhoIsSentToABuildingOutOfSight) {
    const EntityKey yard = Build(Computer, "ConstructionYard", 44, 24);
    const EntityKey plant = Build(Computer, "PowerPlant", 27, 23);
    const auto tanks = IdsOf(AddLine(Human, "MediumTank", 4, 150));
    Order(CommandKind::AttackStructure, Payload::UnitsAt{tanks, Entity(yard).Position});
    Play(25);
    EXPECT_EQ(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
    EXPECT_LT(Entity(yard).HitPoints, Entity(yard).MaxHitPoints);
}

TEST_F(FightTests, AnAttackIntoAnUnseenBaseFightsThoseWhoDefendIt) {
    const EntityKey yard = Build(Computer, "ConstructionYard", 44, 24);
    const auto guards = AddLine(Computer, "RocketSoldier", 5, 320);
    const auto tanks = AddLine(Human, "HeavyTank", 6, 150);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(tanks), Entity(yard).Position});
    for (int second = 0; second < 40 && Entity(yard).HitPoints == Entity(yard).MaxHitPoints; ++second) {
        Play(1);
    }
    EXPECT_EQ(CountLiving(guards), 0) << "they had the yard in sight long before";
    EXPECT_LT(Entity(yard).HitPoints, Entity(yard).MaxHitPoints);
}

TEST_F(FightTests, WhoIsOnTheWayToItsTargetFiresAtEnemiesAheadAndDoesNotStop) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey plant = Build(Computer, "PowerPlant", 56, 24);
    const EntityKey ahead = Add(Computer, "HeavyTank", 250, 180);
    const EntityKey behind = Add(Computer, "HeavyTank", 130, 200);
    const auto tanks = AddLine(Human, "HeavyTank", 5, 150);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(tanks), plant});
    Play(26);
    EXPECT_TRUE(!Exists(ahead) || Entity(ahead).HitPoints < Entity(ahead).MaxHitPoints);
    EXPECT_EQ(Entity(behind).HitPoints, Entity(behind).MaxHitPoints) << "nobody shoots while he runs away";
    for (const EntityKey& tank : tanks) {
        EXPECT_TRUE(!Exists(tank) || Entity(tank).Position.X > 380);
    }
}

TEST_F(FightTests, OnlyWhoCanHurtAHarvesterStopsForItOnTheWay) {
    const EntityKey harvester = Add(Computer, "Harvester", 250, 200);
    Match.Rules().Harvesters.NotifyStop(harvester);
    const auto riflemen = AddLine(Human, "Minigunner", 3, 150);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(riflemen), {360, 0, 200}});
    Play(30);
    for (const EntityKey& rifleman : riflemen) {
        EXPECT_GT(Entity(rifleman).Position.X, 340);
    }
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(AddLine(Human, "MediumTank", 3, 150)), {360, 0, 200}});
    Play(10);
    EXPECT_LT(Entity(harvester).HitPoints, Entity(harvester).MaxHitPoints - 100);
}

TEST_F(FightTests, OrdersAreCarriedOutOneAfterTheOther) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey tank = Add(Human, "MediumTank", 150, 200);
    const EntityKey harvester = Add(Computer, "Harvester", 230, 270);
    // It doesn't get far.
    Match.Rules().Combat.ApplyHazardDamage(harvester, 620, DamageCause::Lightning, {});
    const EntityKey guard = Add(Computer, "Minigunner", 300, 314);
    // Backwards at first, but not all the way.
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, {150, 0, 225}});
    EXPECT_TRUE(Match.Rules().Orders.Book.IsReversing(tank));
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, harvester, true});
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id}, {300, 0, 300}, true});
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, {200, 0, 400}, true});
    EXPECT_EQ(See()->OwnOrders->front().Waypoints.size(), 3u);
    Play(4);
    EXPECT_FALSE(Match.Rules().Orders.Book.IsReversing(tank));
    Play(90);
    EXPECT_FALSE(Exists(harvester));
    EXPECT_FALSE(Exists(guard));
    EXPECT_EQ(Entity(tank).Position, (WorldPosition{200, 0, 400}));
}

TEST_F(FightTests, WhoLooksAfterFightersStaysBehindThem) {
    const auto tanks = AddLine(Human, "MediumTank", 3, 150);
    const EntityKey medic = Add(Human, "Medic", 160, 190);
    const EntityKey repairer = Add(Human, "RepairVehicle", 140, 200);
    // They keep the tanks busy for a while.
    AddLine(Computer, "HeavyTank", 2, 260);
    std::vector<std::int64_t> group{medic.Id, repairer.Id};
    std::ranges::transform(tanks, std::back_inserter(group), &EntityKey::Id);
    Order(CommandKind::AttackMove, Payload::UnitsAt{group, {400, 0, 200}});
    Play(12);
    for (const EntityKey& unit : {medic, repairer}) {
        EXPECT_GT(Entity(unit).Position.X, 200);
        EXPECT_LT(Entity(unit).Position.X, 240);
    }
    // Alone, they just go.
    Order(CommandKind::AttackMove, Payload::UnitsAt{{medic.Id}, {100, 0, 300}});
    Play(20);
    EXPECT_EQ(Entity(medic).Position, (WorldPosition{100, 0, 300}));
}

TEST_F(FightTests, WhoeverCantFightComesAlongToAnAttackAndLives) {
    auto group = IdsOf(AddLine(Human, "HeavyTank", 7, 150));
    std::vector<EntityKey> others;
    for (const Name type : {"Engineer", "MCV", "SupplyTruck", "Medic"}) {
        others.push_back(Add(Human, type, 130, 190.0 + 10 * static_cast<double>(others.size())));
        group.push_back(others.back().Id);
    }
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{others[2].Id}, {}});
    Play(5);
    // The tanks drive past its guards.
    const EntityKey yard = Build(Computer, "ConstructionYard", 44, 24);
    Build(Computer, "GuardTower", 36, 22);
    Build(Computer, "GuardTower", 36, 27);
    for (const Name type : {"Minigunner", "RocketSoldier", "Grenadier", "Sniper"}) {
        AddLine(Computer, type, 1, 320);
    }
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{group, yard});
    Play(40);
    EXPECT_FALSE(Exists(yard));
    EXPECT_EQ(CountLiving(others), 4);
    for (const EntityKey& unit : others) {
        EXPECT_TRUE(!Exists(unit) || Entity(unit).Position.X > 180);
    }
}

TEST_F(FightTests, WhoLooksAfterFightersGoesToWhoIsHurtOnceTheyHaveArrived) {
    const EntityKey repairer = Add(Human, "RepairVehicle", 130, 200);
    std::vector<EntityKey> tanks;
    for (const double x : {150, 160, 170, 180, 190}) {
        std::ranges::copy(AddLine(Human, "MediumTank", 5, x), std::back_inserter(tanks));
    }
    std::vector<std::int64_t> group{repairer.Id};
    std::ranges::transform(tanks, std::back_inserter(group), &EntityKey::Id);
    Order(CommandKind::AttackMove, Payload::UnitsAt{group, {300, 0, 200}});
    Play(20);
    const auto distance = [&](const EntityKey& tank) {
        return GroundDistance(Entity(tank).Position, Entity(repairer).Position);
    };
    EntityState hurt = Entity(*std::ranges::max_element(tanks, {}, distance));
    ASSERT_GT(distance(hurt.Key), 30);
    hurt.HitPoints /= 2;
    Match.Rules().Authority.TryUpdateEntity(hurt);
    Play(30);
    EXPECT_EQ(Entity(hurt.Key).HitPoints, hurt.MaxHitPoints);
}

TEST_F(FightTests, WhoLooksAfterFightersLeavesWithThem) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey tank = Add(Human, "MediumTank", 150, 200);
    const EntityKey medic = Add(Human, "Medic", 150, 210);
    const EntityKey truck = Add(Computer, "SupplyTruck", 300, 200);
    const std::vector group{tank.Id, medic.Id};
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{group, truck});
    Order(CommandKind::Move, Payload::UnitsAt{group, {150, 0, 300}, true});
    Play(12);
    ASSERT_TRUE(Exists(truck));
    EXPECT_LT(GroundDistance(Entity(medic).Position, Entity(tank).Position), 30);
    Play(30);
    EXPECT_FALSE(Exists(truck));
    for (const EntityKey& unit : {tank, medic}) {
        EXPECT_LT(GroundDistance(Entity(unit).Position, {150, 0, 300}), 10);
    }
}

TEST_F(FightTests, WhoLooksAfterFightersComesAsNearAsItCan) {
    Build(Human, "PowerPlant", 36, 24);
    for (int z = 20; z < 32; ++z) {
        Build(Human, "Wall", 28, z);
    }
    const EntityKey gunship = Add(Human, "Gunship", 300, 204);
    const EntityKey repairer = Add(Human, "RepairVehicle", 150, 210);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{gunship.Id, repairer.Id}, {300, 0, 204}});
    Play(20);
    EXPECT_LT(GroundDistance(Entity(repairer).Position, Entity(gunship).Position), 25);
}

TEST_F(FightTests, WhoLooksAfterFightersGoesBackWhenTheyAreDead) {
    const EntityKey tank = Add(Human, "MediumTank", 150, 200);
    const EntityKey medic = Add(Human, "Medic", 130, 200);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id, medic.Id}, {400, 0, 200}});
    Play(8);
    EXPECT_GT(Entity(medic).Position.X, 170);
    Match.Rules().Combat.ApplyHazardDamage(tank, 1e9, DamageCause::Lightning, {});
    Play(20);
    EXPECT_EQ(Entity(medic).Position, (WorldPosition{130, 0, 200}));
}

TEST_F(FightTests, ArtilleryWithAWallAtItsBackGetsAwayFromWhoIsTooNear) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    for (int z = 20; z < 30; ++z) {
        Build(Human, "Wall", 23, z);
    }
    const EntityKey artillery = Add(Human, "Artillery", 200, 204);
    const EntityKey truck = Add(Computer, "SupplyTruck", 206, 204);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{artillery.Id}, truck});
    Play(30);
    EXPECT_FALSE(Exists(truck));
}

TEST_F(FightTests, NobodyWatchesWhileOthersAreShotAt) {
    const auto tanks = AddLine(Human, "MediumTank", 6, 250);
    const EntityKey truck = Add(Human, "SupplyTruck", 250, 140);
    const auto artillery = AddLine(Computer, "Artillery", 3, 290);
    Play(25);
    EXPECT_EQ(CountLiving(artillery), 0);
    EXPECT_GE(CountLiving(tanks), 5);
    const EntityKey rocketeer = Add(Computer, "RocketSoldier", 274, 140);
    Play(15);
    EXPECT_FALSE(Exists(rocketeer));
    EXPECT_TRUE(Exists(truck));
    for (const EntityKey& tank : tanks) {
        EXPECT_TRUE(!Exists(tank) || std::abs(Entity(tank).Position.X - 250) < 15) << "they are back at their posts";
    }
}

TEST_F(FightTests, WhoWasPulledOutOfAFightTooHurtForItOnlyLeavesForTheBase) {
    std::vector<EntityKey> others = AddLine(Human, "HeavyTank", 3, 250);
    const auto enemies = AddLine(Computer, "HeavyTank", 3, 272);
    const EntityKey hurt = AddHurt(Human, "MediumTank", 250, 176, 150);
    const EntityKey whole = Add(Human, "MediumTank", 200, 168);
    Order(CommandKind::Move, Payload::UnitsAt{{hurt.Id}, {220, 0, 184}});
    Play(10);
    ASSERT_GT(CountLiving(enemies), 0);
    EXPECT_NEAR(Entity(hurt).Position.X, 220, 4);
    EXPECT_GT(Entity(whole).Position.X, 230) << "others come to help";
    others.push_back(whole);
    others.insert(others.end(), enemies.begin(), enemies.end());
    for (const EntityKey& other : others) {
        Match.Rules().Authority.RemoveEntity(other);
    }
    Build(Human, "PowerPlant", 16, 22);
    const EntityKey raider = Add(Computer, "Grenadier", 140, 162);
    Play(15);
    EXPECT_FALSE(Exists(raider));
}

TEST_F(FightTests, WhoWasSentAwayFromAFightForRepairStaysUntilItIsDone) {
    AddLine(Human, "HeavyTank", 3, 250);
    const auto enemies = AddLine(Computer, "HeavyTank", 3, 272);
    const EntityKey hurt = AddHurt(Human, "MediumTank", 220, 184, 230);
    Add(Human, "RepairVehicle", 210, 176);
    Play(10);
    ASSERT_GT(CountLiving(enemies), 0);
    EXPECT_GT(Entity(hurt).HitPoints, Entity(hurt).MaxHitPoints / 2);
    EXPECT_NEAR(Entity(hurt).Position.X, 220, 4);
}

TEST_F(FightTests, AFewIdleTanksStopAnEngineerWhoComesForTheRefinery) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey refinery = Build(Human, "Refinery", 24, 24);
    const auto tanks = AddLine(Human, "MediumTank", 8, 150);
    const EntityKey engineer = Add(Computer, "Engineer", 340, 200);
    Match.Rules().Visibility.SetSandboxReveal(2, true);
    Play(1);
    SendThief(engineer, refinery);
    int busiest = 0;
    for (int second = 0; second < 20; ++second) {
        Play(1);
        const auto isBusy = [this](const EntityKey& tank) {
            return Match.Rules().Orders.Combat.GetTarget(tank).has_value();
        };
        busiest = std::max(busiest, static_cast<int>(std::ranges::count_if(tanks, isBusy)));
    }
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Entity(refinery).Owner, Human);
    EXPECT_LE(busiest, 4) << "one engineer lures no army away";
}

TEST_F(FightTests, DogsComeFromAcrossTheBaseForAnEngineer) {
    const EntityKey refinery = Build(Human, "Refinery", 24, 24);
    const auto dogs = AddLine(Human, "AttackDog", 3, 110);
    const EntityKey engineer = Add(Computer, "Engineer", 340, 200);
    Match.Rules().Visibility.SetSandboxReveal(2, true);
    Play(1);
    SendThief(engineer, refinery);
    Play(15);
    EXPECT_EQ(Entity(refinery).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
    Play(15);
    EXPECT_NEAR(Entity(dogs.front()).Position.X, 110, 10) << "they go back";
}

TEST_F(FightTests, ATankOutOfACapturedFactoryComesHomeInsteadOfRazingTheBase) {
    const EntityKey factory = Build(Human, "WarFactory", 44, 44);
    const EntityKey plant = Build(Computer, "PowerPlant", 36, 38);
    Match.Rules().Economy.AddCredits(Human, 5000);
    const WorldPosition home{150, 0, 150};
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{factory, home});
    Order(CommandKind::ProduceUnit, Payload::Production{factory, "MediumTank"});
    Play(50);
    const auto entities = Match.Rules().State().SnapshotEntities();
    const auto tank = std::ranges::find(*entities, Name("MediumTank"), &EntityState::DefinitionId);
    ASSERT_NE(tank, entities->end());
    EXPECT_LT(GroundDistance(tank->Position, home), 10);
    EXPECT_EQ(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
}

TEST_F(FightTests, OneEngineerDoesntGetPastTanksBehindTheRefinery) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey refinery = Build(Human, "Refinery", 24, 24);
    AddLine(Human, "MediumTank", 6, 152);
    const EntityKey engineer = Add(Computer, "Engineer", 340, 200);
    Match.Rules().Visibility.SetSandboxReveal(2, true);
    Play(1);
    SendThief(engineer, refinery);
    Play(20);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Entity(refinery).Owner, Human);
}

TEST_F(FightTests, ASniperDoesntShootAGuardDownOneByOne) {
    const auto guards = AddLine(Human, "Minigunner", 8, 150);
    const EntityKey sniper = Add(Computer, "Sniper", 240, 212);
    Match.Rules().Orders.Book.Give(sniper, {Task::AttackMove{}, WorldPosition{150, 0, 212}});
    Play(25);
    EXPECT_FALSE(Exists(sniper));
    EXPECT_GE(CountLiving(guards), 4);
}

TEST_F(FightTests, TanksInTheBaseDriveAroundTheFactoryToTheArtilleryThatShootsAtIt) {
    const EntityKey factory = Build(Human, "WarFactory", 34, 28);
    const WorldPosition place = Entity(factory).Position;
    AddLine(Human, "MediumTank", 6, place.X - 75);
    const EntityKey artillery = Add(Computer, "Artillery", place.X + 80, place.Z);
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Match.Rules().Visibility.SetSandboxReveal(2, true);
    Match.Rules().Orders.Book.Give(artillery, {Task::AttackMove{place}, place});
    Play(40);
    EXPECT_FALSE(Exists(artillery));
    EXPECT_TRUE(Exists(factory));
}

TEST_F(FightTests, TanksBehindALongWallDriveAroundItToWhoRaidsTheYardInFront) {
    const EntityKey yard = Build(Human, "ConstructionYard", 27, 24);
    for (int z = 15; z < 38; ++z) {
        Build(Human, "Wall", 25, z);
    }
    AddLine(Human, "MediumTank", 6, 170);
    const auto raiders = AddLine(Computer, "MediumTank", 3, 264);
    Play(40);
    EXPECT_EQ(CountLiving(raiders), 0);
    EXPECT_TRUE(Exists(yard));
}

TEST_F(FightTests, TanksAtOneEndOfTheBaseHelpAtTheOther) {
    const EntityKey yard = Build(Human, "ConstructionYard", 27, 24);
    AddLine(Human, "MediumTank", 2, Entity(yard).Position.X - 115);
    const EntityKey raider = Add(Computer, "Humvee", Entity(yard).Position.X + 26, Entity(yard).Position.Z);
    Play(30);
    EXPECT_FALSE(Exists(raider));
}

TEST_F(FightTests, ALoneEnemyWhoComesAndGoesDrawsNoWholeGuardAway) {
    const auto guards = AddLine(Human, "RocketSoldier", 8, 150);
    const EntityKey lure = Add(Computer, "Humvee", 174, 212);
    Play(0.5);
    Match.Rules().Orders.Book.Give(lure, {Task::Move{}, WorldPosition{350, 0, 212}});
    std::set<EntityKey> drawn;
    for (int second = 0; second < 15; ++second) {
        Play(1);
        std::ranges::copy_if(guards, std::inserter(drawn, drawn.end()),
                             [this](const EntityKey& guard) { return Entity(guard).Position.X > 165; });
    }
    EXPECT_GE(drawn.size(), 1u);
    EXPECT_LE(drawn.size(), 4u);
}

TEST_F(FightTests, IdleUnitsLeaveTheFireOfWhomTheyCantReachAndComeBack) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto tanks = AddTanksAtWall(240, 0, 63);
    const EntityKey onHold = Add(Human, "HeavyTank", 280, 200);
    Order(CommandKind::SetStance, Payload::UnitsStance{{onHold.Id}, UnitStance::Hold});
    const std::vector artillery{Add(Computer, "Artillery", 248, 232), Add(Computer, "Artillery", 256, 232)};
    Play(40);
    EXPECT_EQ(CountLiving(tanks), 4);
    for (const EntityKey& tank : tanks) {
        EXPECT_GT(GroundDistance(Entity(tank).Position, Entity(artillery[0]).Position), 40);
        EXPECT_GT(Entity(tank).Position.Z, 140) << "not farther than need be";
    }
    EXPECT_EQ(Entity(onHold).Position, (WorldPosition{280, 0, 200}));
    for (const EntityKey& gun : artillery) {
        Match.Rules().Combat.ApplyHazardDamage(gun, 1e9, DamageCause::Lightning, {});
    }
    Play(8);
    for (const EntityKey& tank : tanks) {
        EXPECT_NEAR(Entity(tank).Position.Z, 200, 4);
    }
}

TEST_F(FightTests, NobodyComesBackToArtilleryThatStandsAtHisPost) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey vehicle = Add(Human, "MCV", 240, 200);
    const EntityKey gun = Add(Computer, "Artillery", 270, 200);
    Play(5);
    ASSERT_LT(Entity(vehicle).Position.X, 235);
    OrderAsEnemy(CommandKind::Move, Payload::UnitsAt{{gun.Id}, {240, 0, 200}});
    Play(10);
    EXPECT_GT(GroundDistance(Entity(vehicle).Position, Entity(gun).Position), 30);
}

TEST_F(FightTests, AircraftComeHomeFromAnAttackOnABase) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const std::vector plants{Build(Computer, "PowerPlant", 50, 30), Build(Computer, "PowerPlant", 54, 30),
                             Build(Computer, "PowerPlant", 58, 30)};
    const EntityKey tower = Build(Computer, "AATower", 54, 26);
    const auto bombers = AddLine(Human, "Bomber", 4, 100);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(bombers), plants[0]});
    // Once they are gone, nobody knows more than where it stands.
    Match.Rules().Visibility.SetSandboxReveal(1, false);
    Order(CommandKind::AttackStructure, Payload::UnitsAt{IdsOf(bombers), Entity(plants[1]).Position, true});
    Play(35);
    EXPECT_EQ(CountLiving(plants), 1) << "and not what stands beside them";
    EXPECT_EQ(Entity(tower).HitPoints, Entity(tower).MaxHitPoints);
    for (const EntityKey& bomber : bombers) {
        EXPECT_LT(GroundDistance(Entity(bomber).Position, {100, 0, 196}), 24);
    }
}

TEST_F(FightTests, FightersDontStayWithTanksThatTheyOnlyScratch) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto fighters = AddLine(Human, "Fighter", 3, 100);
    const EntityKey target = AddHurt(Computer, "MediumTank", 300, 200, 40);
    Add(Computer, "MediumTank", 310, 200);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(fighters), target});
    Play(16);
    EXPECT_FALSE(Exists(target));
    EXPECT_LT(Entity(fighters[0]).Position.X, 130);
}

TEST_F(FightTests, GunshipsStayWithTheTanksThatTheyAttackWith) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    auto army = AddLine(Human, "Gunship", 3, 100);
    const auto tanks = AddLine(Human, "MediumTank", 3, 100);
    army.insert(army.end(), tanks.begin(), tanks.end());
    const auto enemies = AddLine(Computer, "MediumTank", 3, 300);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(army), enemies[0]});
    Play(30);
    EXPECT_EQ(CountLiving(enemies), 0);
    EXPECT_GT(Entity(army[0]).Position.X, 250);
}

TEST_F(FightTests, AircraftAtHomeFightOnWhenTheirTargetIsDead) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto gunships = AddLine(Human, "Gunship", 3, 200);
    const std::vector raiders{Add(Computer, "Grenadier", 240, 190), Add(Computer, "Grenadier", 240, 200)};
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(gunships), raiders[0]});
    Play(10);
    EXPECT_EQ(CountLiving(raiders), 0);
    EXPECT_LT(Entity(gunships[0]).Position.X, 210);
}

TEST_F(FightTests, HelpersGoOnToTheOthersWhenTheirTargetFalls) {
    const EntityKey friendly = Add(Human, "HeavyTank", 265, 200);
    Order(CommandKind::SetStance, Payload::UnitsStance{{friendly.Id}, UnitStance::Standground});
    const EntityKey helper = Add(Human, "HeavyTank", 200, 200);
    for (int i = 0; i < 4; ++i) {
        Add(Computer, "RocketSoldier", 286, 190 + 6 * i);
    }
    Play(2);
    const auto target = Match.Rules().Orders.Combat.GetTarget(helper);
    ASSERT_TRUE(target);
    const double before = Entity(helper).Position.X;
    Match.Rules().Combat.ApplyHazardDamage(*target, 1e9, DamageCause::Lightning, {});
    Play(1.5);
    EXPECT_GT(Entity(helper).Position.X, before + 8);
}

TEST_F(FightTests, HelpersDriveAroundTheCornerToTheFightAlsoWhenTheyComeTooLate) {
    const auto tanks = AddTanksAtWall(250, 26, 39);
    const EntityKey soldier = Add(Human, "Minigunner", 262, 250);
    const std::vector enemies{Add(Computer, "MediumTank", 256, 285), Add(Computer, "MediumTank", 264, 285)};
    Play(5);
    EXPECT_FALSE(Exists(soldier));
    Play(25);
    EXPECT_EQ(CountLiving(enemies), 0);
    EXPECT_EQ(CountLiving(tanks), 4) << "they came together";
}

TEST_F(FightTests, WhomATowerDroveAwayDoesntComeBackToItAgainAndAgain) {
    const EntityKey tower = Build(Computer, "AATower", 30, 24);
    const EntityKey fighter = Add(Human, "Fighter", 218, 200);
    Play(5);
    const double hitPoints = Entity(fighter).HitPoints;
    EXPECT_LT(hitPoints, Entity(fighter).MaxHitPoints);
    Play(130);
    ASSERT_TRUE(Exists(fighter));
    EXPECT_EQ(Entity(fighter).HitPoints, hitPoints);
    EXPECT_LT(GroundDistance(Entity(fighter).Position, Entity(tower).Position), 60) << "not farther than need be";
}

TEST_F(FightTests, TroopsLeaveADerrickToAnEngineerUnlessTheyAreToDestroyIt) {
    const EntityKey derrick = Build(Computer, "OilDerrick", 30, 24);
    const EntityKey plant = Build(Computer, "PowerPlant", 30, 20);
    const std::vector tanks{Add(Human, "HeavyTank", 225, 195), Add(Human, "HeavyTank", 225, 205)};
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tanks[0].Id, tanks[1].Id}, {235, 0, 200}});
    Play(60);
    EXPECT_FALSE(Exists(plant));
    EXPECT_EQ(Entity(derrick).HitPoints, Entity(derrick).MaxHitPoints);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tanks[0].Id}, derrick});
    Play(30);
    EXPECT_FALSE(Exists(derrick));
}

TEST_F(FightTests, FourRiflemenKeepAnEngineerFromTheDerrickThatTheyGuard) {
    Match.Rules().Visibility.SetSandboxReveal(2, true);
    for (const double x : {-100, 100}) {
        const EntityKey derrick = Build(Human, "OilDerrick", 26, 24);
        const WorldPosition middle = Entity(derrick).Position;
        std::vector<EntityKey> guards;
        for (const double side : {-20, 20}) {
            guards.push_back(Add(Human, "Minigunner", middle.X + side, middle.Z));
            guards.push_back(Add(Human, "Minigunner", middle.X, middle.Z + side));
        }
        Play(1);
        const EntityKey engineer = Add(Computer, "Engineer", middle.X + x, middle.Z + 10);
        SendThief(engineer, derrick);
        Play(12);
        EXPECT_EQ(Entity(derrick).Owner, Human);
        EXPECT_FALSE(Exists(engineer));
        Match.Rules().Buildings.DestroyBuilding(derrick);
        for (const EntityKey& guard : guards) {
            Match.Rules().Combat.ApplyHazardDamage(guard, 1e9, DamageCause::Lightning, {});
        }
    }
}

TEST_F(FightTests, OneGuardStopsAnEngineerWhoWalksPastHim) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Match.Rules().Visibility.SetSandboxReveal(2, true);
    struct Case {
        Name Guard;
        double X;
        double Z;
    };
    for (const Case& guard : {Case{"Minigunner", 30, 0},
                              {"Minigunner", 100, 10},
                              {"Minigunner", 0, 30},
                              {"MediumTank", 60, 20},
                              {"MediumTank", 0, 40}}) {
        const EntityKey refinery = Build(Human, "Refinery", 24, 24);
        const WorldPosition middle = Entity(refinery).Position;
        const EntityKey unit = Add(Human, guard.Guard, middle.X + guard.X, middle.Z + guard.Z);
        const EntityKey engineer = Add(Computer, "Engineer", middle.X + 180, middle.Z + 5);
        Play(1);
        SendThief(engineer, refinery);
        Play(18);
        EXPECT_EQ(Entity(refinery).Owner, Human) << guard.Guard.ToString() << " at " << guard.X << ", " << guard.Z;
        EXPECT_FALSE(Exists(engineer));
        Match.Rules().Buildings.DestroyBuilding(refinery);
        Match.Rules().Combat.ApplyHazardDamage(unit, 1e9, DamageCause::Lightning, {});
    }
}

TEST_F(FightTests, ASniperWhoBacksOffAfterEachShotDoesntWearAGuardDown) {
    const auto guards = AddLine(Human, "Minigunner", 6, 150);
    const EntityKey sniper = Add(Computer, "Sniper", 240, 212);
    const auto distance = [&](const EntityKey& guard) {
        return GroundDistance(Entity(guard).Position, Entity(sniper).Position);
    };
    for (int turn = 0; turn < 60 && Exists(sniper); ++turn) {
        std::vector<EntityKey> left;
        std::ranges::copy_if(guards, std::back_inserter(left),
                             [this](const EntityKey& guard) { return Exists(guard); });
        ASSERT_FALSE(left.empty());
        const EntityKey nearest = *std::ranges::min_element(left, {}, distance);
        if (distance(nearest) < 21) {
            WorldPosition back = Entity(sniper).Position;
            back.X = std::min(back.X + 25, 490.0);
            Match.Rules().Orders.Book.Give(sniper, {Task::Move{}, back});
        } else if (!Match.Rules().Orders.Book.OrderOf(sniper)) {
            Match.Rules().Orders.Book.Give(sniper, {Task::Attack{nearest, Entity(nearest).Position}});
        }
        Play(0.5);
    }
    EXPECT_FALSE(Exists(sniper));
    EXPECT_GE(CountLiving(guards), 4);
}

TEST_F(FightTests, ArtilleryLeavesNobodyToTanksThatAreTooFarAway) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    AddLine(Human, "MediumTank", 6, 212);
    AddLine(Human, "Artillery", 3, 203);
    Add(Human, "SupplyTruck", 250, 200);
    const EntityKey sniper = Add(Computer, "Sniper", 288, 200);
    Play(15);
    EXPECT_FALSE(Exists(sniper));
}

TEST_F(FightTests, EngineersWhoKeepTheirDistanceBindNoGuard) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey refinery = Build(Human, "Refinery", 24, 24);
    const auto tanks = AddLine(Human, "MediumTank", 3, 240);
    const auto engineers = AddLine(Computer, "Engineer", 3, 296);
    Play(8);
    const auto soldiers = AddLine(Computer, "RocketSoldier", 2, 180);
    Play(15);
    EXPECT_EQ(CountLiving(engineers), 3);
    EXPECT_EQ(CountLiving(soldiers), 0);
    EXPECT_TRUE(Exists(refinery));
}

TEST_F(FightTests, AnEngineerWhoOnlyStandsAboutDrawsNoGuardFromItsPost) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const WorldPosition derrick = Entity(Build(Human, "OilDerrick", 26, 24)).Position;
    const EntityKey guard = Add(Human, "Minigunner", derrick.X + 20, derrick.Z);
    Add(Computer, "Engineer", derrick.X - 58, derrick.Z);
    Play(15);
    EXPECT_NEAR(Entity(guard).Position.X, derrick.X + 20, 4);
}

TEST_F(FightTests, WhoHelpsAComradeStaysUntilTheFightIsOver) {
    Add(Human, "HeavyTank", 250, 200);
    const auto helpers = AddLine(Human, "MediumTank", 4, 225);
    const EntityKey enemy = Add(Computer, "Artillery", 285, 200);
    double farthest = 0;
    for (int second = 0; second < 12; ++second) {
        for (const EntityKey& helper : helpers) {
            farthest = std::max(farthest, Entity(helper).Position.X);
        }
        // It gives way to the helpers, and never stops firing at their comrade.
        EntityState elusive = Entity(enemy);
        elusive.Position.X = std::max(elusive.Position.X, farthest + 24);
        elusive.HitPoints = elusive.MaxHitPoints;
        Match.Rules().Authority.TryUpdateEntity(elusive);
        Play(1);
    }
    EXPECT_GT(farthest, 225 + 62);
}

TEST_F(FightTests, APowerPlantBesideTheWayBackKeepsNobodyFromHelping) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Build(Computer, "PowerPlant", 23, 24);
    const EntityKey comrade = Add(Human, "HeavyTank", 245, 205);
    for (const EntityKey& helper : AddLine(Human, "MediumTank", 4, 214)) {
        Match.Rules().Orders.Book.Give(helper, {Task::GoBack{30}, Entity(helper).Position});
    }
    const auto enemies = AddLine(Computer, "MediumTank", 4, 262);
    Play(25);
    EXPECT_EQ(CountLiving(enemies), 0);
    EXPECT_TRUE(Exists(comrade));
}

TEST_F(FightTests, WhoHelpsAComradeFightsOnWhenHeIsDead) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey comrade = Add(Human, "Minigunner", 300, 200);
    const auto helpers = AddLine(Human, "MediumTank", 4, 235);
    const std::vector enemies{Add(Computer, "MediumTank", 316, 200), Add(Computer, "Artillery", 338, 200)};
    Play(20);
    EXPECT_FALSE(Exists(comrade));
    EXPECT_EQ(CountLiving(enemies), 0);
}

TEST_F(FightTests, NobodyTurnsHomeWhileAComradeStillFights) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Add(Human, "HeavyTank", 250, 200);
    const auto helpers = AddLine(Human, "MediumTank", 4, 205);
    const std::vector enemies{Add(Computer, "RocketSoldier", 272, 200), Add(Computer, "Artillery", 276, 210)};
    std::vector<double> places(helpers.size());
    for (int step = 0; CountLiving(enemies) > 0; ++step) {
        ASSERT_LT(step, 200);
        for (std::size_t i = 0; i < helpers.size(); ++i) {
            const double x = Entity(helpers[i]).Position.X;
            EXPECT_GT(x, places[i] - 0.5) << step;
            places[i] = x;
        }
        Play(0.1);
    }
    Play(8);
    EXPECT_LT(Entity(helpers[0]).Position.X, 215) << "then they do";
}

TEST_F(FightTests, GunshipsReachTheEnemyTogetherWithTheTanks) {
    auto group = AddLine(Human, "MediumTank", 3, 100);
    const auto gunships = AddLine(Human, "Gunship", 2, 100);
    group.insert(group.end(), gunships.begin(), gunships.end());
    // Nobody waits for the one who can't come along.
    const EntityKey stuck = Add(Human, "MediumTank", 68, 340);
    for (int x = 6; x <= 10; ++x) {
        for (int z = 40; z <= 44; ++z) {
            if (x == 6 || x == 10 || z == 40 || z == 44) {
                Build(Human, "Wall", x, z);
            }
        }
    }
    group.push_back(stuck);
    const auto ids = IdsOf(group);
    Order(CommandKind::AttackMove, Payload::UnitsAt{ids, {400, 0, 200}});
    for (int second = 0; second < 17; ++second) {
        Play(1);
        EXPECT_LT(Entity(gunships[0]).Position.X - Entity(group[0]).Position.X, 48);
    }
    EXPECT_GT(Entity(gunships[0]).Position.X, 370);
    // On a plain move, everybody goes as fast as they can.
    Order(CommandKind::Move, Payload::UnitsAt{ids, {100, 0, 200}});
    Play(9);
    EXPECT_GT(Entity(group[0]).Position.X - Entity(gunships[0]).Position.X, 80);
}

TEST_F(FightTests, IdleGunshipsLeaveATowerUnlessTheyAreEnoughForIt) {
    const EntityKey tower = Build(Computer, "AATower", 28, 24);
    const EntityKey alone = Add(Human, "Gunship", 200, 200);
    Play(30);
    EXPECT_TRUE(Exists(alone));
    EXPECT_TRUE(Exists(tower));
    AddLine(Human, "Gunship", 5, 200);
    Play(15);
    EXPECT_FALSE(Exists(tower));
}

TEST_F(FightTests, GunshipsLeaveTanksForWhoShootsThemDown) {
    const auto gunships = AddLine(Human, "Gunship", 4, 200);
    AddLine(Computer, "MediumTank", 2, 310);
    const auto defence = AddLine(Computer, "AntiAir", 2, 330);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(gunships), {330, 0, 200}});
    Play(12);
    EXPECT_EQ(CountLiving(defence), 0);
    EXPECT_GE(CountLiving(gunships), 2);
}

TEST_F(FightTests, ATowerThatShootsAtAGroupIsAttackedByAllInItsReach) {
    for (int x = 40; x < 56; x += 4) {
        Build(Computer, "PowerPlant", x, 40);
    }
    const EntityKey bunker = Build(Computer, "AntiTankBunker", 36, 24);
    // Farther than they look for enemies.
    const auto soldiers = AddLine(Human, "Flamethrower", 5, 262);
    const auto far = AddLine(Human, "Flamethrower", 2, 230);
    Play(30);
    EXPECT_FALSE(Exists(bunker));
    EXPECT_GE(CountLiving(soldiers), 3);
    EXPECT_LT(Entity(far.front()).Position.X, 240);
}

TEST_F(FightTests, SnipersShootEngineersBeforeTanksThatTheyOnlyScratch) {
    Add(Human, "Sniper", 150, 200);
    const EntityKey tank = Add(Computer, "MediumTank", 180, 200);
    const EntityKey engineer = Add(Computer, "Engineer", 188, 200);
    Play(1);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Entity(tank).HitPoints, Entity(tank).MaxHitPoints);
}

TEST_F(FightTests, AGuardTowerLeavesTheTankThatItOnlyScratchesForWhoComesToTakeTheFactory) {
    const EntityKey factory = Build(Human, "WarFactory", 25, 23);
    const EntityKey tower = Build(Human, "GuardTower", 22, 20);
    const EntityKey tank = Add(Computer, "HeavyTank", 186, 140);
    OrderAsEnemy(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, tower});
    Play(3);
    EXPECT_LT(Entity(tank).HitPoints, Entity(tank).MaxHitPoints);
    const EntityKey engineer = Add(Computer, "Engineer", 200, 120);
    Play(0.5);
    SendThief(engineer, factory);
    Play(8);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Entity(factory).Owner, Human);
}

TEST_F(FightTests, ADogBitesWhoeverRunsAwayFromIt) {
    Add(Human, "AttackDog", 150, 200);
    std::vector<EntityKey> thieves;
    for (const double x : {160, 164}) {
        thieves.push_back(Add(Computer, "Engineer", x, 200));
    }
    OrderAsEnemy(CommandKind::Move, Payload::UnitsAt{IdsOf(thieves), {400, 0, 200}});
    Play(4);
    EXPECT_EQ(CountLiving(thieves), 0);
}

TEST_F(FightTests, DogsGoForSoldiersWhomTheyHaveToRunTo) {
    const EntityKey guard = Add(Human, "AttackDog", 150, 200);
    const EntityKey engineer = Add(Computer, "Engineer", 167, 200);
    Play(5);
    EXPECT_FALSE(Exists(engineer));
    Play(5);
    EXPECT_LT(GroundDistance(Entity(guard).Position, {150, 0, 200}), 3);

    const EntityKey hunter = Add(Human, "AttackDog", 150, 300);
    const EntityKey medic = Add(Computer, "Medic", 200, 314);
    const EntityKey buggy = Add(Computer, "Decoy", 200, 288);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{hunter.Id}, {250, 0, 300}});
    Play(8);
    EXPECT_FALSE(Exists(medic));
    EXPECT_TRUE(Exists(buggy));
    EXPECT_LT(GroundDistance(Entity(hunter).Position, {250, 0, 300}), 3);
}

TEST_F(FightTests, DogsComeAlongWhenTheOthersAttackAVehicle) {
    const EntityKey dog = Add(Human, "AttackDog", 150, 200);
    const EntityKey tank = Add(Human, "HeavyTank", 150, 210);
    const EntityKey enemy = Add(Computer, "MCV", 230, 205);
    Match.Rules().Orders.Book.SetStance(enemy, UnitStance::Hold);
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{dog.Id, tank.Id}, enemy});
    Play(10);
    EXPECT_NEAR(GroundDistance(Entity(dog).Position, Entity(enemy).Position), 28, 8);
}

TEST_F(FightTests, WhoComesAlongToATankThatOthersShootDownFirstFightsHisOwnKind) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    struct Pair {
        Name Escort;
        Name Attacker;
    };
    for (const Pair& types : {Pair{"Fighter", "Bomber"}, Pair{"Minigunner", "RocketSoldier"}}) {
        const EntityKey tank = Add(Computer, "HeavyTank", 250, 200);
        const EntityKey rival = Add(Computer, types.Escort, 244, 206);
        for (const EntityKey& enemy : {tank, rival}) {
            Match.Rules().Orders.Book.SetStance(enemy, UnitStance::Standground);
        }
        const std::vector pair{Add(Human, types.Escort, 150, 200), Add(Human, types.Attacker, 150, 208)};
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{{pair[0].Id}, tank});
        Play(12);
        EXPECT_TRUE(Exists(rival)) << "Alone, he does what he is told";
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(pair), tank});
        Play(12);
        EXPECT_FALSE(Exists(rival));
        EXPECT_EQ(Match.Rules().Orders.Combat.GetTarget(pair[0]), tank);
        for (const EntityKey& unit : {tank, pair[0], pair[1]}) {
            Match.Rules().Authority.RemoveEntity(unit);
        }
    }
}

TEST_F(FightTests, WhoAttacksASoldierGoesForTheCarrierThatTakesHimIn) {
    const auto tanks = AddLine(Human, "MediumTank", 3, 150);
    const EntityKey soldier = Add(Computer, "Sniper", 186, 200);
    const EntityKey carrier = Add(Computer, "APC", 190, 200);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tanks[0].Id, tanks[1].Id, tanks[2].Id}, soldier});
    ASSERT_TRUE(Match.Rules().Passengers.TryBoard(soldier, carrier));
    Play(12);
    EXPECT_FALSE(Exists(carrier));
}

TEST_F(FightTests, WhoAttacksAConstructionVehicleGoesForTheYardThatItBecomes) {
    const EntityKey vehicle = Add(Computer, "MCV", 300, 300);
    const EntityKey tank = Add(Human, "MediumTank", 200, 300);
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Play(1);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, vehicle});
    OrderAsEnemy(CommandKind::UseUnitAbility, Payload::UnitsAbility{{vehicle.Id}, "DeployMcv"});
    Play(15);
    ASSERT_FALSE(Exists(vehicle));
    const EntityState yard = Entity(Match.Rules().Buildings.SnapshotBuildings().back().Key);
    EXPECT_LT(yard.HitPoints, yard.MaxHitPoints);
}

TEST_F(FightTests, HarvestersStayAtWorkWhenTheArmyAttacks) {
    const auto tanks = AddLine(Human, "HeavyTank", 2, 150);
    const EntityKey harvester = Add(Human, "Harvester", 150, 200);
    Play(1);
    const auto isAtWork = [&] {
        return Match.Rules().Harvesters.TryGetSnapshot(harvester)->State != HarvesterState::ManualMove;
    };
    ASSERT_TRUE(isAtWork());
    const Payload::UnitsAt far{{tanks[0].Id, tanks[1].Id, harvester.Id}, {400, 0, 150}};
    Order(CommandKind::AttackMove, far);
    EXPECT_TRUE(isAtWork());
    Order(CommandKind::Move, far);
    EXPECT_FALSE(isAtWork());
}

TEST_F(FightTests, WhoReturnsToItsPostStopsAtNoTowerOrPowerPlantOnItsWay) {
    const EntityKey tower = Build(Computer, "AntiTankBunker", 31, 24);
    const EntityKey plant = Build(Computer, "PowerPlant", 28, 20);
    Play(2);
    const EntityKey tank = Add(Human, "MediumTank", 225, 200);
    Match.Rules().Orders.Book.Give(tank, {Task::GoBack{}, WorldPosition{200, 0, 200}});
    Play(10);
    EXPECT_NEAR(Entity(tank).Position.X, 200, 2);
    EXPECT_LT(Entity(tank).HitPoints, Entity(tank).MaxHitPoints);
    EXPECT_EQ(Entity(tower).HitPoints, Entity(tower).MaxHitPoints);
    EXPECT_EQ(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
}

TEST_F(FightTests, AnIdleTankDrivesOffWhoComesNearAndReturnsToItsPost) {
    const EntityKey tank = Add(Human, "MediumTank", 150, 200);
    const EntityKey harvester = Add(Computer, "Harvester", 172, 200);
    EntityState fast = Entity(harvester);
    for (int second = 0; second < 12; ++second) {
        // It always keeps just out of range.
        fast.Position.X = Entity(tank).Position.X + 24;
        Match.Rules().Authority.TryUpdateEntity(fast);
        Play(1);
        EXPECT_LT(Entity(tank).Position.X, 215);
    }
    fast.Position = {450, 0, 100};
    Match.Rules().Authority.TryUpdateEntity(fast);
    Play(8);
    EXPECT_LT(GroundDistance(Entity(tank).Position, {150, 0, 200}), 3);
}

TEST_F(FightTests, WhatComesAfterTheRestWaitsForAFightThatNobodyOrdered) {
    const auto tanks = AddLine(Human, "HeavyTank", 3, 180);
    const EntityKey enemy = Add(Computer, "HeavyTank", 198, 196);
    Play(2);
    Order(CommandKind::Move, Payload::UnitsAt{IdsOf(tanks), {60, 0, 200}, true});
    Play(3);
    EXPECT_GT(Entity(tanks.front()).Position.X, 170);
    Play(25);
    EXPECT_FALSE(Exists(enemy));
    EXPECT_LT(Entity(tanks.front()).Position.X, 75);
}

TEST_F(FightTests, IdleFightersMeetAircraftThatAttackTheBase) {
    const EntityKey plant = Build(Human, "PowerPlant", 34, 24);
    const EntityKey fighter = Add(Human, "Fighter", 170, 200);
    const EntityKey gunship = Add(Computer, "Gunship", 285, 200);
    Play(15);
    EXPECT_FALSE(Exists(gunship));
    EXPECT_TRUE(Exists(plant));
    EXPECT_NEAR(Entity(fighter).Position.X, 170, 10) << "it comes back";
}

TEST_F(FightTests, IdleFightersDefendTheBaseAgainstGroundTroopsToo) {
    const EntityKey plant = Build(Human, "PowerPlant", 34, 24);
    AddLine(Human, "Fighter", 4, 190);
    const EntityKey enemy = Add(Computer, "Minigunner", 308, 200);
    Play(15);
    EXPECT_FALSE(Exists(enemy));
    EXPECT_TRUE(Exists(plant));
}

TEST_F(FightTests, SnipersMarchOnWithTheTanksPastAPowerPlant) {
    const EntityKey plant = Build(Computer, "PowerPlant", 26, 29);
    std::vector<std::int64_t> army;
    for (const Name type : {"MediumTank", "Sniper"}) {
        for (const EntityKey& unit : AddLine(Human, type, 3, 130)) {
            army.push_back(unit.Id);
        }
    }
    Order(CommandKind::AttackMove, Payload::UnitsAt{army, {400, 0, 192}});
    Play(35);
    for (const std::int64_t unit : army) {
        EXPECT_GT(Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, unit}).Position.X, 380);
    }
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{army.back()}, plant});
    Play(20);
    EXPECT_LT(Entity(plant).HitPoints, Entity(plant).MaxHitPoints) << "told to, he tries";
}

TEST_F(FightTests, FightersFlyPastATowerThatTheyOnlyScratch) {
    const EntityKey tower = Build(Computer, "AATower", 30, 24);
    const auto fighters = AddLine(Human, "Fighter", 4, 130);
    std::vector<std::int64_t> wing;
    for (const EntityKey& fighter : fighters) {
        wing.push_back(fighter.Id);
    }
    Order(CommandKind::AttackMove, Payload::UnitsAt{wing, {380, 0, 200}});
    Play(12);
    EXPECT_EQ(CountLiving(fighters), 4);
    for (const EntityKey& fighter : fighters) {
        EXPECT_GT(Entity(fighter).Position.X, 360);
    }
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{wing, tower});
    Play(8);
    EXPECT_LT(Entity(tower).HitPoints, Entity(tower).MaxHitPoints) << "told to, they try";
}

TEST_F(FightTests, WhoDrivesBackwardsShootsAtThoseWhomItLeaves) {
    struct Case {
        CommandKind Way;
        UnitStance Stance;
        bool Shoots;
    };
    double z = 200;
    for (const Case& c : {Case{CommandKind::ReverseMove, UnitStance::Aggressive, true},
                          {CommandKind::Move, UnitStance::Aggressive, false},
                          {CommandKind::ReverseMove, UnitStance::Standground, false}}) {
        EntityState tank = Entity(Add(Human, "MediumTank", 200, z));
        tank.HeadingRadians = ToRadians(-90);
        Match.Rules().Authority.TryUpdateEntity(tank);
        Match.Rules().Orders.Book.SetStance(tank.Key, c.Stance);
        const EntityKey enemy = Add(Computer, "HeavyTank", 212, z);
        Order(c.Way, Payload::UnitsAt{{tank.Key.Id}, {100, 0, z}});
        Play(3);
        EXPECT_LT(Entity(tank.Key).Position.X, 185);
        EXPECT_EQ(Entity(enemy).HitPoints < Entity(enemy).MaxHitPoints, c.Shoots) << z;
        z += 80;
    }
}

TEST_F(FightTests, WhoIsToldToHoldFireSparesAlsoWhomItHasBeenShootingAt) {
    const EntityKey plant = Build(Computer, "PowerPlant", 26, 24);
    const EntityKey tank = Add(Human, "MediumTank", 195, 200);
    const auto hitPointsAfter = [&](double seconds) {
        Play(seconds);
        return Exists(plant) ? Entity(plant).HitPoints : 0;
    };
    ASSERT_LT(hitPointsAfter(3), Entity(plant).MaxHitPoints);
    Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Standground});
    const double left = hitPointsAfter(1);
    EXPECT_EQ(hitPointsAfter(5), left);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, plant});
    EXPECT_LT(hitPointsAfter(5), left) << "an order it carries out";
}

TEST_F(FightTests, AnOrderedTargetIsFollowedIntoTheFogWhateverTheStance) {
    const EntityKey tank = Add(Human, "MediumTank", 150, 200);
    const EntityKey artillery = Add(Computer, "Artillery", 190, 200);
    Match.Rules().RefreshFog();
    Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Hold});
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, artillery});
    EntityState hidden = Entity(artillery);
    hidden.Position = {450, 0, 300};
    Match.Rules().Authority.TryUpdateEntity(hidden);
    Play(8);
    EXPECT_LT(GroundDistance(Entity(tank).Position, {190, 0, 200}), 4);
    EXPECT_EQ(Match.Rules().Orders.Book.OrderOf(tank), nullptr);
}

TEST(EqualFightTests, NeitherPlayerWinsMostOfThem) {
    constexpr int fights = 40;
    int won = 0;
    int lost = 0;
    for (int fight = 0; fight < fights; ++fight) {
        HostedMatch hosted;
        hosted.Match.Start();
        // Both have trained as many before.
        for (int i = 0; i < fight; ++i) {
            for (const std::int64_t owner : {HostedMatch::Human, HostedMatch::Computer}) {
                hosted.Match.Rules().Authority.RemoveEntity(hosted.Add(owner, "Minigunner", 300, 300));
            }
        }
        hosted.Play(0.1 * (fight % 5));
        std::vector<EntityKey> ours;
        std::vector<EntityKey> theirs;
        for (int i = 0; i < 5; ++i) {
            ours.push_back(hosted.Add(HostedMatch::Human, "Sniper", 200, 200 + 6 * i));
            theirs.push_back(hosted.Add(HostedMatch::Computer, "Sniper", 240, 200 + 6 * i));
        }
        hosted.Play(15);
        const auto lives = [&](const EntityKey& sniper) { return hosted.Exists(sniper); };
        const auto ahead = std::ranges::count_if(ours, lives) - std::ranges::count_if(theirs, lives);
        won += ahead > 0 ? 1 : 0;
        lost += ahead < 0 ? 1 : 0;
    }
    EXPECT_GT(won, fights / 4);
    EXPECT_GT(lost, fights / 4);
}

}  // namespace
}  // namespace Ordovan::Hosting
