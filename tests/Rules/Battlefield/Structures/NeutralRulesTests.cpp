#include <gtest/gtest.h>

#include "Rules/Battlefield/Structures/NeutralRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class NeutralRulesTests : public ::testing::Test, protected EconomyFixture, private IProductionSpawnSink {
protected:
    NeutralRulesTests() {
        AddUnit(PlayerOwner, 160, 130, "Minigunner");
        Fog.Update();
    }
    EntityKey AddEngineer(double x) { return AddUnit(PlayerOwner, x, 168, "Engineer"); }

    ProductionRules Production{Economy, Buildings, Transports, *this};
    TeamVisibility Fog{Authority.State()};
    NeutralRules Rules{Economy, Buildings, Production, Fog};

private:
    void OnUnitSpawned(const EntityKey&, const EntityKey&, const WorldPosition&) override {}
};

TEST_F(NeutralRulesTests, AnEngineerNearbyTakesADerrickAndGetsItsBonus) {
    // Its middle lies at (168, 168), its edge 8 from there.
    const EntityKey derrick = Grant(0, "OilDerrick", {20, 20});
    EXPECT_FALSE(Rules.TryCapture(AddEngineer(186.1), derrick));
    EXPECT_EQ(Entity(derrick).Owner, 0);

    const EntityKey engineer = AddEngineer(185.9);
    EXPECT_TRUE(Rules.TryCapture(engineer, derrick));
    EXPECT_EQ(Entity(derrick).Owner, PlayerOwner);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5500);
}

TEST_F(NeutralRulesTests, AnEnemyFactoryChangesHandsWithoutItsQueueAndRallyPoint) {
    const EntityKey factory = Grant(EnemyOwner, "Barracks", {20, 20});
    Router.RegisterHandler(CommandKind::ProduceUnit, Production);
    Router.RegisterHandler(CommandKind::SetRallyPoint, Production);
    ASSERT_EQ(Command(Enemy, CommandKind::ProduceUnit, Payload::Production{factory, "Minigunner"}).Status,
              CommandStatus::Accepted);
    ASSERT_EQ(Command(Enemy, CommandKind::SetRallyPoint, Payload::BuildingAt{factory, {300, 0, 300}}).Status,
              CommandStatus::Accepted);
    Fog.Update();
    EXPECT_TRUE(Fog.IsPositionVisible(2, Entity(factory).Position));
    ASSERT_TRUE(Rules.TryCapture(AddEngineer(155), factory));
    EXPECT_EQ(Entity(factory).Owner, PlayerOwner);
    EXPECT_TRUE(Production.TryGetSnapshot(factory)->Items.empty());
    EXPECT_FALSE(Production.TryGetSnapshot(factory)->RallyPoint);
    EXPECT_GT(Economy.GetEnergyConsumed(PlayerOwner), 0);
    EXPECT_FALSE(Fog.IsPositionVisible(2, Entity(factory).Position));
}

TEST_F(NeutralRulesTests, WhatCannotBeCaptured) {
    const EntityState engineer = Entity(AddEngineer(170));
    EXPECT_FALSE(Rules.CanCapture(engineer, Grant(PlayerOwner, "PowerPlant", {10, 10})));
    EXPECT_FALSE(Rules.CanCapture(engineer, Grant(AllyOwner, "PowerPlant", {14, 10})));
    for (const char* type : {"Mine", "Wall", "ConstructionYard"}) {
        const EntityKey enemys = Grant(EnemyOwner, type, {18, 10});
        EXPECT_FALSE(Rules.CanCapture(engineer, enemys)) << type;
        Buildings.DestroyBuilding(enemys);
    }
    EXPECT_FALSE(Rules.CanCapture(engineer, Grant(EnemyOwner, "PowerPlant", {80, 80}))) << "nobody sees it";

    const EntityKey derrick = Grant(0, "OilDerrick", {20, 20});
    EXPECT_FALSE(Rules.CanCapture(Entity(AddUnit(PlayerOwner, 170, 150, "Minigunner")), derrick));
    EXPECT_TRUE(Rules.CanCapture(engineer, derrick));
    EXPECT_TRUE(Rules.CanCapture(engineer, Grant(EnemyOwner, "GuardTower", {18, 10})));
}

}  // namespace
}  // namespace Ordovan::Rules
