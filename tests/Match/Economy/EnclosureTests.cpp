#include <gtest/gtest.h>

#include "Match/Economy/Enclosure.h"
#include "Match/TestGrid.h"

namespace Ordovan::Match {
namespace {

TEST(EnclosureTests, OnlyTheLastGapShutsABaseInWhoseTroopsNeedIt) {
    TestGrid ground({"#######.........",  //
                     "#.....#.........",  //
                     "#.....#.........",  //
                     "#...............",  //
                     "#.....#.........",  //
                     "#######........."});
    constexpr CellRectangle Factory{2, 1, 2, 2};
    ASSERT_TRUE(ground.Grid.TryReserveFootprint(Factory, 1));
    const auto shutsIn = [&](Name building, const CellRectangle& site) {
        return ShutsIn(ground.Grid, {{.Key = {}, .DefinitionId = building, .Footprint = Factory}}, {}, site);
    };
    constexpr CellRectangle Gap{6, 3, 1, 1};
    EXPECT_TRUE(shutsIn("Barracks", Gap));
    EXPECT_TRUE(shutsIn("Refinery", Gap)) << "harvesters come from there";
    EXPECT_TRUE(shutsIn("Barracks", {5, 2, 1, 3})) << "beside the gap";
    EXPECT_FALSE(shutsIn("Barracks", {5, 2, 1, 1}));
    EXPECT_FALSE(shutsIn("Barracks", {8, 3, 1, 1})) << "there is a way past it";
    EXPECT_FALSE(shutsIn("Airfield", Gap));
    EXPECT_FALSE(shutsIn("PowerPlant", Gap));
    EXPECT_TRUE(ShutsIn(ground.Grid, {}, {{1, 4}}, Gap));
    EXPECT_FALSE(ShutsIn(ground.Grid, {}, {{7, 3}}, Gap)) << "outside";
}

}  // namespace
}  // namespace Ordovan::Match
