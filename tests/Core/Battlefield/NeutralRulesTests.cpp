/*
 * Checks how engineers capture buildings. Begin only notes the intent, or refuses it; Rules.Tick
 * later completes it once the engineer is near enough. A capture changes the owner and uses up the
 * engineer, and the tests follow what else changes with it: credits, power, the production queue
 * and rival captures.
 */
#include <gtest/gtest.h>

#include "Core/Battlefield/NeutralRules.h"
#include "Core/EconomyFixture.h"

namespace Ordovan::Core {
namespace {

class NeutralRulesTests : public ::testing::Test, protected EconomyFixture, private IProductionSpawnSink {
protected:
    NeutralRulesTests() {
        // The minigunner gives the player sight of the ground around (168, 168), where most
        // buildings stand; without sight, Begin refuses.
        AddUnit(PlayerOwner, 160, 130, "Minigunner");
        Fog.Update();
    }
    // All engineers stand at 168 on the second axis, level with the middle of a derrick at {20,
    // 20}, so x alone sets their distance from it.
    EntityKey AddEngineer(std::int64_t owner, double x) { return AddUnit(owner, x, 168, "Engineer"); }
    bool Begin(const EntityKey& engineer, const EntityKey& building) {
        return Rules.TryBeginCapture(Player, engineer, building);
    }

    ProductionRules Production{Economy, *this};
    TeamVisibility Fog{Authority};
    NeutralRules Rules{Economy, Production, Fog};

private:
    void OnUnitSpawned(const EntityKey&, const EntityKey&, const WorldPosition&) override {}
};

TEST_F(NeutralRulesTests, AnEngineerWhoComesNearTakesADerrickAndGetsItsBonus) {
    // Its middle lies at (168, 168), its edge 8 from there.
    const EntityKey derrick = Grant(0, "OilDerrick", {20, 20});
    // The edge lies at 168 + 8 = 176, so he is 10.5 away, just too far. The capture stays pending
    // until he moves to 185.9, which is 9.9 away.
    const EntityKey engineer = AddEngineer(PlayerOwner, 186.5);
    ASSERT_TRUE(Begin(engineer, derrick));
    Rules.Tick();
    EXPECT_EQ(Entity(derrick).Owner, 0);
    ASSERT_EQ(Rules.SnapshotCaptures().size(), 1);
    EXPECT_EQ(Rules.SnapshotCaptures().front().Target, derrick);

    EntityState closer = Entity(engineer);
    closer.Position.X = 185.9;
    Authority.TryUpdateEntity(closer);
    Rules.Tick();
    EXPECT_EQ(Entity(derrick).Owner, PlayerOwner);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5500);
    EXPECT_FALSE(Rules.IsCapturing(engineer));
}

TEST_F(NeutralRulesTests, AnEnemyFactoryChangesHandsWithoutItsQueue) {
    const EntityKey factory = Grant(EnemyOwner, "Barracks", {20, 20});
    Router.RegisterHandler(CommandKind::ProduceUnit, Production);
    ASSERT_EQ(Command(Enemy, CommandKind::ProduceUnit, CommandPayload::Production(factory, "Minigunner")).Status,
              CommandStatus::Accepted);
    // Taken before the capture, so that the rise below can come only from the barracks now drawing
    // on its new owner's power.
    const double powerBefore = Economy.GetEnergyConsumed(PlayerOwner);
    ASSERT_TRUE(Begin(AddEngineer(PlayerOwner, 155), factory));
    Rules.Tick();
    EXPECT_EQ(Entity(factory).Owner, PlayerOwner);
    EXPECT_TRUE(Production.TryGetSnapshot(factory)->Items.empty());
    EXPECT_GT(Economy.GetEnergyConsumed(PlayerOwner), powerBefore);
}

TEST_F(NeutralRulesTests, WhatCannotBeCaptured) {
    // The same engineer succeeds at the end, which shows that the earlier refusals were due to the
    // targets and not to him.
    const EntityKey engineer = AddEngineer(PlayerOwner, 170);
    EXPECT_FALSE(Begin(engineer, Grant(PlayerOwner, "PowerPlant", {10, 10})));
    EXPECT_FALSE(Begin(engineer, Grant(AllyOwner, "PowerPlant", {14, 10})));
    EXPECT_FALSE(Begin(engineer, Grant(EnemyOwner, "Mine", {18, 10})));
    EXPECT_FALSE(Begin(engineer, Grant(EnemyOwner, "PowerPlant", {80, 80}))) << "nobody sees it";
    const EntityKey derrick = Grant(0, "OilDerrick", {20, 20});
    EXPECT_FALSE(Begin(AddUnit(PlayerOwner, 170, 150, "Minigunner"), derrick));
    EXPECT_FALSE(Begin(AddEngineer(EnemyOwner, 170), derrick)) << "not his own engineer";
    EXPECT_TRUE(Begin(engineer, derrick));
    Authority.RemoveEntity(engineer);
    // A capture ends with its engineer, without waiting for a Tick.
    EXPECT_TRUE(Rules.SnapshotCaptures().empty());
}

TEST_F(NeutralRulesTests, OnlyTheFirstOfTwoIsUsedUp) {
    const EntityKey derrick = Grant(0, "OilDerrick", {20, 20});
    // The derrick reaches from 160 to 176, so this engineer is 10 from its edge and the second one
    // 9: both are in reach. The one added first wins, though he began later and stands farther
    // off. The other's capture then lapses, and he lives on.
    const EntityKey first = AddEngineer(PlayerOwner, 150);
    const EntityKey second = AddEngineer(PlayerOwner, 185);
    ASSERT_TRUE(Begin(second, derrick));
    ASSERT_TRUE(Begin(first, derrick));
    Rules.Tick();
    EXPECT_FALSE(Exists(first));
    EXPECT_TRUE(Exists(second));
    EXPECT_FALSE(Rules.IsCapturing(second));
}

}  // namespace
}  // namespace Ordovan::Core
