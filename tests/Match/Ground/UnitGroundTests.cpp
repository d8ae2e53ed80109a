#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Match/TestGrid.h"

namespace Ordovan::Match {

TEST(UnitGround, WhoIsSentOntoARidgeOrIntoARiverStopsBesideThatPlaceOnThisSide) {
    std::vector<std::string> rows(44, std::string(44, '.'));
    for (std::size_t z = 4; z < 9; ++z) {
        rows[z] = std::string(44, '~');
    }
    for (std::size_t z = 12; z < 38; ++z) {
        rows[z].replace(20, 5, "#####");
    }
    const TestGrid drawn(rows);
    const UnitGround ground(drawn.Grid);
    struct Case {
        WorldPosition Place;
        WorldPosition From;
    };
    for (const Case& c : {Case{TestGrid::At(22, 20), TestGrid::At(22, 42)},
                          {TestGrid::At(22, 6), TestGrid::At(1, 10)},
                          {TestGrid::At(22, 6), TestGrid::At(43, 40)}}) {
        const WorldPosition shore = ground.OnThisSide(c.Place, c.From);
        EXPECT_LT(GroundDistance(shore, c.Place), 32) << c.From.X;
        EXPECT_GT(shore.Z, 9 * TestGrid::CellSize) << c.From.X;
        EXPECT_TRUE(drawn.Grid.IsWalkable(drawn.Grid.WorldToCell(shore).value()));
    }
}

TEST(UnitGround, WhoIsSentToABuildingComesToItsNearSide) {
    TestGrid drawn(TestGrid::Open(40, 40));
    const CellRectangle factory{18, 18, 5, 4};
    ASSERT_TRUE(drawn.Grid.TryReserveFootprint(factory, 1));
    const UnitGround ground(drawn.Grid);
    const WorldPosition middle = factory.Centre(TestGrid::CellSize);
    for (const WorldPosition& from : {TestGrid::At(20, 2), TestGrid::At(20, 37)}) {
        const WorldPosition place = ground.Sanitize(middle, {.IsVehicle = true}, from);
        EXPECT_LT(GroundDistance(place, from), GroundDistance(middle, from)) << from.Z;
    }
}

}  // namespace Ordovan::Match
