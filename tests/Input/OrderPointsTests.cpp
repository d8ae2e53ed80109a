#include <gtest/gtest.h>

#include "Input/OrderPoints.h"

namespace Ordovan::Input {
namespace {

using namespace Match;

TEST(OrderPointsTests, StructuresAreMetUpToTwoUnitsBesideThem) {
    ViewProjection view;
    view.Garrisons = Share<GarrisonStructureSnapshot>({{.Center = {100, 0, 100}, .SizeX = 10, .SizeZ = 4}});
    view.Bridges = Share<BridgeSnapshot>({{.Center = {200, 0, 100}, .SizeX = 10, .SizeZ = 4},
                                          {.Center = {300, 0, 100}, .SizeX = 10, .SizeZ = 4, .Destroyed = true}});
    EXPECT_TRUE(IsGarrisonPoint(view, {107, 0, 96}));
    EXPECT_FALSE(IsGarrisonPoint(view, {107.1, 0, 100}));
    EXPECT_FALSE(IsGarrisonPoint(view, {200, 0, 100}));
    EXPECT_EQ(BridgePointState(view, {193, 0, 104}), BridgeState::Intact);
    EXPECT_EQ(BridgePointState(view, {300, 0, 100}), BridgeState::Destroyed);
    EXPECT_EQ(BridgePointState(view, {250, 0, 100}), BridgeState::None);
}

}  // namespace
}  // namespace Ordovan::Input
