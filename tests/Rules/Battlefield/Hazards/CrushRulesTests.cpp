/*
 * Checks whom a vehicle crushes as it drives: its kind, the side of the victim, the distance and
 * the way covered all count. The rules compare where a vehicle is from one tick to the next, so
 * Drive moves it and ticks twice, and a vehicle that has not moved does no harm.
 */
#include <gtest/gtest.h>

#include "Match/TestGrid.h"
#include "Rules/Battlefield/Hazards/CrushRules.h"
#include "Rules/Combat/CombatFixture.h"

namespace Ordovan::Rules {
namespace {

/// An empty house stands at (300, 300).
MapBlueprint Village() {
    MapBlueprintParts parts = TestGrid::Open(96, 96);
    // The obstacle kind says nothing of the house's role; the name carries it.
    const std::string name = MapFeatureLayout::LandmarkName({.Role = LandmarkRole::CivilianBuilding}, 0);
    parts.Obstacles = {ObstacleGeometry(ObstacleKind::Custom, name, 300, 300, 10, 10, 8, 2, true)};
    return MapBlueprint(std::move(parts));
}

class CrushRulesTests : public ::testing::Test, protected CombatFixture {
protected:
    /// Where the vehicle is when the rules look for the first time, and then the second.
    void Drive(const EntityKey& vehicle, double fromX, double toX, double z) {
        // The first tick only notes the starting place, and the second sees the movement.
        MoveTo(vehicle, fromX, z);
        Crushing.Tick();
        MoveTo(vehicle, toX, z);
        Crushing.Tick();
    }

    // The order matters: the garrisons are built from the map, and the crushing rules from the
    // garrisons.
    MapBlueprint Map = Village();
    GarrisonRules Garrisons{Authority, Map};
    CrushRules Crushing{Authority, Combat, Garrisons};
};

TEST_F(CrushRulesTests, AMovingTankCrushesEnemyInfantryUnderIt) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "HeavyTank");
    // 3.5 units from where the tank ends up is within its reach, and the 3.6 of the next soldier
    // is not.
    const EntityKey below = AddUnit(EnemyOwner, 103.5, 100, "Minigunner");
    const EntityKey beside = AddUnit(EnemyOwner, 103.6, 100, "Minigunner");
    const EntityKey vehicle = AddUnit(EnemyOwner, 100, 101, "Humvee");
    const EntityKey ally = AddUnit(AllyOwner, 100, 101, "Minigunner");
    const EntityKey neutral = AddUnit(0, 100, 101, "Minigunner");
    Crushing.Tick();
    Crushing.Tick();
    EXPECT_TRUE(Exists(below)) << "it stands still";

    Drive(tank, 99, 100, 100);
    EXPECT_FALSE(Exists(below));
    for (const EntityKey& spared : {beside, vehicle, ally, neutral}) {
        EXPECT_TRUE(Exists(spared));
    }
    // It ends only 0.4 units from the soldier, so distance is not what saves them.
    Drive(AddUnit(PlayerOwner, 100, 100, "Humvee"), 103, 104, 100);
    EXPECT_TRUE(Exists(beside)) << "a light vehicle";
}

TEST_F(CrushRulesTests, CreepingAddsUp) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
    const EntityKey soldier = AddUnit(EnemyOwner, 102, 100, "Minigunner");
    // A step of 0.03 is too short to count as movement. The next one is just as short, but
    // together they make 0.06, so the rules must keep the old starting place until enough has been
    // covered.
    Drive(tank, 100, 100.03, 100);
    EXPECT_TRUE(Exists(soldier));
    MoveTo(tank, 100.06, 100);
    Crushing.Tick();
    EXPECT_FALSE(Exists(soldier));
}

TEST_F(CrushRulesTests, WallsProtectThoseInside) {
    GarrisonStructure& house = *Garrisons.Find({300, 0, 300}, 0);
    // An engineer has to repair the empty house before anyone can enter it.
    ASSERT_TRUE(Garrisons.TryRepair(AddUnit(EnemyOwner, 300, 290, "Engineer"), house));
    const EntityKey soldier = AddUnit(EnemyOwner, 300, 290, "Minigunner");
    ASSERT_TRUE(Garrisons.TryEnter(soldier, house));
    const WorldPosition inside = Entity(soldier).Position;
    // The vehicle stops 1 unit from the soldier, near enough to crush anyone in the open.
    Drive(AddUnit(PlayerOwner, 300, 290, "APC"), inside.X - 2, inside.X - 1, inside.Z);
    EXPECT_TRUE(Exists(soldier));
}

}  // namespace
}  // namespace Ordovan::Rules
