/*
 * Checks that a mine stays when an ally stands on it and is gone after the first tick with an
 * enemy there. Cell 12 reaches from 96 to 104 on both axes, so units at 100 are on it.
 */
#include <gtest/gtest.h>

#include "Rules/Battlefield/Hazards/MineRules.h"
#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

struct MineRulesTests : ::testing::Test, EconomyFixture {
    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
    MineRules Mines{Buildings, Combat};
};

TEST_F(MineRulesTests, GoOffUnderEnemies) {
    const EntityKey mine = Grant(PlayerOwner, "Mine", {12, 12});
    AddUnit(AllyOwner, 100, 100);
    Mines.Tick();
    EXPECT_TRUE(Exists(mine));
    AddUnit(EnemyOwner, 100, 100);
    Mines.Tick();
    EXPECT_FALSE(Exists(mine));
}

}  // namespace
}  // namespace Ordovan::Rules
