#include <gtest/gtest.h>

#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class AreaDamageTests : public ::testing::Test, protected CombatFixture {
protected:
    /// Five from the centre of every blast.
    EntityKey AddVictim(std::int64_t owner, Name definition) { return AddUnit(owner, 105, 100, definition, 1000); }

    const WorldPosition center_{100, 0, 100};
};

TEST_F(AreaDamageTests, SupplyBlastsHurtEnemiesOnTheGround) {
    const EntityKey soldier = AddVictim(EnemyOwner, "Minigunner");
    const EntityKey spared[] = {AddVictim(AllyOwner, "Minigunner"), AddVictim(0, "Minigunner"),
                                AddVictim(EnemyOwner, "Fighter")};
    Combat.ApplySupplyBlast(PlayerOwner, center_, 10, 100, 0.25);
    EXPECT_NEAR(HitPoints(soldier), 1000 - 0.625 * 100 * 0.6, 1e-9);
    for (const EntityKey& key : spared) {
        EXPECT_EQ(HitPoints(key), 1000);
    }
    const auto readouts = Combat.TakeReadouts();
    EXPECT_EQ(readouts.back().Cause, DamageCause::SupplyBlast);
    EXPECT_EQ(readouts.back().Target, EntityKey{});
}

TEST_F(AreaDamageTests, HazardsSpareNobody) {
    const EntityKey victims[] = {AddVictim(PlayerOwner, "Minigunner"), AddVictim(0, "Minigunner"),
                                 AddVictim(EnemyOwner, "Minigunner")};
    const EntityKey plane = AddVictim(EnemyOwner, "Fighter");
    Combat.ApplyHazardBlast(center_, 10, 100, WeaponType::Cannon, DamageCause::BlueBlast, 0.4);
    for (const EntityKey& key : victims) {
        EXPECT_NEAR(HitPoints(key), 1000 - 0.7 * 100 * 0.6, 1e-9);
    }
    EXPECT_EQ(HitPoints(plane), 1000) << "cannons don't reach it";
    Combat.ApplyHazardDamage(victims[0], 1e9, DamageCause::BridgeCollapse, center_);
    EXPECT_FALSE(Exists(victims[0]));
    EXPECT_EQ(Weapons.LastKiller, 0);
}

TEST_F(AreaDamageTests, SuperweaponsTakeTheSameFromEverybodyButTheirTeam) {
    const EntityKey ally = AddVictim(AllyOwner, "HeavyTank");
    const EntityKey plane = AddVictim(EnemyOwner, "Fighter");
    const EntityKey derrick = AddBuilding(0, 100, 130, "OilDerrick");
    Combat.ApplyAreaDamage(PlayerOwner, center_, 30, 350, DamageCause::IonStrike);
    EXPECT_EQ(HitPoints(ally), 1000);
    EXPECT_EQ(HitPoints(plane), 650);
    EXPECT_EQ(HitPoints(derrick), 150);
    Combat.ApplyAreaDamage(PlayerOwner, center_, 30, 200, DamageCause::IonStrike);
    EXPECT_FALSE(Exists(derrick));
    EXPECT_EQ(Weapons.LastKiller, PlayerOwner);
}

/// A death in a blast may lead to the next one at once.
TEST_F(AreaDamageTests, BlastsMayChain) {
    const EntityKey fuse = AddUnit(EnemyOwner, 101, 100, "Minigunner", 1);
    const EntityKey tank = AddVictim(EnemyOwner, "HeavyTank");
    Weapons.WhenDestroyed = [&](const EntityState&) {
        Combat.ApplyHazardBlast(center_, 10, 100, WeaponType::Cannon, DamageCause::BlueBlast, 1);
    };
    Combat.ApplyHazardBlast(center_, 10, 100, WeaponType::Cannon, DamageCause::BlueBlast, 1);
    EXPECT_FALSE(Exists(fuse));
    EXPECT_EQ(HitPoints(tank), 800);
}

class MineTests : public ::testing::Test, protected EconomyFixture {
protected:
    /// Whether it went off.
    bool Trigger() {
        combat_.TriggerMine(mine_);
        return !Exists(mine_);
    }

    TestCombatPolicy policy_;
    CombatRules combat_{Authority, policy_};
    const EntityKey mine_ = Grant(PlayerOwner, "Mine", {20, 20});  // at (164, 164): 250 within 12
};

TEST_F(MineTests, AMineTakesTheOldestEnemyWithIt) {
    AddUnit(AllyOwner, 164, 164);
    AddUnit(EnemyOwner, 164, 164, "Fighter");
    AddUnit(EnemyOwner, 176.1, 164);
    EXPECT_FALSE(Trigger());
    const EntityKey oldest = AddUnit(EnemyOwner, 176, 164, "HeavyTank", 1000);
    const EntityKey nearest = AddUnit(EnemyOwner, 165, 164, "HeavyTank", 1000);
    EXPECT_TRUE(Trigger());
    EXPECT_EQ(Entity(oldest).HitPoints, 750);
    EXPECT_EQ(Entity(nearest).HitPoints, 1000);
    EXPECT_FALSE(Exists(mine_));
    EXPECT_EQ(combat_.Rank(mine_), 0);
}

}  // namespace
}  // namespace Ordovan::Rules
