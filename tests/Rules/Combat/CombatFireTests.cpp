#include <gtest/gtest.h>

#include "Rules/Combat/CombatFixture.h"

namespace Ordovan::Rules {
namespace {

class CombatFireTests : public ::testing::Test, protected CombatFixture {};

TEST_F(CombatFireTests, FirstShotComesAtOnceTheNextAfterAnInterval) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");  // every 1.9 s
    const EntityKey yard = AddBuilding(EnemyOwner, 110, 100, "PowerPlant", 1e6);
    EXPECT_EQ(FireAt(10, tank, yard), 1);
    EXPECT_EQ(FireAt(11.8, tank, yard), 0);
    EXPECT_EQ(FireAt(11.9, tank, yard), 1);
    EXPECT_EQ(FireAt(11.9 + 3.8, tank, yard), 2) << "shots between two visits are not lost";
}

TEST_F(CombatFireTests, AtMostEightShotsAreOwed) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
    const EntityKey yard = AddBuilding(EnemyOwner, 110, 100, "PowerPlant", 1e6);
    FireAt(0, tank, yard);
    EXPECT_EQ(FireAt(100, tank, yard), 8);
    EXPECT_EQ(FireAt(101.8, tank, yard), 0);
    EXPECT_EQ(FireAt(101.9, tank, yard), 1);
}

TEST_F(CombatFireTests, WhoIdlesReloadsButOwesNothing) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
    const EntityKey yard = AddBuilding(EnemyOwner, 110, 100, "PowerPlant", 1e6);
    FireAt(0, tank, yard);
    Clock.Now = 1;
    Combat.Idle(tank);
    EXPECT_EQ(FireAt(1.8, tank, yard), 0);
    EXPECT_EQ(FireAt(20, tank, yard), 8);
    Combat.Idle(tank);
    Clock.Now = 60;
    Combat.Idle(tank);
    EXPECT_EQ(Fire(tank, yard), 1);
}

TEST_F(CombatFireTests, DefencesShortOfEnergyFireUpToFourTimesMoreSlowly) {
    const EntityKey bunker = AddBuilding(PlayerOwner, 100, 100, "AntiTankBunker");  // every 1.8 s
    const EntityKey tank = AddUnit(EnemyOwner, 110, 100, "HeavyTank", 1e6);
    Weapons.Works.EnergyMultiplier = 0.1;
    FireAt(0, bunker, tank);
    EXPECT_EQ(FireAt(7.1, bunker, tank), 0);
    EXPECT_EQ(FireAt(7.2, bunker, tank), 1);
    Weapons.Works.Enabled = false;
    EXPECT_FALSE(Combat.CanTarget(bunker, tank));
}

TEST_F(CombatFireTests, DamageFollowsArmourAndFaction) {
    const EntityKey ours = AddUnit(PlayerOwner, 100, 100, "HeavyTank", 1000);
    const EntityKey theirs = AddUnit(EnemyOwner, 110, 100, "HeavyTank", 1000);
    Fire(ours, theirs);
    EXPECT_DOUBLE_EQ(HitPoints(theirs), 1000 - 85);
    Fire(theirs, ours);
    EXPECT_DOUBLE_EQ(HitPoints(ours), 1000 - 85 * 1.1) << "Syndicate's heavy tank hits harder";
}

TEST_F(CombatFireTests, AKillIsReportedWithWhatWasLeftToTake) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "HeavyTank");
    const EntityKey victim = AddUnit(EnemyOwner, 110, 100, "HeavyTank", 50);
    Fire(tank, victim);
    EXPECT_FALSE(Exists(victim));
    ASSERT_EQ(Weapons.Destroyed.size(), 1u);
    EXPECT_EQ(Weapons.Destroyed[0].HitPoints, 0);
    EXPECT_EQ(Weapons.LastKiller, PlayerOwner);

    const auto readouts = Combat.TakeReadouts();
    ASSERT_EQ(readouts.size(), 3u);
    const CombatReadout expected{.Kind = CombatReadoutKind::Destroyed,
                                 .Attacker = tank,
                                 .Target = victim,
                                 .Origin = {100, 0, 100},
                                 .Position = {110, 0, 100},
                                 .Cause = DamageCause::Cannon,
                                 .Damage = 50,
                                 .TargetOwner = EnemyOwner};
    EXPECT_EQ(readouts[0].Kind, CombatReadoutKind::Shot);
    EXPECT_EQ(readouts[1].Damage, 50);
    EXPECT_EQ(readouts[2], expected);
}

TEST_F(CombatFireTests, KillsOfUnitsRaiseTheRankAndTheDamage) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "HeavyTank");
    const EntityKey yard = AddBuilding(EnemyOwner, 110, 100, "PowerPlant", 1e6);
    const auto kill = [&](Name victim) { FireAt(Clock.Now + 2.4, tank, AddUnit(EnemyOwner, 110, 100, victim, 1)); };
    const auto damage = [&] {
        const double before = HitPoints(yard);
        FireAt(Clock.Now + 2.4, tank, yard);
        return before - HitPoints(yard);
    };
    const double plain = damage();
    const int ranks[] = {0, 1, 1, 1, 2, 2};
    for (const int rank : ranks) {
        kill("MediumTank");
        kill("Decoy");  // counts for nothing
        EXPECT_EQ(Combat.Rank(tank), rank);
        EXPECT_NEAR(damage(), plain * (1 + 0.25 * rank), 1e-9);
    }
}

TEST_F(CombatFireTests, ADecoyPops) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "HeavyTank");
    Fire(tank, AddUnit(EnemyOwner, 110, 100, "Decoy", 10));
    EXPECT_EQ(Combat.TakeReadouts().back().Cause, DamageCause::DecoyPop);
}

TEST_F(CombatFireTests, ABlastHitsItsTargetTwiceAndOnlyEnemiesAround) {
    const EntityKey gun = AddUnit(PlayerOwner, 100, 100, "Grenadier");  // 25 within 8, 0.4 against heavy vehicles
    const EntityKey target = AddUnit(EnemyOwner, 110, 100, "HeavyTank");
    const EntityKey near = AddUnit(EnemyOwner, 114, 100, "HeavyTank");
    const EntityKey ally = AddUnit(AllyOwner, 112, 100, "HeavyTank");
    const EntityKey far = AddUnit(EnemyOwner, 118.1, 100, "HeavyTank");
    Fire(gun, target);
    EXPECT_NEAR(HitPoints(target), 100 - 10 * 1.6, 1e-9);
    EXPECT_NEAR(HitPoints(near), 100 - 10 * 0.5 * 0.6, 1e-9);
    EXPECT_EQ(HitPoints(ally), 100);
    EXPECT_EQ(HitPoints(far), 100);
}

TEST_F(CombatFireTests, ABombFallsWhereItsTargetWas) {
    const EntityKey bomber = AddUnit(PlayerOwner, 100, 100, "Bomber");  // blast 15
    const EntityKey stays = AddUnit(EnemyOwner, 120, 100, "HeavyTank", 1000);
    const EntityKey leaves = AddUnit(EnemyOwner, 120, 101, "HeavyTank", 1000);
    const auto receipt = Combat.TryFire(bomber, leaves);
    ASSERT_TRUE(receipt && receipt->LastImpactAt);
    EXPECT_NEAR(*receipt->LastImpactAt, std::sqrt(20 * 20 + 1 + 30.4 * 30.4) / 40, 1e-9);
    MoveTo(leaves, 150, 100);

    Clock.Now = *receipt->LastImpactAt - 0.01;
    Combat.LandBombs();
    EXPECT_EQ(HitPoints(stays), 1000);
    Clock.Now = *receipt->LastImpactAt;
    Combat.LandBombs();
    EXPECT_NEAR(HitPoints(stays), 1000 - 130 * 0.9 * 0.6 * (1 - 1.0 / 15), 1e-9);
    EXPECT_EQ(HitPoints(leaves), 1000);
}

TEST_F(CombatFireTests, ABombKillsForTheOwnerWhoReleasedIt) {
    const EntityKey bomber = AddUnit(PlayerOwner, 100, 100, "Bomber");
    for (int bomb = 0; bomb < 2; ++bomb) {
        FireAt(Clock.Now + 3.2, bomber, AddUnit(EnemyOwner, 120, 100, "HeavyTank", 1));
    }
    EntityState turncoat = Entity(bomber);
    turncoat.Owner = EnemyOwner;
    Authority.TryUpdateEntity(turncoat);
    Clock.Now += 5;
    Combat.LandBombs();
    EXPECT_EQ(Weapons.Destroyed.size(), 2u);
    EXPECT_EQ(Weapons.LastKiller, PlayerOwner);
    EXPECT_EQ(Combat.Rank(bomber), 0);
}

TEST_F(CombatFireTests, ABombWaitsWhileTheAirIsFull) {
    const EntityKey bomber = AddUnit(PlayerOwner, 100, 100, "Bomber");
    const EntityKey tank = AddUnit(EnemyOwner, 120, 100);
    for (std::size_t bomb = 0; bomb < CombatRules::MaxFallingBombs; ++bomb) {
        ASSERT_EQ(Fire(AddUnit(PlayerOwner, 100, 100, "Bomber"), tank), 1);
    }
    EXPECT_EQ(Fire(bomber, tank), 0);
    Clock.Now = 2;
    Combat.LandBombs();
    EXPECT_EQ(Fire(bomber, AddUnit(EnemyOwner, 120, 100)), 1);
}

TEST_F(CombatFireTests, OtherRulesBendCombat) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");  // range 20
    const EntityKey near = AddUnit(EnemyOwner, 120, 100, "HeavyTank", 1000);
    const EntityKey far = AddUnit(EnemyOwner, 136, 100, "HeavyTank", 1000);
    CombatHooks& hooks = Combat.Hooks();

    EXPECT_FALSE(Combat.CanAttack(tank, far));
    hooks.RangeMultiplier = [](const EntityKey&) { return 1.2; };
    hooks.PossessedRangeBonus = [](const EntityKey&) { return 1.5; };
    EXPECT_EQ(Combat.TryShooter(tank)->Reach, 36);
    EXPECT_TRUE(Combat.CanAttack(tank, far));

    hooks.DamageModifier = [](const EntityState&, const EntityState&, WeaponType) { return 0.5; };
    int shots = 0;
    hooks.ShotsFired = [&](const EntityKey&, const CombatFireReceipt& fired) { shots += fired.Shots; };
    hooks.FireIntervalMultiplier = [](const EntityKey&) { return 0.5; };
    FireAt(0, tank, near);
    EXPECT_EQ(HitPoints(near), 1000 - 22.5);
    EXPECT_EQ(FireAt(1.9, tank, near), 2);
    EXPECT_EQ(shots, 3);
}

TEST_F(CombatFireTests, ADecoyFiresForShow) {
    const EntityKey decoy = AddUnit(PlayerOwner, 100, 100, "Decoy");
    const EntityKey tank = AddUnit(EnemyOwner, 110, 100, "HeavyTank");
    EXPECT_EQ(Fire(decoy, tank), 1);
    EXPECT_EQ(HitPoints(tank), Entity(tank).MaxHitPoints);
}

TEST_F(CombatFireTests, ImpactsOnTheGroundAreTold) {
    const EntityKey gun = AddUnit(PlayerOwner, 100, 100, "RocketSoldier");
    const EntityKey tank = AddUnit(EnemyOwner, 110, 100, "HeavyTank");
    const EntityKey plane = AddUnit(EnemyOwner, 112, 100, "Fighter");
    std::vector<double> impacts;
    Combat.Hooks().ImpactObserved = [&](const WorldPosition& center, WeaponType, double, double rawDamage,
                                        const EntityKey&) {
        impacts = {center.X, rawDamage};
    };
    std::vector<DamageCause> explosions;
    Combat.Hooks().ExplosiveImpact = [&](const WorldPosition&, DamageCause cause, double) {
        explosions.push_back(cause);
    };
    EXPECT_EQ(Fire(gun, plane), 1);
    EXPECT_TRUE(impacts.empty());
    EXPECT_EQ(FireAt(1.6, gun, tank), 1);
    EXPECT_EQ(impacts, (std::vector<double>{110, 32}));
    EXPECT_EQ(explosions, std::vector{DamageCause::Rockets});
}

TEST_F(CombatFireTests, HoweverMuchHappensNoLossIsLeftOut) {
    const EntityKey victim = AddUnit(EnemyOwner, 110, 100, "HeavyTank", 10'000);
    for (int hit = 0; hit <= 2048; ++hit) {
        Combat.ApplyHazardDamage(victim, 1, DamageCause::Toxin, {});
    }
    EXPECT_EQ(Combat.DroppedReadouts(), 1);
    Combat.ApplyHazardDamage(victim, 10'000, DamageCause::Toxin, {});
    const auto readouts = Combat.TakeReadouts();
    EXPECT_EQ(readouts.size(), 2049u);
    EXPECT_EQ(readouts.back().Kind, CombatReadoutKind::Destroyed);
    EXPECT_TRUE(Combat.TakeReadouts().empty());
}

TEST_F(CombatFireTests, StructuresAreHitByWhatBreaksBuildings) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "HeavyTank");  // 85 within 22, 1.1 against buildings
    double taken = 0;
    const auto take = [&](double damage) { taken += damage; };
    EXPECT_EQ(Combat.TryFireAtStructure(tank, {125, 0, 100}, 2, take), 0);
    EXPECT_EQ(Combat.TryFireAtStructure(tank, {125, 0, 100}, 3, take), 1);
    EXPECT_NEAR(taken, 93.5, 1e-9);
    const auto readouts = Combat.TakeReadouts();
    ASSERT_EQ(readouts.size(), 2u);
    EXPECT_EQ(readouts[1].Target, EntityKey{});
    EXPECT_EQ(readouts[1].Position.X, 125);

    const EntityKey bomber = AddUnit(PlayerOwner, 100, 100, "Bomber");
    taken = 0;
    EXPECT_EQ(Combat.TryFireAtStructure(bomber, {125, 0, 100}, 0, take), 1);
    EXPECT_EQ(taken, 0);
    Clock.Now = 2;
    Combat.LandBombs();
    EXPECT_NEAR(taken, 130 * 1.6, 1e-9);

    for (const Name unable : {"AttackDog", "Medic", "Engineer", "Decoy"}) {
        EXPECT_FALSE(Combat.CanFireAtStructure(AddUnit(PlayerOwner, 100, 100, unable))) << unable.Text();
    }
    EXPECT_FALSE(Combat.CanFireAtStructure(AddBuilding(PlayerOwner, 100, 100, "AntiTankBunker")));
}

}  // namespace
}  // namespace Ordovan::Rules
