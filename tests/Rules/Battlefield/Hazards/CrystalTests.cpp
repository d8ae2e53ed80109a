// What crystal does to those who come near.

#include <gtest/gtest.h>

#include "Rules/Battlefield/BattlefieldFixture.h"
#include "Rules/Battlefield/Hazards/BlueCrystalRules.h"
#include "Rules/Battlefield/Hazards/ToxicCrystalRules.h"

namespace Ordovan::Rules {
namespace {

/// Crystal from cell (10, 10) on: three cells along x, with a rock before the first.
EconomyFixtureOptions WithCrystal() {
    EconomyFixtureOptions options;
    for (int x = 10; x < 13; ++x) {
        // Each cell holds 300, so harvesting 300 empties it at one go.
        options.Ground.ResourceFields.push_back({x, 10, 300, 300});
    }
    // Centred in the cell (9, 9), the diagonal neighbour of the first crystal.
    options.Ground.Obstacles = {{ObstacleKind::Rock, "", 76, 76, 7, 7, 1, 0, true}};
    return options;
}

class ToxicCrystalTests : public ::testing::Test, protected BattlefieldFixture {
protected:
    ToxicCrystalTests() : BattlefieldFixture(WithCrystal()) {
        // The tests stand in for the rest of the game: one flag answers for all units, and orders
        // are noted instead of carried out.
        Toxicity.IsIdle = [this](const EntityKey&) { return AllIdle; };
        Toxicity.Send = [this](const EntityKey& unit, const WorldPosition& place) { Sent.emplace_back(unit, place); };
    }

    ToxicCrystalRules Toxicity{Economy, Combat};
    bool AllIdle = true;
    std::vector<std::pair<EntityKey, WorldPosition>> Sent;
};

TEST_F(ToxicCrystalTests, InfantrySuffersOnCrystal) {
    const EntityKey soldier = AddUnit(PlayerOwner, 84, 84, "Minigunner");
    const EntityKey masked = AddUnit(PlayerOwner, 84, 84, "Flamethrower");
    const EntityKey tank = AddUnit(PlayerOwner, 84, 84, "HeavyTank");
    // z = 89 is 1 unit into the next row, which begins at 88, so the cell counts and not the
    // distance to the crystal.
    const EntityKey beside = AddUnit(PlayerOwner, 84, 89, "Minigunner");
    for (int i = 0; i < 4; ++i) {
        Toxicity.Tick(0.5);
    }
    // Four ticks of half a second cost 6 hit points, or 3 a second.
    EXPECT_EQ(HitPoints(soldier), 94);
    for (const EntityKey& spared : {masked, tank, beside}) {
        EXPECT_EQ(HitPoints(spared), 100);
    }
    EXPECT_TRUE(Sent.empty()) << "soldiers of humans wait for orders";
    // Empties the cell under the soldiers, and with the crystal gone the damage ends.
    Economy.TryHarvest({10, 10}, 300);
    Toxicity.Tick(0.5);
    EXPECT_EQ(HitPoints(soldier), 94);
}

TEST_F(ToxicCrystalTests, IdleSoldiersOfAComputerWalkOff) {
    const EntityKey soldier = AddUnit(EnemyOwner, 84, 84, "Minigunner");
    AllIdle = false;
    // A soldier who is busy is left alone, however long he stands on the crystal.
    for (int i = 0; i < 3; ++i) {
        Toxicity.Tick(0.5);
    }
    EXPECT_TRUE(Sent.empty());
    AllIdle = true;
    Toxicity.Tick(0.5);
    // Not onto the rock, which comes first.
    EXPECT_EQ(Sent, (std::vector{std::pair(soldier, TestGrid::At(9, 10))}));
    Toxicity.Tick(0.5);
    EXPECT_EQ(Sent.size(), 1) << "he is on his way";
    // One second after the first order he is still there and still idle, so he gets another.
    Toxicity.Tick(0.5);
    EXPECT_EQ(Sent.size(), 2);
}

class BlueCrystalTests : public ::testing::Test, protected BattlefieldFixture {
protected:
    BlueCrystalTests() : BattlefieldFixture(WithCrystal()) {}

    // Cells that have gone off drop out of the snapshot, so its size is the number that remain.
    int CellsLeft() const { return static_cast<int>(Economy.SnapshotResources()->size()); }
    // The tick takes no time step: when the next cell goes off depends on the clock, which must be
    // set first.
    void TickAt(double now) {
        Clock.Now = now;
        Blue.Tick();
    }

    BlueCrystalRules Blue{Economy, Combat};
};

TEST_F(BlueCrystalTests, AnExplosionSetsOffOneCellAfterTheOther) {
    // Cells with crystal are worth 2 and others 1; (13, 10) lies just past the last crystal.
    EXPECT_EQ(Blue.ValueOf({12, 10}), 2);
    EXPECT_EQ(Blue.ValueOf({13, 10}), 1);
    const EntityKey near = AddUnit(PlayerOwner, 84, 84, "HeavyTank", 1000);
    // 16.5 units from the middle of the crystal row, just beyond the reach of a blast, which ends
    // at 16 or a little more.
    const EntityKey far = AddUnit(PlayerOwner, 84, 100.5, "HeavyTank", 1000);

    // Bullets set nothing off even with a radius that covers the crystal. The cannon could, but
    // with a radius of 0 it hits only the cell beside it.
    Blue.OnExplosion(TestGrid::At(10, 10), DamageCause::Bullets, 5);
    Blue.OnExplosion(TestGrid::At(10, 9), DamageCause::Cannon, 0);
    TickAt(1);
    EXPECT_EQ(CellsLeft(), 3) << "bullets, and a miss";

    Blue.OnExplosion(TestGrid::At(10, 10), DamageCause::Cannon, 0);
    TickAt(1);
    EXPECT_EQ(CellsLeft(), 2);
    EXPECT_EQ(Blue.ValueOf({10, 10}), 1) << "whatever sprouts there";
    const double lost = 1000 - HitPoints(near);
    EXPECT_GT(lost, 0);
    EXPECT_EQ(HitPoints(far), 1000);
    // The neighbour follows a quarter of a second after the first cell: not yet at 1.2, but at
    // 1.25, and the third at 1.5.
    TickAt(1.2);
    EXPECT_EQ(CellsLeft(), 2);
    TickAt(1.25);
    EXPECT_EQ(CellsLeft(), 1);
    // The first blast is right on the tank. The second is one cell of 8 units away and does 1 -
    // 0.6 * 8 / 16 = 0.7 of the damage, which makes 1.7 times the first loss in all.
    EXPECT_NEAR(1000 - HitPoints(near), lost * (1 + 1 - 0.6 * 8 / 16), 1e-9) << "less from farther away";
    TickAt(1.5);
    EXPECT_EQ(CellsLeft(), 0);
}

TEST_F(BlueCrystalTests, ALargeExplosionReachesAllAtOnceButNotWhatIsHarvested) {
    Economy.TryHarvest({11, 10}, 300);
    // The farthest cell is 4 cells or 32 units away, within the radius of 44, so none has to wait
    // for its neighbour.
    Blue.OnExplosion(TestGrid::At(14, 10), DamageCause::Nuke, 44);
    TickAt(0);
    EXPECT_EQ(CellsLeft(), 0);
    // The harvested cell had nothing to set off, so unlike a cell that blew up it keeps its value.
    EXPECT_EQ(Blue.ValueOf({11, 10}), 2) << "it may grow back";
}

}  // namespace
}  // namespace Ordovan::Rules
