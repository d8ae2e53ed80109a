/*
 * Checks the fixed map for three seeds: the same seed gives the same hash, and bases and crystal
 * keep to their places whatever the seed. Seeds 0 and 1 must still differ in their hash, and a
 * negative seed is refused.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Rules/Maps/SliceBlueprintFactory.h"

namespace Ordovan::Rules {

using namespace Match;
namespace {

TEST(SliceBlueprintFactoryTests, TheFixedMapKeepsItsPlan) {
    for (const int seed : {0, 1, 77}) {
        const MapBlueprint map = SliceBlueprintFactory::CreateTemperate(seed);
        EXPECT_EQ(map.BlueprintHash(), SliceBlueprintFactory::CreateTemperate(seed).BlueprintHash());
        ASSERT_EQ(map.BaseSites().size(), 2u);
        EXPECT_NEAR(map.BaseSites()[0].Position.X, 188.4991, 1e-4);
        EXPECT_NEAR(map.BaseSites()[1].Position.Z, 579.5009, 1e-4);

        const auto& crystal = map.ResourceFields();
        // The first four are two pairs set opposite each other on a grid of 96 by 96 cells: 23 +
        // 72 and 41 + 54 both make 95.
        for (const auto& [column, row] : {std::pair(23, 41), {37, 19}, {72, 54}, {58, 76}, {40, 48}, {56, 48}}) {
            EXPECT_TRUE(std::ranges::any_of(crystal, [&](const ResourceFieldCell& cell) {
                // Columns and rows apart are added up, so a cell at 30, 45 is 7 + 4 = 11 from 23,
                // 41 and still counts.
                return std::abs(cell.CellX - column) + std::abs(cell.CellZ - row) < 12;
            })) << column;
        }
        for (const ResourceFieldCell& cell : crystal) {
            // Cells are 8 units wide; the centre of column 23 is at 23.5 * 8 = 188.
            const WorldPosition place{(cell.CellX + 0.5) * 8, 0, (cell.CellZ + 0.5) * 8};
            for (const BaseSite& base : map.BaseSites()) {
                EXPECT_GT(GroundDistance(place, base.Position), 55);
            }
            for (const ObstacleGeometry& rock : map.Obstacles()) {
                EXPECT_GT(rock.DistanceTo(place), 0);
            }
        }
    }
    EXPECT_NE(SliceBlueprintFactory::CreateTemperate(0).BlueprintHash(),
              SliceBlueprintFactory::CreateTemperate(1).BlueprintHash());
    EXPECT_THROW(SliceBlueprintFactory::CreateTemperate(-1), ArgumentRangeError);
}

}  // namespace
}  // namespace Ordovan::Rules
