/*
 * Checks first where control points are planned on a map, then how they are captured and what they
 * give. The layout tests pass a blueprint and a test for clear cells to the planner and compare
 * footprints. The rules tests add a single point, place units around it and count ticks of half a
 * second. Whoever is within reach decides its progress and owner, and the owner decides who gets
 * its sight, credits or healing.
 */
#include <gtest/gtest.h>

#include "Rules/Battlefield/Structures/ControlPointRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

using enum ControlPointKind;

std::vector<ControlPointPlacement> PlanOn(
    MapBlueprintParts parts, const std::function<bool(CellCoordinate)>& isClear = [](auto) { return true; }) {
    return ControlPointLayout::Plan(MapBlueprint(std::move(parts)), isClear);
}

ControlPointPlacement At(ControlPointKind kind, int x, int z) {
    return {kind, {x, z, 2, 2}};
}

MapBlueprintParts DuelGround() {
    MapBlueprintParts parts = OpenGround();
    // Both bases are 264 from the middle at 384, so a fair plan can be checked by symmetry.
    parts.BaseSites = {{1, {120, 0, 384}, 0}, {2, {648, 0, 384}, 0}};
    return parts;
}

TEST(ControlPointLayoutTests, BothSidesHaveTheSameWay) {
    // On 96 cells a footprint 2 wide at cell c has its mirror image at 94 - c. The tower at 47 is
    // its own image; the depots at 61 and 33, and at 73 and 21, add up to 94, and so do the
    // hospitals.
    EXPECT_EQ(PlanOn(DuelGround()), (std::vector{At(RadioTower, 47, 47), At(FuelDepot, 61, 73), At(FuelDepot, 33, 21),
                                                 At(FieldHospital, 61, 20), At(FieldHospital, 33, 74)}));

    MapBlueprintParts river = DuelGround();
    river.Obstacles = {{ObstacleKind::River, "", 384, 384, 768, 24, 0, 0, true}};
    const auto towers = PlanOn(river);
    // The river brings a second tower, six points instead of five, and the two at 52 and 42 are
    // again mirror images.
    ASSERT_EQ(towers.size(), 6);
    EXPECT_EQ(towers[0], At(RadioTower, 52, 47));
    EXPECT_EQ(towers[1], At(RadioTower, 42, 47));
}

TEST(ControlPointLayoutTests, WhatIsInTheWayIsAvoided) {
    // Two footprints are equally near, one beside and one below: the one with the lower z comes first.
    const auto plan = PlanOn(DuelGround(), [](CellCoordinate cell) { return cell != CellCoordinate{47, 47}; });
    EXPECT_EQ(plan.front(), At(RadioTower, 49, 47));
    // When no cell is clear the plan is empty, rather than holding a point that does not fit.
    EXPECT_TRUE(PlanOn(DuelGround(), [](auto) { return false; }).empty());
    EXPECT_TRUE(PlanOn(TestGrid::Open(7, 96)).empty());
}

class ControlPointRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    /// At (104, 104).
    void Add(ControlPointKind kind) { ASSERT_TRUE(Points.TryAdd(At(kind, 12, 12))); }
    void Tick(int times) {
        for (int i = 0; i < times; ++i) {
            Points.Tick(0.5);
        }
    }
    ControlPointSnapshot Point() const { return Points.Snapshot().front(); }
    void Leave(const EntityKey& unit) { Authority.RemoveEntity(unit); }

    // Garrisons are built from the map and Points from the garrisons, so this order has to stay.
    MapBlueprint Map{OpenGround()};
    GarrisonRules Garrisons{Authority, Map};
    ControlPointRules Points{Economy, Garrisons};
};

TEST_F(ControlPointRulesTests, WhoeverIsAloneThereCapturesIt) {
    Add(RadioTower);
    EXPECT_FALSE(Grid.IsWalkable({12, 12}));
    // The point's middle is at 104, so this unit is 14.1 away, and the one at 117.9 further down,
    // 13.9 away, is in reach.
    AddUnit(PlayerOwner, 118.1, 104, "Minigunner");
    AddUnit(PlayerOwner, 110, 104, "Harvester");
    AddUnit(PlayerOwner, 110, 104, "Gunship");
    Tick(20);
    EXPECT_EQ(Point().Progress, 0) << "too far away, a harvester, and an aircraft";

    AddUnit(AllyOwner, 117.9, 104);
    // A single unit needs 20 ticks, ten seconds. The point gives sight only once it is captured.
    Tick(19);
    EXPECT_EQ(Point().OwnerTeam, 0);
    EXPECT_TRUE(Points.VisionSources().empty());
    Tick(1);
    EXPECT_EQ(Point().OwnerTeam, 1);
    // The whole team holds the point, but the owner is the player whose unit captured it.
    EXPECT_EQ(Point().Owner, AllyOwner);
    ASSERT_EQ(Points.VisionSources().size(), 1);
    EXPECT_EQ(Points.VisionSources().front().Team, 1);
}

TEST_F(ControlPointRulesTests, ThreeCaptureFaster) {
    Add(FuelDepot);
    for (int i = 0; i < 3; ++i) {
        AddUnit(PlayerOwner, 112, 104);
    }
    // Three units are done after 16 ticks instead of 20.
    Tick(15);
    EXPECT_EQ(Point().OwnerTeam, 0);
    Tick(1);
    EXPECT_EQ(Point().OwnerTeam, 1);
}

TEST_F(ControlPointRulesTests, EnemiesHinderDrainAndTakeIt) {
    Add(RadioTower);
    const EntityKey tank = AddUnit(PlayerOwner, 112, 104);
    Tick(12);
    const EntityKey enemy = AddUnit(EnemyOwner, 100, 104);
    Tick(5);
    EXPECT_TRUE(Point().Contested);
    // Twelve of 20 ticks make 0.6, and the five with both sides there change nothing.
    EXPECT_NEAR(Point().Progress, 0.6, 1e-9);

    Leave(tank);
    // The enemy first has to undo the 0.6 in twelve ticks and then needs the full 20 for itself.
    Tick(12);
    EXPECT_EQ(Point().Progress, 0);
    Tick(20);
    EXPECT_EQ(Point().OwnerTeam, 2);

    Leave(enemy);
    Tick(1);
    EXPECT_EQ(Point().OwnerTeam, 2) << "it stays theirs when nobody is there";
    AddUnit(PlayerOwner, 112, 104);
    Tick(19);
    EXPECT_EQ(Point().OwnerTeam, 2);
    Tick(1);
    // Draining a captured point takes 20 ticks as well and leaves it without an owner; it does not
    // pass straight to the other team.
    EXPECT_EQ(Point().OwnerTeam, 0);
}

TEST_F(ControlPointRulesTests, AFuelDepotPaysWhoeverCapturedIt) {
    Add(FuelDepot);
    AddUnit(AllyOwner, 112, 104);
    Tick(20);
    // A teammate joins after the capture, which gives them no share: 50 credits in ten seconds all
    // go to the ally.
    AddUnit(PlayerOwner, 112, 108);
    const double before = Economy.GetCredits(AllyOwner);
    Tick(20);
    EXPECT_EQ(Economy.GetCredits(AllyOwner) - before, 50);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000);
}

TEST_F(ControlPointRulesTests, AFieldHospitalHealsItsInfantry) {
    Add(FieldHospital);
    const auto hurt = [&](std::int64_t owner, Name type) {
        // At 15 from the middle they are out of capture reach, so the enemy does not contest the
        // point, yet near enough to be healed.
        const EntityKey unit = AddUnit(owner, 104, 119, type);
        SetHitPoints(unit, 95);
        return unit;
    };
    AddUnit(PlayerOwner, 112, 104);
    Tick(20);
    const EntityKey soldier = hurt(AllyOwner, "Minigunner");
    const EntityKey tank = hurt(PlayerOwner, "HeavyTank");
    const EntityKey enemy = hurt(EnemyOwner, "Minigunner");
    Tick(1);
    EXPECT_EQ(Entity(soldier).HitPoints, 98);
    Tick(1);
    // A tick heals 3, and the second one stops at 100 instead of 101.
    EXPECT_EQ(Entity(soldier).HitPoints, 100);
    EXPECT_EQ(Entity(tank).HitPoints, 95);
    EXPECT_EQ(Entity(enemy).HitPoints, 95);
}

}  // namespace
}  // namespace Ordovan::Rules
