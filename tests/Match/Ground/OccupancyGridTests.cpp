/*
 * Draws small maps and checks what the grid makes of them: static obstacles, the cell under a
 * position, building reservations and wrecks. Map drawing is compared as rows of text, one
 * character a cell. The later tests change a live grid and watch its revision number, which must
 * move when a change takes effect and stand still when one is refused. Cells are 8 units wide, so
 * world numbers divide by 8 to give the cells in the expected rows.
 */
#include <gtest/gtest.h>
#include <limits>

#include "Base/Errors.h"
#include "Match/Ground/OccupancyGrid.h"
#include "Match/TestGrid.h"

namespace Ordovan::Match {
namespace {

/// One line a row: '#' where nothing walks, '~' where that is for water.
std::vector<std::string> Picture(const OccupancyGrid& grid) {
    std::vector<std::string> rows;
    for (int z = 0; z < grid.GridHeight(); ++z) {
        std::string& row = rows.emplace_back();
        for (int x = 0; x < grid.GridWidth(); ++x) {
            // Water is asked about only where nothing walks, so a bridged river cell draws as '.'
            // and not as '~'.
            row += grid.IsStaticWalkable({x, z}) ? '.' : grid.IsWaterBlocked({x, z}) ? '~' : '#';
        }
    }
    return rows;
}

TEST(OccupancyGrid, BridgesCrossRiversAndBasesClearTheirBanks) {
    // The river spans x 0 to 64 and z 8 to 24, which is rows 1 and 2. The bridge spans x 8 to 24
    // and opens columns 1 and 2. The base spans x 52 to 68 and z 4 to 20, and opens every water
    // cell it touches, even in part, hence columns 6 and 7. The last rock does not block, so cell
    // (0, 3) stays open.
    MapBlueprintParts parts = TestGrid::Open(8, 4);
    parts.Obstacles = {
        {ObstacleKind::River, "", 32, 16, 64, 16, 0, 8, true},
        {ObstacleKind::Bridge, "", 16, 16, 16, 32, 1, 8, false},
        {ObstacleKind::Rock, "", 60, 12, 8, 8, 5, 0, true},
        {ObstacleKind::Rock, "", 4, 28, 8, 8, 5, 0, false},
    };
    parts.BaseSites = {{1, {60, 0, 12}, 16}};
    // The river is not grown by its padding. The bridge ends on cell lines and spills nowhere; the base
    // clears the bank around its rock.
    EXPECT_EQ(Picture(TestGrid(parts).Grid), (std::vector<std::string>{
                                                 "........",
                                                 "~..~~~.#",
                                                 "~..~~~..",
                                                 "........",
                                             }));
}

TEST(OccupancyGrid, SolidObstaclesGrowByTheirPadding) {
    MapBlueprintParts parts = TestGrid::Open(6, 5);
    // Padding 2 widens x 16 to 24 into 14 to 26, which touches columns 1, 2 and 3; z goes the same
    // way. The rock at x = 400 lies wholly off the 48 unit map and must draw nothing.
    parts.Obstacles = {{ObstacleKind::Custom, "", 20, 20, 8, 8, 5, 2, true},
                       {ObstacleKind::Rock, "", 400, 20, 8, 8, 5, 2, true}};
    EXPECT_EQ(Picture(TestGrid(parts).Grid),
              (std::vector<std::string>{"......", ".###..", ".###..", ".###..", "......"}));
}

TEST(OccupancyGrid, RefusesToDrawWithoutEnd) {
    MapBlueprintParts parts = TestGrid::Open(1000, 1000);
    // Each rock covers the full million cells, so 17 of them ask for 17 million cell writes.
    parts.Obstacles.assign(17, {ObstacleKind::Rock, "", 4000, 4000, 8000, 8000, 5, 0, true});
    EXPECT_THROW(TestGrid{parts}, InvalidOperationError);
}

TEST(OccupancyGrid, FindsTheCellOfAPlace) {
    const TestGrid ground({"...", "..."});
    // NaN compares false with everything, so a check that only looks for values too small or too
    // large would let it through.
    const double outside = std::numeric_limits<double>::quiet_NaN();
    EXPECT_EQ(ground.Grid.WorldToCell({0, 0, 0}), (CellCoordinate{0, 0}));
    EXPECT_EQ(ground.Grid.WorldToCell({23.9, 0, 8}), (CellCoordinate{2, 1}));
    EXPECT_FALSE(ground.Grid.WorldToCell({24, 0, 0}));
    EXPECT_FALSE(ground.Grid.WorldToCell({0, 0, 16}));
    // Cutting -0.1 / 8 toward zero would give cell 0, so the sign has to be caught as well.
    EXPECT_FALSE(ground.Grid.WorldToCell({-0.1, 0, 0}));
    EXPECT_FALSE(ground.Grid.WorldToCell({outside, 0, 0}));
    EXPECT_EQ(ground.Grid.CellToWorld({2, 1}), (WorldPosition{20, 0, 12}));
    EXPECT_FALSE(ground.Grid.CellToWorld({3, 0}));
}

TEST(OccupancyGrid, ReservesWholeFootprintsOrNothing) {
    TestGrid ground({
        "......",
        "...*.#",
        "......",
    });
    OccupancyGrid& grid = ground.Grid;
    ASSERT_TRUE(grid.TryReserveFootprint({0, 0, 2, 2}, 7));
    grid.StageVehicleBlock({5, 2}, true);
    const std::int64_t revision = grid.Revision();

    // In order: a cell already held, even by the same owner; crystal; rock; a wreck; past the
    // right edge; past the left edge; no width. In the first five, one cell of the two is free.
    for (const CellRectangle& refused : {CellRectangle{1, 1, 2, 1},
                                         {2, 1, 2, 1},
                                         {4, 1, 2, 1},
                                         {4, 2, 2, 1},
                                         {5, 0, 2, 1},
                                         {-1, 0, 1, 1},
                                         {2, 0, 0, 1}}) {
        EXPECT_FALSE(grid.TryReserveFootprint(refused, 7)) << refused.X << ", " << refused.Z;
    }
    // A release must name cells that are all held by that owner: here two of the six are free, and
    // below the owner is wrong.
    EXPECT_FALSE(grid.TryReleaseFootprint({0, 0, 3, 2}, 7));
    EXPECT_FALSE(grid.TryReleaseFootprint({0, 0, 2, 2}, 8));
    EXPECT_EQ(grid.Revision(), revision);
    // Free half of a refused pair: nothing may stay reserved after a refusal.
    EXPECT_TRUE(grid.IsWalkable({2, 1}));
    EXPECT_TRUE(grid.IsWalkable({3, 1})) << "crystal only keeps buildings away";
    EXPECT_FALSE(grid.IsWalkable({1, 1}));
    EXPECT_EQ(grid.TryGetOccupant({1, 1}), 7);

    EXPECT_TRUE(grid.TryReleaseFootprint({0, 0, 2, 2}, 7));
    EXPECT_TRUE(grid.IsWalkable({1, 1}));
    EXPECT_EQ(grid.Revision(), revision + 1);
}

TEST(OccupancyGrid, WrecksStopOnlyVehiclesAndAreAnnouncedTogether) {
    TestGrid ground({"..."});
    OccupancyGrid& grid = ground.Grid;
    grid.CommitVehicleBlocks();
    EXPECT_FALSE(grid.StageVehicleBlock({0, 0}, false));
    // Wrecks on a cell are counted up to 255, and one more is refused rather than wrapping to zero
    // and opening the cell.
    for (int i = 0; i < 255; ++i) {
        ASSERT_TRUE(grid.StageVehicleBlock({0, 0}, true));
    }
    EXPECT_FALSE(grid.StageVehicleBlock({0, 0}, true));
    EXPECT_TRUE(grid.IsWalkableFor({0, 0}, false));
    EXPECT_FALSE(grid.IsWalkableFor({0, 0}, true));
    // Staged wrecks block vehicles at once, but the revision waits for the commit, which moves it
    // by one however many were staged.
    EXPECT_EQ(grid.Revision(), 1);
    grid.CommitVehicleBlocks();
    EXPECT_EQ(grid.Revision(), 2);
}

}  // namespace
}  // namespace Ordovan::Match
