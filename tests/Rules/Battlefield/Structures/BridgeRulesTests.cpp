/*
 * Damages, destroys and repairs the one bridge over a river and checks what this means for
 * crossing, building and those standing on the deck. The rules change the same Grid that CanCross
 * reads, so each test sees the effect on movement directly. Hits are followed by a tick before
 * their results are checked. The last test looks at the geometry of a single bridge without any
 * rules.
 */
#include <gtest/gtest.h>

#include "Definitions/DamageDefinitions.h"
#include "Match/TestGrid.h"
#include "Rules/Battlefield/Structures/BridgeRules.h"
#include "Rules/Combat/CombatFixture.h"
#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {
namespace {

/// A river from edge to edge, and the only way over it. The deck lies as on generated maps: not on the lines of the
/// grid.
MapBlueprint RiverWithBridge() {
    MapBlueprintParts parts = TestGrid::Open(96, 96);
    // The deck covers x 233.76 to 257.76 and z 352 to 416. The tests below place their impacts and
    // units by these edges.
    parts.Obstacles = {{ObstacleKind::River, "", 384, 384, 768, 24, 0, 0, true},
                       {ObstacleKind::Bridge, "", 245.76, 384, 24, 64, 1.2, 0, false}};
    return MapBlueprint(std::move(parts));
}

class BridgeRulesTests : public ::testing::Test, protected CombatFixture {
protected:
    static constexpr WorldPosition Middle{245.76, 0, 384};

    bool CanCross() const {
        // Built anew on each call, so that it sees the grid as it is now. Both cells are in column
        // 30, which runs under the deck, one on either side of the river; an index is x + z * 96.
        const WalkableAreas areas(Grid, {{.Radius = 1}});
        return areas.AreJoined(30 + 10 * 96, 30 + 80 * 96);
    }
    void Destroy() {
        // Exactly the hit points of a whole bridge.
        Only().TakeHit(2500);
        Rules.Tick();
    }
    Bridge& Only() { return *Rules.Find(Middle, 0); }

    OccupancyGrid Grid{std::make_shared<const MapBlueprint>(RiverWithBridge())};
    BridgeRules Rules{Authority, Grid, Combat};
};

TEST_F(BridgeRulesTests, ExplosionsWearTheBridgeDownAndNobodyGetsAcrossUntilItIsRebuilt) {
    // The deck ends at x 257.76. The bullets' radius of 10 reaches it, and their damage would be
    // far more than enough, so it is the weapon that makes them harmless. The shell at 262 misses
    // by 4.24, while the one at 259 below, 1.24 off, still counts.
    Rules.OnImpact({260, 0, 384}, WeaponType::Bullets, 10, 100000);
    Rules.OnImpact({262, 0, 384}, WeaponType::Cannon, 0, 100000);
    Rules.Tick();
    EXPECT_EQ(Rules.Snapshot().front().HitPoints, 2500) << "bullets do nothing, and a shell went into the water";

    Rules.OnImpact({259, 0, 384}, WeaponType::Cannon, 0, 1000);
    Rules.Tick();
    const double hit = 0.5 * DamageDefinitions::CalculateDamage(1000, WeaponType::Cannon, ArmorType::Building);
    EXPECT_EQ(Rules.Snapshot().front().HitPoints, 2500 - hit);
    EXPECT_TRUE(CanCross());

    Destroy();
    EXPECT_TRUE(Rules.Snapshot().front().Destroyed);
    EXPECT_FALSE(CanCross());

    const EntityKey engineer = AddUnit(EnemyOwner, Middle.X + 9, 344, "Engineer");
    EXPECT_TRUE(Rules.TryRepair(engineer, Only()));
    EXPECT_FALSE(Exists(engineer));
    // Any side's engineer will do; he is used up, and the bridge returns with half of its 2500 hit
    // points.
    EXPECT_EQ(Rules.Snapshot().front().HitPoints, 1250);
    EXPECT_TRUE(CanCross());
}

TEST_F(BridgeRulesTests, WhoeverStandsOnItFallsButAircraft) {
    const EntityKey tank = AddUnit(PlayerOwner, 250, 390);
    // The deck ends at z 416. Someone 0.4 beyond still falls with it, someone 0.6 beyond does not.
    const EntityKey atTheEdge = AddUnit(EnemyOwner, 250, 416.4, "Minigunner");
    const EntityKey ashore = AddUnit(EnemyOwner, 250, 416.6, "Minigunner");
    const EntityKey gunship = AddUnit(PlayerOwner, 245, 384, "Gunship");
    Destroy();
    EXPECT_FALSE(Exists(tank));
    EXPECT_FALSE(Exists(atTheEdge));
    EXPECT_TRUE(Exists(ashore));
    EXPECT_TRUE(Exists(gunship));
}

TEST_F(BridgeRulesTests, OnlyAnEngineerNearbyRepairsAndOnlyWhatIsDown) {
    // This engineer is 18 from the end of the deck at z 352, the one at 333 is 19 away and too
    // far. A refused attempt does not use him up, so he can repair it at the end.
    const EntityKey engineer = AddUnit(PlayerOwner, Middle.X, 334, "Engineer");
    EXPECT_FALSE(Rules.TryRepair(engineer, Only()));
    Destroy();
    const EntityKey tooFar = AddUnit(PlayerOwner, Middle.X, 333, "Engineer");
    const EntityKey soldier = AddUnit(PlayerOwner, Middle.X, 340, "Minigunner");
    EXPECT_FALSE(Rules.TryRepair(tooFar, Only()));
    EXPECT_FALSE(Rules.TryRepair(soldier, Only()));
    EXPECT_TRUE(Rules.TryRepair(engineer, Only()));
}

TEST_F(BridgeRulesTests, NobodyBuildsOnIt) {
    // This cell is on the deck over the river, the last one below is on the shore.
    EXPECT_TRUE(Grid.IsWalkable({30, 47}));
    EXPECT_FALSE(Grid.IsFootprintFree({30, 47, 1, 1}));
    EXPECT_TRUE(Grid.IsFootprintFree({30, 60, 1, 1}));
}

TEST(BridgeTests, OneStepsOntoItAtBothEndsAndAimsAtItsNearestPoint) {
    MapBlueprintParts parts = TestGrid::Open(96, 96);
    parts.Obstacles = {{ObstacleKind::Bridge, "", 100, 200, 40, 12, 1.2, 0, false}};
    TestGrid ground(std::move(parts));
    const Bridge bridge(0, ground.Grid);
    // The deck is longer along x and ends at 80 and 120. The anchors lie 8 beyond these ends, on
    // its middle line.
    EXPECT_EQ(bridge.Describe().Anchors, (std::vector<WorldPosition>{{72, 0, 200}, {128, 0, 200}}));
    EXPECT_EQ(bridge.NearestAnchor({110, 0, 150}), (WorldPosition{128, 0, 200}));
    // The aim point keeps the z of 199, stays 1 inside the end at 120 and lies at the deck's
    // height of 1.2.
    EXPECT_EQ(bridge.AimPointFrom({300, 0, 199}), (WorldPosition{119, 1.2, 199}));
}

}  // namespace
}  // namespace Ordovan::Rules
