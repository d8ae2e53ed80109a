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
    EXPECT_EQ(GarrisonAt(view, {107, 0, 96}), &view.Garrisons->front());
    EXPECT_EQ(GarrisonAt(view, {107.1, 0, 100}), nullptr);
    EXPECT_EQ(GarrisonAt(view, {200, 0, 100}), nullptr);
    EXPECT_EQ(BridgeAt(view, {193, 0, 104}), &view.Bridges->front());
    EXPECT_EQ(BridgeAt(view, {300, 0, 100}), &view.Bridges->back());
    EXPECT_EQ(BridgeAt(view, {250, 0, 100}), nullptr);
}

}  // namespace
}  // namespace Ordovan::Input
