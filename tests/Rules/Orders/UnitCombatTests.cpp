#include <array>
#include <numeric>

#include "Rules/Orders/OrdersFixture.h"

namespace Ordovan::Rules {
namespace {

/// Far more than is lost in a test.
constexpr double Tough = 1e6;

struct UnitCombatTests : ::testing::Test, OrdersFixture {
    EntityKey AddTank(std::int64_t owner, double x, UnitStance stance = UnitStance::Aggressive) {
        const EntityKey tank = AddUnit(owner, x, 300, "MediumTank", Tough);
        Orders.Book.SetStance(tank, stance);
        return tank;
    }
    /// Somebody who never does anything.
    EntityKey AddTarget(double x, double hitPoints = Tough) { return AddUnit(EnemyOwner, x, 300, "Medic", hitPoints); }
    bool IsHurt(const EntityKey& unit) const { return Entity(unit).HitPoints < Entity(unit).MaxHitPoints; }
};

/// A medium tank shoots 20 units far.
TEST_F(UnitCombatTests, IdleUnitsFightAccordingToTheirStance) {
    struct Case {
        UnitStance Stance;
        double Distance;
        bool Fires;
        bool Moves;
    };
    for (const Case& c : {Case{UnitStance::Aggressive, 29, true, true},
                          {UnitStance::Aggressive, 31, false, false},
                          {UnitStance::Hold, 19, true, false},
                          {UnitStance::Hold, 21, false, false},
                          {UnitStance::Standground, 10, false, false}}) {
        const EntityKey tank = AddTank(PlayerOwner, 300, c.Stance);
        const EntityKey target = AddTarget(300 + c.Distance);
        Play(4);
        EXPECT_EQ(IsHurt(target), c.Fires) << c.Distance;
        EXPECT_EQ(At(tank).X > 300, c.Moves) << c.Distance;
        for (const EntityKey& unit : {tank, target}) {
            Orders.Book.Forget(unit);
            Authority.RemoveEntity(unit);
        }
    }
}

TEST_F(UnitCombatTests, AnOrderCountsMoreThanAnyStance) {
    const EntityKey target = AddTarget(340);
    for (const UnitStance stance : {UnitStance::Hold, UnitStance::Standground}) {
        const EntityKey tank = AddTank(PlayerOwner, 300, stance);
        Obey(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, target});
        Play(4);
        EXPECT_TRUE(Orders.Combat.GetTarget(tank));
        EXPECT_GT(At(tank).X, 318);
        Authority.RemoveEntity(tank);
    }
    EXPECT_TRUE(IsHurt(target));
}

TEST_F(UnitCombatTests, AnAttackMoveGoesOnAfterTheKill) {
    const EntityKey tank = AddTank(PlayerOwner, 300);
    const EntityKey target = AddTarget(340, 50);
    Send(CommandKind::AttackMove, {tank}, {400, 0, 300});
    Play(2);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), target);
    const auto markers = Orders.Markers.Snapshot(PlayerOwner);
    EXPECT_EQ(markers->front().Kind, OrderMarkerKind::AttackMove);
    EXPECT_EQ(markers->front().Goal, (WorldPosition{400, 0, 300}));
    PlayUntilArrived({tank}, 1);
    Play(15);
    EXPECT_FALSE(Exists(target));
    EXPECT_EQ(At(tank), (WorldPosition{400, 0, 300}));
}

TEST_F(UnitCombatTests, WhoHasArrivedByAttackMoveGuardsThePlaceAsIdleUnitsDo) {
    struct Case {
        UnitStance Before;
        std::optional<UnitStance> ToldThere;
        double Distance;
        bool Fires;
    };
    for (const Case& c : {Case{UnitStance::Aggressive, {}, 29, true},
                          {UnitStance::Aggressive, UnitStance::Standground, 10, false},
                          {UnitStance::Standground, {}, 10, true}}) {
        const EntityKey tank = AddTank(PlayerOwner, 300, c.Before);
        Send(CommandKind::AttackMove, {tank}, {300, 0, 300});
        Play(1);
        if (c.ToldThere) {
            Orders.Book.SetStance(tank, *c.ToldThere);
        }
        const EntityKey target = AddTarget(300 + c.Distance);
        Play(4);
        EXPECT_EQ(IsHurt(target), c.Fires) << c.Distance;
        for (const EntityKey& unit : {tank, target}) {
            Orders.Book.Forget(unit);
            Authority.RemoveEntity(unit);
        }
    }
}

TEST_F(UnitCombatTests, WhoHasChosenABuildingFirstShootsWhoeverComesAndCanShootBack) {
    const EntityKey tank = AddTank(PlayerOwner, 300);
    const EntityKey plant = AddBuilding(EnemyOwner, 290, 300, "PowerPlant");
    Send(CommandKind::AttackMove, {tank}, {400, 0, 300});
    Play(1);
    ASSERT_EQ(Orders.Combat.GetTarget(tank), plant);
    AddTarget(305);
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), plant) << "a medic can't shoot back";
    const EntityKey guard = AddTank(EnemyOwner, 318, UnitStance::Standground);
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), guard);
    EXPECT_EQ(Orders.Markers.Snapshot(PlayerOwner)->front().Target, guard);
    EXPECT_TRUE(IsHurt(guard));

    EntityState away = Entity(guard);
    away.Position.X = 335;
    ASSERT_TRUE(Authority.TryUpdateEntity(away));
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), plant) << "nobody runs after them";

    Obey(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, plant});
    away.Position.X = 318;
    ASSERT_TRUE(Authority.TryUpdateEntity(away));
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), plant) << "it was told to";
}

TEST_F(UnitCombatTests, WhoHasChosenAHarvesterFirstShootsWhoeverComesButNoTowers) {
    const EntityKey tank = AddTank(PlayerOwner, 300);
    const EntityKey harvester = AddUnit(EnemyOwner, 290, 300, "Harvester", Tough);
    Play(1);
    AddBuilding(EnemyOwner, 312, 300, "GuardTower");
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), harvester) << "it would get away meanwhile";
    const EntityKey guard = AddTank(EnemyOwner, 318, UnitStance::Standground);
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), guard);
    Authority.RemoveEntity(guard);
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tank), harvester);
}

/// Snipers shoot 42 units far, twice as far as tanks.
TEST_F(UnitCombatTests, WhoIsShotAtAnswersUnlessItIsBusy) {
    struct Case {
        UnitStance Stance;
        bool IsMoving;
        bool Answers;
        /// It has found a building to shoot at.
        bool IsAtBuilding = false;
    };
    for (const Case& c : {Case{UnitStance::Aggressive, false, true},
                          {UnitStance::Aggressive, false, true, true},
                          {UnitStance::Aggressive, true, false},
                          {UnitStance::Hold, false, false},
                          {UnitStance::Standground, false, false}}) {
        const EntityKey victim = AddUnit(PlayerOwner, 300, 300, "Minigunner", Tough);
        Orders.Book.SetStance(victim, c.Stance);
        const auto plant =
            c.IsAtBuilding ? std::optional(AddBuilding(EnemyOwner, 290, 300, "PowerPlant")) : std::nullopt;
        Play(plant ? 1 : 0);
        ASSERT_EQ(Orders.Combat.GetTarget(victim), plant);
        const EntityKey sniper = AddUnit(EnemyOwner, 340, 300, "Sniper", Tough);
        if (c.IsMoving) {
            Send(CommandKind::Move, {victim}, {300, 0, 500});
        }
        Play(1);
        ASSERT_TRUE(IsHurt(victim));
        EXPECT_EQ(Orders.Combat.GetTarget(victim) == sniper, c.Answers);
        if (plant) {
            Authority.RemoveEntity(*plant);
        }
        for (const EntityKey& unit : {victim, sniper}) {
            Orders.Book.Forget(unit);
            Authority.RemoveEntity(unit);
        }
    }
}

TEST_F(UnitCombatTests, ABombIsAnsweredWhenItHasHit) {
    // On its way, it only heeds whom it can hit: up to 26 away.
    const EntityKey victim = AddUnit(PlayerOwner, 300, 300, "RocketSoldier", Tough);
    Send(CommandKind::AttackMove, {victim}, {300, 0, 500});
    const EntityKey bomber = AddUnit(EnemyOwner, 329, 300, "Bomber", Tough);
    Play(1);
    EXPECT_FALSE(IsHurt(victim)) << "it still falls";
    EXPECT_FALSE(Orders.Combat.GetTarget(victim));
    Play(1.5);
    EXPECT_TRUE(IsHurt(victim));
    EXPECT_EQ(Orders.Combat.GetTarget(victim), bomber);
}

TEST_F(UnitCombatTests, ArtilleryBacksOffFromWhoIsTooNear) {
    const EntityKey artillery = AddUnit(PlayerOwner, 300, 300, "Artillery", Tough);
    const EntityKey target = AddTarget(305);
    Play(1);
    EXPECT_FALSE(IsHurt(target));
    Play(4);
    EXPECT_TRUE(IsHurt(target));
    EXPECT_LT(At(artillery).X, 292);
}

TEST_F(UnitCombatTests, ArtilleryInACornerShootsWhomItReaches) {
    AddUnit(PlayerOwner, 4, 4, "Artillery", Tough);
    const EntityKey near = AddUnit(EnemyOwner, 9, 9, "Medic", Tough);
    Play(5);
    const EntityKey far = AddUnit(EnemyOwner, 34, 6, "Medic", Tough);
    Play(10);
    EXPECT_FALSE(IsHurt(near));
    EXPECT_TRUE(IsHurt(far));
}

TEST_F(UnitCombatTests, NobodyAttacksNeutralBuildingsUntold) {
    const EntityKey derrick = AddBuilding(0, 310, 300, "OilDerrick");
    const EntityKey tank = AddTank(PlayerOwner, 290);
    Play(3);
    EXPECT_FALSE(IsHurt(derrick));
    Obey(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, derrick});
    Play(3);
    EXPECT_TRUE(IsHurt(derrick));
}

TEST_F(UnitCombatTests, NobodyRunsAfterWhoIsFarAwayByNow) {
    const EntityKey tank = AddTank(PlayerOwner, 300);
    const EntityKey runner = AddTarget(326);
    Play(0.5);
    ASSERT_EQ(Orders.Combat.GetTarget(tank), runner);
    EntityState away = Entity(runner);
    away.Position.X += 110;
    ASSERT_TRUE(Authority.TryUpdateEntity(away));
    Play(5);
    EXPECT_FALSE(Orders.Combat.GetTarget(tank));
    EXPECT_LT(At(tank).X, 320);
}

TEST(FightShare, SpreadsAnArmyWhoseIdsLieApart) {
    constexpr std::uint32_t parts = 5;
    for (std::int64_t step = 1; step <= 8; ++step) {
        std::array<int, parts> counts{};
        for (std::int64_t unit = 0; unit < 20; ++unit) {
            for (std::uint32_t part = 0; part < parts; ++part) {
                counts[part] += FightShare{part, parts}.Has({{}, EntityKind::Unit, 100 + unit * step}, 1);
            }
        }
        EXPECT_EQ(std::accumulate(counts.begin(), counts.end(), 0), 20) << "everybody has one turn";
        EXPECT_LE(*std::ranges::max_element(counts), 7) << "every " << step << "th";
    }
}

TEST_F(UnitCombatTests, DecoysNeverFire) {
    AddUnit(PlayerOwner, 300, 300, "Decoy", Tough);
    const EntityKey target = AddTarget(310);
    Play(3);
    EXPECT_FALSE(IsHurt(target));
}

TEST_F(UnitCombatTests, DefencesFireAtTheNearestEnemy) {
    const EntityKey tower = AddBuilding(PlayerOwner, 300, 300, "GuardTower");
    Defences.emplace_back();
    Defences.back().Key = tower;
    Defences.back().IsBuilt = true;
    const EntityKey far = AddTarget(325);
    const EntityKey near = AddTarget(312);
    Play(1);
    EXPECT_EQ(Orders.Combat.GetTarget(tower), near);
    EXPECT_TRUE(IsHurt(near));
    EXPECT_FALSE(IsHurt(far));
}

struct RiverBetween : ::testing::Test, OrdersFixture {
    RiverBetween() : OrdersFixture(MapBlueprint(Ground())) {}

    /// Three cells of water across the map, with one bridge at its far end.
    static MapBlueprintParts Ground() {
        MapBlueprintParts parts = TestGrid::Open(96, 96);
        parts.Obstacles.push_back({ObstacleKind::River, "", 368, 300, 736, 24, 1, 0, true});
        return parts;
    }
};

TEST_F(RiverBetween, NobodyMarchesAroundTheRiverForAnEnemyBeyond) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 284, "MediumTank", 1e6);
    AddUnit(EnemyOwner, 100, 313, "Medic", 1e6);
    Play(30);
    EXPECT_LT(GroundDistance(At(tank), {100, 0, 284}), 20);
    // Ordered to, it does.
    const EntityKey far = AddUnit(EnemyOwner, 100, 340, "Medic", 1e6);
    Obey(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, far});
    Play(20);
    EXPECT_GT(At(tank).X, 300);
}

}  // namespace
}  // namespace Ordovan::Rules
