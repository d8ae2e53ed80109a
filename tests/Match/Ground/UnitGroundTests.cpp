/*
 * Sends a vehicle to the middle of a reserved 5 by 4 cell building, once from each end of the map,
 * and expects a place nearer the sender, so the answer must depend on where it starts.
 */
#include <gtest/gtest.h>

#include "Match/Ground/UnitGround.h"
#include "Match/TestGrid.h"

namespace Ordovan::Match {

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
