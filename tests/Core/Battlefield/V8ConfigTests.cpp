/*
 * Pins the rounding and limits of the V8Config formulas with values on both sides of each step.
 */
#include <gtest/gtest.h>

#include "Core/Battlefield/V8Config.h"

namespace Ordovan::Core::V8Config {
namespace {

TEST(V8ConfigTests, SalvageRoundsHalvesToEvenWithinBounds) {
    const struct {
        double Cost;
        double Salvage;
        double Reclaim;
    } cases[] = {{1000, 250, 250}, {300, 100, 75}, {3000, 600, 750}, {1002, 250, 250}, {1006, 252, 252}};
    // Both are a quarter of the cost, with halves going to the even number: 1002 gives 250.5 and
    // so 250, 1006 gives 251.5 and so 252. Salvage alone is held between 100 and 600.
    for (const auto& [cost, salvage, reclaim] : cases) {
        EXPECT_EQ(SalvageReward({.Cost = cost}), salvage);
        EXPECT_EQ(ReclaimCost({.Cost = cost}), reclaim);
    }
}

TEST(V8ConfigTests, OnlyGroundVehiclesReverse) {
    EXPECT_TRUE(CanReverse(UnitDefinitions::Get("HeavyTank")));
    EXPECT_FALSE(CanReverse(UnitDefinitions::Get("Gunship")));
    EXPECT_FALSE(CanReverse(UnitDefinitions::Get("Medic")));
}

TEST(V8ConfigTests, TheLongerSideMakesAStructureLarge) {
    // Large begins above 15.9 and at 16 at the latest, on either side.
    EXPECT_EQ(SlotsFor(15.9, 8), 4);
    EXPECT_EQ(SlotsFor(8, 16), 6);
    EXPECT_EQ(HpFor(15.9, 8), 600);
    EXPECT_EQ(HpFor(8, 16), 900);
}

}  // namespace
}  // namespace Ordovan::Core::V8Config
