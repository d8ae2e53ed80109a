// Trucks, decoys and repairs as a player has them: the rules behind them work together.

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class SupportTests : public ::testing::Test, protected HostedMatch {
protected:
    SupportTests() { Match.Start(); }

    int Count(Name type) {
        const auto entities = Rules.State().SnapshotEntities();
        return static_cast<int>(std::ranges::count(*entities, type, &EntityState::DefinitionId));
    }

    MatchRules& Rules = Match.Rules();
};

TEST_F(SupportTests, ATruckStopsToDeployAndSetsOutDecoys) {
    const EntityKey truck = Add(Human, "SupplyTruck", 250, 100);
    const auto use = [&](const char* ability) {
        Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{truck.Id}, ability});
    };
    Order(CommandKind::Move, Payload::UnitsAt{{truck.Id}, {250, 0, 300}});
    Play(1);
    use("SupplyDeploy");
    Play(0.2);
    const WorldPosition stop = Entity(truck).Position;
    EXPECT_GT(stop.Z, 105);
    use("LoadDecoy");
    Play(7);
    EXPECT_EQ(Entity(truck).Position, stop);
    EXPECT_EQ(Rules.Supply.TryGet(truck)->State, SupplyDeployState::Deployed);

    Order(CommandKind::UnloadTransport, Payload::Entity{truck});
    ASSERT_EQ(Count("Decoy"), 1);
    const auto entities = Rules.State().SnapshotEntities();
    const EntityState decoy = *std::ranges::find(*entities, Name("Decoy"), &EntityState::DefinitionId);
    Order(CommandKind::Move, Payload::UnitsAt{{decoy.Key.Id}, {250, 0, 300}});
    Play(2);
    EXPECT_EQ(Entity(decoy.Key).Position, decoy.Position);
    Order(CommandKind::UnloadTransport, Payload::Entity{decoy.Key});
    EXPECT_EQ(Count("Decoy"), 0);
    EXPECT_EQ(Rules.Supply.TryGet(truck)->Cargo, 1);

    Order(CommandKind::Move, Payload::UnitsAt{{truck.Id}, {250, 0, 300}});
    Play(1);
    EXPECT_EQ(Entity(truck).Position, stop) << "it packs up first";
    Play(15);
    EXPECT_EQ(Entity(truck).Position, (WorldPosition{250, 0, 300}));
}

TEST_F(SupportTests, ADeployedTruckGetsOutOfTheFireAndSettlesAgain) {
    const EntityKey truck = Add(Human, "SupplyTruck", 250, 100);
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{truck.Id}, "SupplyDeploy"});
    Play(5);
    const EntityKey enemy = Add(Computer, "RocketSoldier", 275, 100);
    Rules.Orders.Book.SetStance(enemy, UnitStance::Hold);
    Play(15);
    ASSERT_TRUE(Exists(truck));
    EXPECT_GT(GroundDistance(Entity(truck).Position, Entity(enemy).Position), 30);
    Rules.Combat.ApplyHazardDamage(enemy, 1e9, DamageCause::Lightning, {});
    Play(15);
    EXPECT_LT(GroundDistance(Entity(truck).Position, {250, 0, 100}), 4);
    EXPECT_EQ(Rules.Supply.TryGet(truck)->State, SupplyDeployState::Deployed);
}

TEST_F(SupportTests, SuppliesWinADuel) {
    // Two pairs of equal tanks, far apart; one has a truck.
    const auto fight = [this](double z) {
        return std::pair{Add(Human, "HeavyTank", 250, z), Add(Computer, "MediumTank", 262, z)};
    };
    const auto [supplied, itsEnemy] = fight(120);
    const auto [alone, otherEnemy] = fight(360);
    const EntityKey truck = Add(Human, "SupplyTruck", 242, 120);
    Play(9);
    EXPECT_LT(Rules.Supply.TryGet(truck)->Pool, 1000);
    const auto hitPoints = [this](const EntityKey& key) {
        const auto entity = Rules.State().TryGetEntity(key);
        return entity ? entity->HitPoints : 0;
    };
    EXPECT_LT(hitPoints(itsEnemy), hitPoints(otherEnemy));
}

TEST_F(SupportTests, ADestroyedTruckTakesItsEnemiesAlong) {
    const EntityKey truck = Add(Human, "SupplyTruck", 250, 120);
    const EntityKey next = Add(Computer, "SupplyTruck", 260, 120);
    EntityState weak = Entity(next);
    weak.HitPoints = 100;
    Rules.Authority.TryUpdateEntity(weak);
    const EntityKey friendly = Add(Human, "Minigunner", 255, 120);
    Rules.Combat.ApplyHazardDamage(truck, 1e9, DamageCause::Cannon, {});
    Play(1);
    EXPECT_FALSE(Rules.State().TryGetEntity(next));
    EXPECT_FALSE(Rules.State().TryGetEntity(friendly)) << "killed by the truck of the enemy";
}

TEST_F(SupportTests, NobodyUntoldBlowsUpATruckBesideHisComrades) {
    const EntityKey tank = Add(Human, "MediumTank", 200, 200);
    const EntityKey rifleman = Add(Human, "Minigunner", 200, 210);
    const EntityKey rocketeer = Add(Human, "RocketSoldier", 200, 220);
    const EntityKey truck = Add(Computer, "SupplyTruck", 260, 210);
    Rules.Orders.Book.Give(truck, {Task::Move{}, WorldPosition{206, 0, 210}});
    Play(12);
    ASSERT_TRUE(Exists(truck));
    EXPECT_LT(Entity(truck).Position.X, 215);
    for (const EntityKey& unit : {tank, rifleman, rocketeer}) {
        EXPECT_EQ(Entity(unit).HitPoints, Entity(unit).MaxHitPoints);
    }
    // From afar they do, and when they are told.
    const EntityKey sniper = Add(Human, "Sniper", 300, 400);
    const EntityKey farTruck = Add(Computer, "SupplyTruck", 335, 400);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, truck});
    Play(15);
    EXPECT_FALSE(Exists(truck));
    EXPECT_LT(Entity(farTruck).HitPoints, Entity(farTruck).MaxHitPoints);
    EXPECT_EQ(Entity(sniper).HitPoints, Entity(sniper).MaxHitPoints);
}

TEST_F(SupportTests, WhoIsSentOnByWayOfADepotGoesOnWhole) {
    const EntityKey depot = Rules.Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 34}).value();
    const EntityKey hurt = Add(Human, "MediumTank", 240, 230);
    const EntityKey whole = Add(Human, "MediumTank", 250, 230);
    const std::vector tanks{hurt.Id, whole.Id};
    EntityState tank = Entity(hurt);
    tank.HitPoints = 100;
    Rules.Authority.TryUpdateEntity(tank);
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Entity(depot).Position});
    Order(CommandKind::Move, Payload::UnitsAt{tanks, {400, 0, 280}, true});
    Play(20);
    EXPECT_GT(Entity(whole).Position.X, 350);
    EXPECT_LT(Entity(hurt).Position.X, 350);
    Play(20);
    EXPECT_GT(Entity(hurt).Position.X, 390);
    EXPECT_EQ(Entity(hurt).HitPoints, tank.MaxHitPoints);

    // Whoever only passes by doesn't stop.
    tank.Position = {Entity(depot).Position.X + 24, 0, Entity(depot).Position.Z};
    ASSERT_TRUE(Rules.Support.IsAtDepot(tank));
    Rules.Authority.TryUpdateEntity(tank);
    Order(CommandKind::Move, Payload::UnitsAt{{hurt.Id}, {tank.Position.X, 0, tank.Position.Z + 10}});
    Order(CommandKind::Move, Payload::UnitsAt{{hurt.Id}, {400, 0, 280}, true});
    Play(20);
    EXPECT_GT(Entity(hurt).Position.X, 390);
}

TEST_F(SupportTests, WhoIsBeingRepairedGoesIntoNoFightBeforeItIsWhole) {
    const EntityKey depot = Rules.Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 34}).value();
    const WorldPosition place = Entity(depot).Position;
    const EntityKey hurt = AddHurt(Human, "HeavyTank", place.X, place.Z - 40, 100);
    Order(CommandKind::Move, Payload::UnitsAt{{hurt.Id}, place});
    Play(5);
    Rules.Buildings.TryCreateStartingBuilding(Human, "Refinery", {36, 34});
    Add(Computer, "HeavyTank", place.X + 130, place.Z);
    Play(30);
    ASSERT_TRUE(Exists(hurt)) << "it would have met him half repaired";
    EXPECT_EQ(Entity(hurt).HitPoints, Entity(hurt).MaxHitPoints);
}

TEST_F(SupportTests, OfACrowdThatIsSentToADepotOrHospitalNobodyStaysHurt) {
    const auto sendHurt = [&](Name type, double hitPoints, const WorldPosition& place) {
        std::vector<std::int64_t> crowd;
        for (int i = 0; i < 30; ++i) {
            crowd.push_back(AddHurt(Human, type, place.X - 60 + 8 * (i % 6), place.Z - 80 + 8 * (i / 6), hitPoints).Id);
        }
        Order(CommandKind::Move, Payload::UnitsAt{crowd, place});
    };
    const auto points = Rules.ControlPoints.Snapshot();
    sendHurt("Minigunner", 30,
             std::ranges::find(points, ControlPointKind::FieldHospital, &ControlPointSnapshot::Kind)->Center);
    sendHurt("MediumTank", 400,
             Entity(*Rules.Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 34})).Position);
    // The hospital is nobody's at first.
    Play(60);
    const auto entities = Rules.State().SnapshotEntities();
    for (const EntityState& unit : *entities) {
        EXPECT_TRUE(unit.Owner != Human || unit.HitPoints == unit.MaxHitPoints) << unit.Key.Id;
    }
}

TEST_F(SupportTests, WhoIsSentToADepotThatFallsGoesToAnotherOrNoFarther) {
    BuildingRules& buildings = Rules.Buildings;
    const EntityKey depot = buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 20}).value();
    const EntityKey other = buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 50}).value();
    const EntityKey tank = AddHurt(Human, "MediumTank", 60, 280, 200);
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, Entity(depot).Position});
    Play(4);
    buildings.DestroyBuilding(depot);
    Play(20);
    EXPECT_EQ(Entity(tank).HitPoints, Entity(tank).MaxHitPoints);

    const EntityKey late = AddHurt(Human, "MediumTank", 60, 280, 200);
    Order(CommandKind::Move, Payload::UnitsAt{{late.Id}, Entity(other).Position});
    Play(4);
    buildings.DestroyBuilding(other);
    const WorldPosition place = Entity(late).Position;
    Play(5);
    EXPECT_LT(GroundDistance(Entity(late).Position, place), 5);
}

TEST_F(SupportTests, WhoWaitsAtADepotThatFallsGoesToAnotherAndHalfDeadIntoNoFight) {
    BuildingRules& buildings = Rules.Buildings;
    const EntityKey depot = buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 34}).value();
    const EntityKey tank = AddHurt(Human, "HeavyTank", 220, 240, 100);
    const EntityKey scratched = AddHurt(Human, "MediumTank", 230, 240, 400);
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id, scratched.Id}, Entity(depot).Position});
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id, scratched.Id}, {400, 0, 240}, true});
    Play(4);
    const EntityKey other = buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 50}).value();
    buildings.DestroyBuilding(depot);
    Play(10);
    EXPECT_LT(GroundDistance(Entity(tank).Position, Entity(other).Position), 30);

    buildings.DestroyBuilding(other);
    Play(20);
    EXPECT_LT(Entity(tank).Position.X, 250);
    EXPECT_GT(Entity(scratched).Position.X, 380);
}

TEST_F(SupportTests, ADepotFullOfTanksSendsThemBackOneByOne) {
    const EntityKey depot = Rules.Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 34}).value();
    std::vector<std::int64_t> tanks;
    for (int i = 0; i < 6; ++i) {
        tanks.push_back(AddHurt(Human, "HeavyTank", 220 + 8 * i, 240, 200).Id);
    }
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Entity(depot).Position});
    Order(CommandKind::Move, Payload::UnitsAt{tanks, {400, 0, 280}, true});
    Play(60);
    const auto isBack = [this](std::int64_t id) {
        return Entity({Rules.Stamp().MatchUid, EntityKind::Unit, id}).Position.X > 380;
    };
    EXPECT_GE(std::ranges::count_if(tanks, isBack), 1);
    EXPECT_LE(std::ranges::count_if(tanks, isBack), 3);
}

TEST(SharedBaseTests, MedicsAndRepairVehiclesHelpFriends) {
    HostedMatch hosted(SharedMatch());
    hosted.Match.Start();
    hosted.Add(Friend, "Medic", 200, 200);
    hosted.Add(Friend, "RepairVehicle", 300, 200);
    const EntityKey soldier = hosted.AddHurt(HostedMatch::Human, "Minigunner", 206, 200, 10);
    const EntityKey tank = hosted.AddHurt(HostedMatch::Human, "MediumTank", 340, 200, 100);
    const EntityKey enemy = hosted.AddHurt(HostedMatch::Computer, "Medic", 206, 206, 10);
    hosted.Match.Rules().Orders.Book.SetStance(soldier, UnitStance::Standground);
    hosted.Play(10);
    EXPECT_GT(hosted.Entity(soldier).HitPoints, 10);
    EXPECT_GT(hosted.Entity(tank).HitPoints, 100);
    EXPECT_EQ(hosted.Entity(enemy).HitPoints, 10);
}

TEST(SharedBaseTests, WhoSeeksRepairAtAFriendsDepotIsToldThatThereIsNone) {
    HostedMatch hosted(SharedMatch());
    hosted.Match.Start();
    MatchRules& rules = hosted.Match.Rules();
    const EntityKey tank = hosted.Add(hosted.Human, "MediumTank", 240, 230);
    const auto answersAfterGoingTo = [&](const EntityKey& depot) {
        hosted.Feedback.TakeAnswers();
        hosted.Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, hosted.Entity(depot).Position});
        return hosted.Feedback.TakeAnswers();
    };
    const EntityKey own = rules.Buildings.TryCreateStartingBuilding(hosted.Human, "ServiceDepot", {24, 34}).value();
    const EntityKey other = rules.Buildings.TryCreateStartingBuilding(Friend, "ServiceDepot", {32, 40}).value();
    EXPECT_EQ(answersAfterGoingTo(other).size(), 1u) << "it needs no repair";
    EntityState hurt = hosted.Entity(tank);
    hurt.HitPoints /= 2;
    rules.Authority.TryUpdateEntity(hurt);
    EXPECT_EQ(answersAfterGoingTo(own).size(), 1u);
    const auto answers = answersAfterGoingTo(other);
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_EQ(answers.front().Result.Status, CommandStatus::Accepted);
    EXPECT_EQ(answers.back().Result.Reason, SafeRefusal::ProducerUnavailable);
}

TEST(SharedBaseTests, WhoSendsCrystalToAFriendsRefineryIsToldThatItIsntUnloadedThere) {
    HostedMatch hosted(SharedMatch());
    hosted.Match.Start();
    MatchRules& rules = hosted.Match.Rules();
    const EntityKey refinery = rules.Buildings.TryCreateStartingBuilding(Friend, "Refinery", {24, 34}).value();
    const EntityKey harvester = hosted.Add(hosted.Human, "Harvester", 240, 230);
    for (const bool isLoaded : {false, true}) {
        EntityState cargo = hosted.Entity(harvester);
        cargo.ResourceAmount = isLoaded ? 500 : 0;
        rules.Authority.TryUpdateEntity(cargo);
        hosted.Feedback.TakeAnswers();
        hosted.Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, hosted.Entity(refinery).Position});
        EXPECT_EQ(hosted.Feedback.TakeAnswers().size(), isLoaded ? 2u : 1u);
    }
}

TEST_F(SupportTests, RepairsAreBoughtAndDone) {
    const auto buildings = Rules.Buildings.SnapshotBuildings();
    EntityState yard = Entity(buildings.front().Key);
    ASSERT_EQ(yard.Owner, Human);
    yard.HitPoints /= 2;
    Rules.Authority.TryUpdateEntity(yard);
    Order(CommandKind::RepairBuilding, Payload::Entity{yard.Key});
    Play(13);
    EXPECT_EQ(Entity(yard.Key).HitPoints, yard.MaxHitPoints);
}

TEST_F(SupportTests, ARepairVehicleOnATourStopsAtEachHurtTank) {
    const std::vector tanks{AddHurt(Human, "HeavyTank", 250, 100, 900), AddHurt(Human, "HeavyTank", 350, 100, 900)};
    const EntityKey helper = Add(Human, "RepairVehicle", 200, 100);
    for (const EntityKey& tank : tanks) {
        Order(CommandKind::Move, Payload::UnitsAt{{helper.Id}, Entity(tank).Position, tank != tanks.front()});
    }
    Play(60);
    for (const EntityKey& tank : tanks) {
        EXPECT_EQ(Entity(tank).HitPoints, Entity(tank).MaxHitPoints) << Entity(tank).Position.X;
    }
}

TEST_F(SupportTests, ARepairVehicleGoesAfterTheHurtTankThatItIsSentTo) {
    const EntityKey tank = AddHurt(Human, "MediumTank", 300, 300, 100);
    const EntityKey helper = Add(Human, "RepairVehicle", 150, 150);
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, {120, 0, 300}});
    Order(CommandKind::Move, Payload::UnitsAt{{helper.Id}, Entity(tank).Position});
    Play(50);
    EXPECT_NEAR(Entity(tank).Position.X, 120, 4);
    EXPECT_EQ(Entity(tank).HitPoints, Entity(tank).MaxHitPoints);
}

TEST_F(SupportTests, IdleHelpersVisitWhoIsHurtNearby) {
    const auto addHurt = [this](Name type, double x, double z) {
        const EntityKey unit = Add(Human, type, x, z);
        EntityState hurt = Entity(unit);
        hurt.HitPoints /= 2;
        Rules.Authority.TryUpdateEntity(hurt);
        return unit;
    };
    const EntityKey medic = Add(Human, "Medic", 250, 100);
    const EntityKey repairer = Add(Human, "RepairVehicle", 250, 180);
    const EntityKey onHold = Add(Human, "Medic", 400, 100);
    const EntityKey soldier = addHurt("Minigunner", 300, 100);
    const EntityKey tank = addHurt("MediumTank", 300, 180);
    const EntityKey other = addHurt("Minigunner", 450, 100);
    Order(CommandKind::SetStance, Payload::UnitsStance{{onHold.Id}, UnitStance::Hold});
    Play(40);
    for (const EntityKey& patient : {soldier, tank}) {
        EXPECT_EQ(Entity(patient).HitPoints, Entity(patient).MaxHitPoints);
    }
    EXPECT_LT(Entity(other).HitPoints, Entity(other).MaxHitPoints);
    for (const EntityKey& helper : {medic, repairer}) {
        EXPECT_NEAR(Entity(helper).Position.X, 250, 4) << "they come back";
    }
}

TEST_F(SupportTests, IdleRepairVehiclesVisitBurningBuildingsOnceTheEnemyIsGone) {
    const auto addHurt = [this](Name type, int x) {
        EntityState building = Entity(Rules.Buildings.TryCreateStartingBuilding(Human, type, {x, 24}).value());
        building.HitPoints /= 2;
        Rules.Authority.TryUpdateEntity(building);
        return building.Key;
    };
    const EntityKey refinery = addHurt("Refinery", 36);
    const EntityKey wall = addHurt("Wall", 18);
    const double before = Entity(refinery).HitPoints;
    const WorldPosition post{Entity(refinery).Position.X - 50, 0, Entity(refinery).Position.Z};
    const EntityKey helper = Add(Human, "RepairVehicle", post.X, post.Z);
    const EntityKey enemy = Add(Computer, "MediumTank", post.X + 80, post.Z);
    Play(5);
    EXPECT_LT(GroundDistance(Entity(helper).Position, post), 4);
    Rules.Combat.ApplyHazardDamage(enemy, 1e9, DamageCause::Lightning, {});
    Play(45);
    EXPECT_EQ(Entity(refinery).HitPoints, Entity(refinery).MaxHitPoints) << "from " << before;
    Play(10);
    EXPECT_LT(GroundDistance(Entity(helper).Position, post), 4);
    EXPECT_LT(Entity(wall).HitPoints, Entity(wall).MaxHitPoints);
}

TEST_F(SupportTests, AMedicStaysWithSoldiersWhoAreHurtAgainAndAgain) {
    const EntityKey medic = Add(Human, "Medic", 250, 100);
    const EntityKey soldier = Add(Human, "Minigunner", 290, 100);
    double walked = 0;
    for (int shot = 0; shot < 6; ++shot) {
        EntityState hurt = Entity(soldier);
        hurt.HitPoints = hurt.MaxHitPoints - 10;
        Rules.Authority.TryUpdateEntity(hurt);
        const double before = Entity(medic).Position.X;
        Play(4);
        walked += std::abs(Entity(medic).Position.X - before);
    }
    EXPECT_LT(walked, 30) << "not to and fro";
    Play(12);
    EXPECT_NEAR(Entity(medic).Position.X, 250, 4);
}

TEST_F(SupportTests, ABuggyThatShootsAtAHarvesterDrawsNoHelpersIntoItsFire) {
    const EntityKey repairer = Add(Human, "RepairVehicle", 300, 180);
    const EntityKey harvester = Add(Human, "Harvester", 250, 180);
    Order(CommandKind::Stop, Payload::Units{{harvester.Id}});
    Add(Computer, "Humvee", 232, 180);
    Play(15);
    EXPECT_LT(Entity(harvester).HitPoints, Entity(harvester).MaxHitPoints);
    EXPECT_EQ(Entity(repairer).Position.X, 300);
}

TEST_F(SupportTests, AHarvesterIsRepairedBeforeItGoesBackToWork) {
    ASSERT_TRUE(Rules.Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {12, 40}));
    const EntityKey harvester = Add(Human, "Harvester", 120, 300);
    EntityState damaged = Entity(harvester);
    damaged.HitPoints = 100;
    damaged.ResourceAmount = 700;
    Rules.Authority.TryUpdateEntity(damaged);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {108, 0, 332}});
    Play(7);
    EXPECT_GT(Entity(harvester).HitPoints, 100);
    EXPECT_EQ(Rules.Harvesters.TryGetSnapshot(harvester)->State, HarvesterState::Idle);
    Play(30);
    EXPECT_EQ(Entity(harvester).HitPoints, damaged.MaxHitPoints);
    EXPECT_NE(Rules.Harvesters.TryGetSnapshot(harvester)->State, HarvesterState::Idle);
}

TEST_F(SupportTests, HarvestersUnloadWhereTheyCanGet) {
    // Another refinery lies nearer to the crystal, but within a wall.
    ASSERT_TRUE(Rules.Buildings.TryCreateStartingBuilding(Human, "Refinery", {24, 24}));
    for (int i = 21; i <= 30; ++i) {
        for (const CellRectangle& stone : {CellRectangle{i, 21, 1, 1}, {i, 30, 1, 1}, {21, i, 1, 1}, {30, i, 1, 1}}) {
            Rules.Grid.TryReserveFootprint(stone, 9000);
        }
    }
    double unloaded = 0;
    Rules.Harvesters.DepositHook = [&](std::int64_t owner, double amount) { unloaded += owner == Human ? amount : 0; };
    Play(150);
    EXPECT_GT(unloaded, 0);
}

TEST_F(SupportTests, HarvestersDriveAroundARefineryThatIsBuiltInOnTheirSide) {
    const auto buildings = Rules.Buildings.SnapshotBuildings();
    const auto refinery = std::ranges::find_if(buildings, [](const BuildingSnapshot& building) {
        return building.Owner == Human && building.DefinitionId == "Refinery";
    });
    const CellRectangle& site = refinery->Footprint;
    const int right = site.X + site.Width;
    const int bottom = site.Z + site.Height;
    // Between these walls and the refinery, there is room, but no way in.
    for (const CellRectangle& wall : {CellRectangle{right + 1, site.Z - 1, 1, site.Height + 3},
                                      {right, site.Z - 1, 1, 1},
                                      {site.X - 1, bottom + 1, site.Width + 2, 1},
                                      {site.X - 1, bottom, 1, 1}}) {
        ASSERT_TRUE(Rules.Grid.TryReserveFootprint(wall, 9000));
    }
    double unloaded = 0;
    Rules.Harvesters.DepositHook = [&](std::int64_t owner, double amount) { unloaded += owner == Human ? amount : 0; };
    Play(150);
    EXPECT_GT(unloaded, 0);
}

}  // namespace
}  // namespace Ordovan::Hosting
