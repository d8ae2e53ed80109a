// What players mean when they send carriers somewhere, and who gets in and out on the way.

#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class CarrierTests : public ::testing::Test, protected HostedMatch {
protected:
    CarrierTests() { Match.Start(); }

    std::vector<EntityKey> AddSquad(Name type, int count, double x) {
        std::vector<EntityKey> squad;
        for (int i = 0; i < count; ++i) {
            squad.push_back(Add(Human, type, x, 190 + 5 * i));
        }
        return squad;
    }
    void Board(const std::vector<EntityKey>& squad, const EntityKey& carrier) {
        std::vector<std::int64_t> ids;
        for (const EntityKey& soldier : squad) {
            ids.push_back(soldier.Id);
        }
        Order(CommandKind::LoadTransport, Payload::UnitsTarget{ids, carrier});
    }
    void Send(CommandKind kind, const EntityKey& carrier, double x) {
        Order(kind, Payload::UnitsAt{{carrier.Id}, {x, 0, 200}});
    }
    int CountOutside(const std::vector<EntityKey>& squad) const {
        return static_cast<int>(std::ranges::count_if(squad, [this](const EntityKey& unit) { return Exists(unit); }));
    }
    /// Soldiers who have got out on their way to fight a tank.
    std::vector<EntityKey> BringIntoFight() {
        const auto squad = AddSquad("RocketSoldier", 4, 145);
        Board(squad, Carrier);
        Play(3);
        Add(Computer, "MediumTank", 260, 200);
        Send(CommandKind::AttackMove, Carrier, 360);
        Play(6);
        EXPECT_EQ(CountOutside(squad), 4);
        return squad;
    }
    std::vector<std::int64_t> WithCarrier(const std::vector<EntityKey>& squad) const {
        std::vector<std::int64_t> all{Carrier.Id};
        std::ranges::transform(squad, std::back_inserter(all), &EntityKey::Id);
        return all;
    }

    EntityKey Carrier = Add(Human, "APC", 150, 200);
};

TEST_F(CarrierTests, TanksComeAlongWithSoldiersToACarrierFarAway) {
    auto group = AddSquad("Minigunner", 2, 300);
    const EntityKey far = Add(Human, "MediumTank", 300, 180);
    const EntityKey near = Add(Human, "MediumTank", 150, 240);
    group.insert(group.end(), {far, near});
    Board(group, Carrier);
    Play(16);
    EXPECT_EQ(CountOutside(group), 2);
    EXPECT_LT(Entity(far).Position.X, 180);
    EXPECT_EQ(Entity(near).Position.Z, 240);
}

TEST_F(CarrierTests, SoldiersFightBesideTheCarrierThatBringsThemAndRideOn) {
    const auto soldiers = AddSquad("RocketSoldier", 4, 145);
    const auto engineer = AddSquad("Engineer", 1, 155);
    Board(soldiers, Carrier);
    Board(engineer, Carrier);
    const EntityKey guard = Add(Computer, "MediumTank", 260, 200);
    Send(CommandKind::AttackMove, Carrier, 360);
    Play(6);
    EXPECT_EQ(CountOutside(soldiers), 4);
    EXPECT_EQ(CountOutside(engineer), 0) << "he is no help there";
    Play(20);
    EXPECT_FALSE(Exists(guard));
    EXPECT_EQ(CountOutside(soldiers), 0);
    EXPECT_GT(Entity(Carrier).Position.X, 350);
}

TEST_F(CarrierTests, NobodySitsInTheCarrierWhileOthersFightBesideIt) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const auto soldiers = AddSquad("RocketSoldier", 5, 145);
    Board(soldiers, Carrier);
    Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {31, 23});
    const EntityKey yard = *Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "ConstructionYard", {33, 27});
    Play(3);
    Send(CommandKind::AttackMove, Carrier, 360);
    int alone = 0;
    for (int second = 0; second < 60 && Exists(yard); ++second) {
        Play(1);
        const auto isFighting = [this](const EntityKey& unit) {
            return Exists(unit) && Match.Rules().Orders.Book.TargetOf(unit);
        };
        alone += CountOutside(soldiers) < 5 && std::ranges::any_of(soldiers, isFighting) ? 1 : 0;
    }
    EXPECT_FALSE(Exists(yard));
    EXPECT_EQ(alone, 0);
}

TEST_F(CarrierTests, ItStaysInNoTowersReachOnceItsEngineerHasTakenABuilding) {
    BuildingRules& buildings = Match.Rules().Buildings;
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey barracks = buildings.TryCreateStartingBuilding(Computer, "Barracks", {30, 24}).value();
    const EntityKey tower = buildings.TryCreateStartingBuilding(Computer, "GuardTower", {31, 21}).value();
    buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {25, 24}).value();
    Board(AddSquad("Engineer", 1, 145), Carrier);
    Play(2);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{Carrier.Id}, barracks});
    Play(30);
    EXPECT_EQ(Entity(barracks).Owner, Human);
    ASSERT_TRUE(Exists(Carrier));
    EXPECT_GT(GroundDistance(Entity(Carrier).Position, Entity(tower).Position), 34);

    // Those who can do something about it do.
    AddSquad("HeavyTank", 3, 225);
    Play(30);
    EXPECT_FALSE(Exists(tower));
}

TEST_F(CarrierTests, NobodyGetsOutForAHarvesterThatPassesBy) {
    const auto soldiers = AddSquad("RocketSoldier", 4, 145);
    Board(soldiers, Carrier);
    const EntityKey harvester = Add(Computer, "Harvester", 250, 215);
    Match.Rules().Harvesters.NotifyStop(harvester);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{Carrier.Id}, {360, 0, 200}});
    const auto mostOutside = [&] {
        int most = 0;
        for (int second = 0; second < 15; ++second) {
            Play(1);
            most = std::max(most, CountOutside(soldiers));
        }
        return most;
    };
    EXPECT_EQ(mostOutside(), 0);
    EXPECT_GT(Entity(Carrier).Position.X, 350) << "it has no weapon against that";
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{Carrier.Id}, harvester});
    EXPECT_EQ(mostOutside(), 4) << "all help when they are told to";
}

TEST_F(CarrierTests, SoldiersGetBackInWhenTheirCarrierIsCalledAway) {
    const auto soldiers = AddSquad("RocketSoldier", 4, 145);
    Board(soldiers, Carrier);
    Add(Computer, "HeavyTank", 260, 200);
    Add(Computer, "HeavyTank", 260, 210);
    Send(CommandKind::AttackMove, Carrier, 360);
    Play(5);
    ASSERT_GE(CountOutside(soldiers), 3);
    Send(CommandKind::Move, Carrier, 100);
    Play(5);
    EXPECT_EQ(CountOutside(soldiers), 0);
    EXPECT_LT(Entity(Carrier).Position.X, 180);
}

TEST_F(CarrierTests, WhoeverScattersWithTheCarrierStillRidesOn) {
    const auto squad = BringIntoFight();
    Order(CommandKind::Scatter, Payload::Units{WithCarrier(squad)});
    Play(25);
    EXPECT_EQ(CountOutside(squad), 0);
    EXPECT_GT(Entity(Carrier).Position.X, 350);
}

TEST_F(CarrierTests, WhoeverIsCalledAwayWithTheCarrierRides) {
    const auto squad = BringIntoFight();
    Order(CommandKind::Move, Payload::UnitsAt{WithCarrier(squad), {100, 0, 200}});
    Play(12);
    EXPECT_EQ(CountOutside(squad), 0);
    EXPECT_LT(Entity(Carrier).Position.X, 110);
}

TEST_F(CarrierTests, SoldiersGetOutUnderFireThatOnlyTheyCanAnswer) {
    const auto soldiers = AddSquad("RocketSoldier", 4, 145);
    Board(soldiers, Carrier);
    const EntityKey gunship = Add(Computer, "Gunship", 250, 200);
    Send(CommandKind::AttackMove, Carrier, 360);
    Play(25);
    EXPECT_FALSE(Exists(gunship));
    EXPECT_TRUE(Exists(Carrier));
}

TEST_F(CarrierTests, AGunshipPartsNoCarrierFromItsSoldiers) {
    const auto soldiers = AddSquad("RocketSoldier", 4, 145);
    Board(soldiers, Carrier);
    const EntityKey gunship = Add(Computer, "Gunship", 220, 215);
    Send(CommandKind::AttackMove, Carrier, 450);
    Play(4);
    ASSERT_EQ(CountOutside(soldiers), 4);
    const double stop = Entity(Carrier).Position.X;
    Play(1);
    EXPECT_EQ(Entity(Carrier).Position.X, stop);
    Play(25);
    EXPECT_FALSE(Exists(gunship));
    EXPECT_EQ(CountOutside(soldiers), 0);
    EXPECT_GT(Entity(Carrier).Position.X, 440);
}

TEST_F(CarrierTests, OneEngineerGetsOutForEachBuilding) {
    Board(AddSquad("Engineer", 3, 145), Carrier);
    Play(3);
    std::vector<EntityKey> derricks;
    for (const CellCoordinate cell : {CellCoordinate{30, 24}, {42, 24}}) {
        derricks.push_back(Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", cell).value());
    }
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{Carrier.Id}, derricks[0]});
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{Carrier.Id}, derricks[1], true});
    Play(20);
    for (const EntityKey& derrick : derricks) {
        EXPECT_EQ(Entity(derrick).Owner, Human);
    }
    EXPECT_EQ(Match.Rules().Passengers.PassengersOf(Carrier).size(), 1u) << "nobody is left behind";
}

TEST_F(CarrierTests, ItBringsThoseWhoStillWalkToItWhereTheyAreNeeded) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey plant = *Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {36, 24});
    const auto engineer = AddSquad("Engineer", 1, 185);
    Board(engineer, Carrier);
    ASSERT_EQ(CountOutside(engineer), 1);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{Carrier.Id}, plant});
    Play(20);
    EXPECT_EQ(Entity(plant).Owner, Human);
    EXPECT_EQ(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
}

TEST_F(CarrierTests, ItComesWithTheTanksAndTheySpareWhatItsEngineerIsToTake) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    BuildingRules& buildings = Match.Rules().Buildings;
    const EntityKey refinery = *buildings.TryCreateStartingBuilding(Computer, "Refinery", {42, 23});
    buildings.TryCreateStartingBuilding(Computer, "GuardTower", {36, 22});
    buildings.TryCreateStartingBuilding(Computer, "AntiTankBunker", {36, 26});
    Board(AddSquad("Engineer", 1, 145), Carrier);
    std::vector<std::int64_t> army{Carrier.Id};
    for (const EntityKey& tank : AddSquad("HeavyTank", 5, 165)) {
        army.push_back(tank.Id);
    }
    Play(2);
    Order(CommandKind::AttackStructure, Payload::UnitsAt{army, Entity(refinery).Position});
    Play(40);
    ASSERT_TRUE(Exists(refinery));
    EXPECT_EQ(Entity(refinery).Owner, Human);
}

TEST_F(CarrierTests, WhoeverWasSentForABuildingThatIsGoneComesBack) {
    Board(AddSquad("Engineer", 1, 145), Carrier);
    Play(3);
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey plant = *Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {45, 24});
    const EntityKey walker = Add(Human, "Engineer", 150, 230);
    const EntityKey late = Add(Human, "Engineer", 150, 250);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{Carrier.Id, walker.Id}, plant});
    Play(5);
    EXPECT_GT(Entity(walker).Position.X, 190);
    Match.Rules().Buildings.DestroyBuilding(plant);
    Match.Rules().Visibility.SetSandboxReveal(1, false);
    Match.Rules().RefreshFog();
    // All that he knows of it is from before.
    Order(CommandKind::AttackStructure, Payload::UnitsAt{{late.Id}, {372, 0, 330}});
    Play(8);
    EXPECT_GT(Entity(late).Position.X, 220);
    Play(35);
    for (const EntityKey& unit : {Carrier, walker, late}) {
        EXPECT_NEAR(Entity(unit).Position.X, 150, 8);
    }
}

TEST_F(CarrierTests, SoldiersGoOnWithoutTheirCarrier) {
    const auto soldiers = AddSquad("RocketSoldier", 4, 145);
    Board(soldiers, Carrier);
    Add(Computer, "RepairVehicle", 250, 200);
    Send(CommandKind::AttackMove, Carrier, 300);
    Order(CommandKind::Move, Payload::UnitsAt{{Carrier.Id}, {300, 0, 260}, true});
    Play(4.5);
    ASSERT_EQ(CountOutside(soldiers), 4);
    Match.Rules().Combat.ApplyHazardDamage(Carrier, 1e9, DamageCause::Cannon, {});
    Play(35);
    EXPECT_LT(GroundDistance(Entity(soldiers.back()).Position, {300, 0, 260}), 10);
}

TEST_F(CarrierTests, ACarrierTakesAlongWhoIsOnHisWayToIt) {
    const auto soldiers = AddSquad("Minigunner", 4, 90);
    Board(soldiers, Carrier);
    Send(CommandKind::Move, Carrier, 300);
    Order(CommandKind::UnloadTransport, Payload::Entity{Carrier, true});
    Play(3);
    EXPECT_EQ(Entity(Carrier).Position.X, 150);
    Play(15);
    EXPECT_EQ(CountOutside(soldiers), 4);
    EXPECT_NEAR(Entity(soldiers.back()).Position.X, 300, 11);
}

TEST_F(CarrierTests, ToldAgainACarrierLeavesAtOnce) {
    Board(AddSquad("Minigunner", 4, 50), Carrier);
    Send(CommandKind::Move, Carrier, 300);
    Send(CommandKind::Move, Carrier, 300);
    Play(2);
    EXPECT_EQ(Entity(Carrier).Position.X, 150) << "a double click is one order";
    Send(CommandKind::Move, Carrier, 300);
    Play(2);
    EXPECT_GT(Entity(Carrier).Position.X, 180);
}

TEST_F(CarrierTests, ACarrierStopsForWhomItWouldLeaveBehind) {
    Send(CommandKind::Move, Carrier, 400);
    Play(2);
    const auto soldiers = AddSquad("Minigunner", 3, 150);
    Board(soldiers, Carrier);
    Play(4);
    EXPECT_EQ(CountOutside(soldiers), 0);
    EXPECT_LT(Entity(Carrier).Position.X, 280);

    // To others it is just coming.
    const auto others = AddSquad("Minigunner", 2, 380);
    Board(others, Carrier);
    Play(6);
    EXPECT_GT(Entity(Carrier).Position.X, 280);
    EXPECT_EQ(CountOutside(others), 0);
}

TEST_F(CarrierTests, WhoFindsNoSeatTakesTheNextCarrier) {
    const EntityKey other = Add(Human, "APC", 165, 200);
    const auto soldiers = AddSquad("Minigunner", 8, 110);
    Board(soldiers, Carrier);
    Send(CommandKind::Move, other, 250);
    Play(6);
    EXPECT_EQ(CountOutside(soldiers), 0);
    Order(CommandKind::UnloadTransport, Payload::Entity{other});
    EXPECT_EQ(CountOutside(soldiers), 3);
}

TEST_F(CarrierTests, UnloadingAlsoStopsThoseWhoWereAboutToGetIn) {
    Board(AddSquad("Minigunner", 1, 150), Carrier);
    const auto late = AddSquad("Minigunner", 3, 110);
    Board(late, Carrier);
    Order(CommandKind::UnloadTransport, Payload::Entity{Carrier});
    Play(5);
    EXPECT_EQ(Match.Rules().Passengers.Count(), 0);

    Board(late, Carrier);
    Order(CommandKind::UnloadTransport, Payload::Entity{Carrier});
    Play(5);
    EXPECT_EQ(Match.Rules().Passengers.Count(), 0);
}

TEST_F(CarrierTests, WhoGetsOutBesideAnEnemyNeedsAMomentUntilTheFirstShot) {
    const auto soldiers = AddSquad("Grenadier", 4, 145);
    Board(soldiers, Carrier);
    Play(2);
    ASSERT_EQ(CountOutside(soldiers), 0);
    const EntityKey refinery =
        Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "Refinery", {19, 26}).value();
    const double whole = Entity(refinery).HitPoints;
    Order(CommandKind::UnloadTransport, Payload::Entity{Carrier});
    ASSERT_EQ(CountOutside(soldiers), 4);
    Play(2.5);
    EXPECT_GT(Entity(refinery).HitPoints, whole - 25) << "only the carrier fires";
    Play(2.5);
    EXPECT_LT(Entity(refinery).HitPoints, whole - 75);
}

TEST_F(CarrierTests, SoldiersKeepInMindWhatTheyAreToDoAfterTheRide) {
    const auto soldiers = AddSquad("Minigunner", 1, 110);
    Board(soldiers, Carrier);
    Order(CommandKind::Move, Payload::UnitsAt{{soldiers.front().Id}, {250, 0, 300}, true});
    Send(CommandKind::Move, Carrier, 250);
    Order(CommandKind::UnloadTransport, Payload::Entity{Carrier, true});
    Play(22);
    EXPECT_EQ(Entity(soldiers.front()).Position, (WorldPosition{250, 0, 300}));
}

}  // namespace
}  // namespace Ordovan::Hosting
