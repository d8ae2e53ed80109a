/*
 * Checks how unit types differ in turret, pitch limits and range bonus, and where a ballistic
 * shell lands. Each test takes a unit definition by its id and compares the answers with fixed
 * numbers. The table gives degrees, while the functions work in radians.
 */
#include <gtest/gtest.h>

#include "Base/Angles.h"
#include "Match/Steering/PossessionVehicleConfig.h"

namespace Ordovan::Match::PossessionVehicleConfig {
namespace {

TEST(PossessionVehicleConfigTests, EachHandlesInItsWay) {
    struct Expected {
        const char* Id;
        bool HasTurret;
        double LowestPitch;
        double HighestPitch;
        double RangeBonus;
    };
    const Expected table[] = {
        {"APC", false, -8, 20, 1.2},       {"AntiAir", true, -5, 70, 1.2},   {"Artillery", true, 0, 45, 1},
        {"Harvester", false, -8, 20, 1.2}, {"HeavyTank", true, -8, 20, 1.2}, {"Fighter", false, -75, 30, 1.2},
        {"Bomber", false, -75, 30, 1},     {"Gunship", false, -75, 30, 1.3}, {"Minigunner", false, -8, 20, 1},
    };
    for (const Expected& row : table) {
        SCOPED_TRACE(row.Id);
        const UnitDefinition& unit = UnitDefinitions::Get(row.Id);
        EXPECT_EQ(HasTurret(unit), row.HasTurret);
        EXPECT_DOUBLE_EQ(PitchLimitsOf(unit).Min, ToRadians(row.LowestPitch));
        EXPECT_DOUBLE_EQ(PitchLimitsOf(unit).Max, ToRadians(row.HighestPitch));
        EXPECT_EQ(RangeBonus(unit), row.RangeBonus);
    }
}

TEST(PossessionVehicleConfigTests, ElevationDecidesHowFarShellsFly) {
    const UnitDefinition& artillery = UnitDefinitions::Get("Artillery");
    // These values fit 40 * sin(2 * elevation): 15 degrees give 40 * 0.5 = 20. Above Artillery's
    // highest pitch of 45 the elevation counts as 45, so 80 degrees still give 40.
    EXPECT_DOUBLE_EQ(BallisticImpactDistance(artillery, ToRadians(45)), 40);
    EXPECT_DOUBLE_EQ(BallisticImpactDistance(artillery, ToRadians(80)), 40);
    EXPECT_NEAR(BallisticImpactDistance(artillery, ToRadians(15)), 20, 1e-9);
    EXPECT_EQ(BallisticImpactDistance(artillery, -0.2), 0);
    EXPECT_NEAR(BallisticElevationFor(artillery, 20), ToRadians(15), 1e-9);
    // Out of reach, so the answer is the elevation of the longest shot.
    EXPECT_DOUBLE_EQ(BallisticElevationFor(artillery, 80), ToRadians(45));
}

}  // namespace
}  // namespace Ordovan::Match::PossessionVehicleConfig
