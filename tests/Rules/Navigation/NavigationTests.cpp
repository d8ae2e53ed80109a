/*
 * Asks the path finder for ways over small drawn maps and checks the answers, the work spent on
 * them and the limits on both. A request yields an id, ProcessWork spends a bounded number of
 * operations on whatever is pending, and the result can be taken once under that id. Ways that are
 * straight or impossible are settled without a search; the others share fields, which the metrics
 * count. The later tests load the finder with many requests or change the ground meanwhile, to
 * show that no asker is left waiting.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Match/Ground/DirectMovement.h"
#include "Match/TestGrid.h"
#include "Rules/Navigation/Navigation.h"

namespace Ordovan::Rules {
namespace {

/// Drawn ground and its path finder.
struct PathFixture : TestGrid {
    using TestGrid::TestGrid;

    std::int64_t Ask(const PathRequest& request) { return Paths.TryRequest(request).value(); }
    /// Works until the answer is there.
    NavigationResult Answer(std::int64_t id) {
        // The limit of 100 portions keeps a search that makes no progress from hanging the test.
        for (int slices = 0; slices < 100 && Paths.GetStatus(id) == NavigationStatus::Pending; ++slices) {
            Paths.ProcessWork(8192);
        }
        return Paths.TryTakeResult(id).value();
    }
    NavigationResult Find(const PathRequest& request) { return Answer(Ask(request)); }

    // The grid belongs to the base class and is therefore built before the path finder that refers
    // to it.
    Navigation Paths{Grid};
};

/// Two rooms without a door between them, each with a wall to walk around.
const std::vector<std::string> TwoRooms{
    ".....#.....",
    ".###.#.###.",
    ".....#.....",
};

TEST(Navigation, GoesStraightWhereItCan) {
    PathFixture ground(TwoRooms);
    const auto flight = ground.Find({TestGrid::At(0, 1), TestGrid::At(10, 1), {.IsAir = true}});
    EXPECT_EQ(flight.Status, NavigationStatus::Complete);
    // The flight crosses the wall in column 5, which only matters on the ground, so the goal is
    // its single waypoint.
    EXPECT_EQ(flight.Waypoints, std::vector{TestGrid::At(10, 1)});
    const auto walk = ground.Find({TestGrid::At(0, 0), TestGrid::At(4, 0)});
    EXPECT_EQ(walk.Waypoints, std::vector{TestGrid::At(4, 0)});
    EXPECT_EQ(ground.Paths.Metrics().FieldsBuilt, 0);
}

TEST(Navigation, WalksAroundWhatIsInTheWayByItsCorners) {
    PathFixture ground(TwoRooms);
    const WorldPosition from{12, 3, 4};
    const auto result = ground.Find({from, TestGrid::At(1, 2)});
    EXPECT_EQ(result.Status, NavigationStatus::Complete);
    EXPECT_EQ(result.OccupancyRevision, ground.Grid.Revision());
    // Cells are 8 wide, so the middle of cell (1, 2) is at 12 and 20. The way goes round the left
    // end of the wall through column 0. Waypoints between keep the height of the start, 3, and the
    // last one is the goal itself.
    EXPECT_EQ(result.Waypoints, (std::vector<WorldPosition>{{4, 3, 4}, {4, 3, 20}, {12, 0, 20}}));
}

TEST(Navigation, CutsCornersThatAreFree) {
    PathFixture ground({
        "..........",
        "..........",
        "....#.....",
        "....#.....",
        "....#.....",
        "....#.....",
    });
    const WorldPosition from = TestGrid::At(0, 5);
    const WorldPosition goal = TestGrid::At(9, 5);
    const auto result = ground.Find({from, goal, {.IsVehicle = true}});
    ASSERT_EQ(result.Status, NavigationStatus::Complete);
    // The wall stands in column 4 from row 2 down, so the way must climb over its upper end.
    // Following the cells one by one would give far more than three points.
    EXPECT_LE(result.Waypoints.size(), 3u);
    WorldPosition last = from;
    for (const WorldPosition& point : result.Waypoints) {
        // Each leg must be passable for the vehicle by itself, or a shortened way would cut
        // through the wall.
        EXPECT_TRUE(CanTraverse(ground.Grid, last, point, {.IsVehicle = true}));
        last = point;
    }
    EXPECT_EQ(last, goal);
}

TEST(Navigation, LeadsSlantwiseOverOpenGroundButThroughNoCorner) {
    // Two rocks that touch at a corner only.
    std::vector<std::string> rows(40, std::string(40, '.'));
    rows[20][19] = rows[19][20] = '#';
    PathFixture ground(rows);
    // Gives the length of the way as a multiple of the straight distance, after checking that its
    // legs are free and that it ends at the goal.
    const auto detour = [&](const WorldPosition& from, const WorldPosition& goal) {
        double length = 0;
        WorldPosition last = from;
        for (const WorldPosition& point : ground.Find({from, goal}).Waypoints) {
            EXPECT_TRUE(CanTraverse(ground.Grid, last, point, {}));
            length += GroundDistance(last, point);
            last = point;
        }
        EXPECT_EQ(last, goal);
        return length / GroundDistance(from, goal);
    };
    // The straight diagonal runs right through the point where the rocks touch, so a small detour
    // is needed even here.
    EXPECT_LT(detour(TestGrid::At(0, 0), TestGrid::At(39, 39)), 1.03);
    // These two cells meet at that very point. The way between them must go round a rock, which
    // more than doubles it.
    EXPECT_GT(detour(TestGrid::At(19, 19), TestGrid::At(20, 20)), 2);
}

TEST(Navigation, FindsNoWayOutOfAClosedRoom) {
    PathFixture ground(TwoRooms);
    const PathRequest across{TestGrid::At(0, 0), TestGrid::At(10, 2)};
    EXPECT_EQ(ground.Find(across).Status, NavigationStatus::NoPath);
    // Cell (2, 1) is part of the wall in the same room: a blocked goal has no way either.
    EXPECT_EQ(ground.Find({TestGrid::At(0, 0), TestGrid::At(2, 1)}).Status, NavigationStatus::NoPath);
    EXPECT_EQ(ground.Paths.Metrics().FieldsBuilt, 0) << "nobody searches for a way that cannot be";

    // Out of reach for the group, but not for this unit's own place.
    const auto result = ground.Find({TestGrid::At(1, 0), TestGrid::At(1, 2), {}, TestGrid::At(10, 2)});
    EXPECT_EQ(result.Status, NavigationStatus::Complete);
}

TEST(Navigation, KeepsWideHullsAndVehiclesOutOfNarrowWays) {
    PathFixture ground({
        "...#...",
        "...#...",
        ".......",
        "...#...",
        "...#...",
    });
    const auto status = [&](const Hull& hull) {
        return ground.Find({TestGrid::At(1, 1), TestGrid::At(5, 1), hull}).Status;
    };
    // The only door is one cell, 8 wide. A radius of 4 fills it completely, while 3.9 leaves 0.1
    // on each side.
    EXPECT_EQ(status({.Radius = 4}), NavigationStatus::NoPath) << "it would graze the walls";
    EXPECT_EQ(status({.Radius = 3.9}), NavigationStatus::Complete);
    ground.Grid.StageVehicleBlock({3, 2}, true);
    // Staged blocks are committed before asking. They close the door cell to vehicles only, so the
    // hull without that flag still gets through.
    ground.Grid.CommitVehicleBlocks();
    EXPECT_EQ(status({.IsVehicle = true}), NavigationStatus::NoPath);
    EXPECT_EQ(status({}), NavigationStatus::Complete);
}

TEST(Navigation, SharesOneSearchAmongAllWithTheSameGoal) {
    PathFixture ground(TwoRooms);
    const auto ask = [&](int column, double radius) {
        // The own places differ by column, but the last field names one goal for the whole group,
        // and that is what lets them share.
        return ground.Ask({TestGrid::At(column, 0), TestGrid::At(column, 2), {.Radius = radius}, TestGrid::At(2, 2)});
    };
    const std::vector ids{ask(1, 1), ask(2, 1), ask(3, 1), ask(3, 1.0000001)};
    for (const std::int64_t id : ids) {
        EXPECT_EQ(ground.Answer(id).Status, NavigationStatus::Complete);
    }
    // One field serves the three hulls of radius 1. The fourth is wider by a hair and gets its
    // own, since a field for a smaller hull could lead it where it does not fit.
    EXPECT_EQ(ground.Paths.Metrics().FieldsBuilt, 2);
}

TEST(Navigation, AnswersMoreGoalsThanItHasFieldsFor) {
    std::vector<std::string> rows(20, std::string(20, '.'));
    // The only gap is in column 0, so none of the 19 ways is straight and each goal needs a field
    // of its own.
    rows[10] = "." + std::string(19, '#');
    PathFixture ground(rows);
    std::vector<std::int64_t> ids;
    for (int column = 1; column < 20; ++column) {
        ids.push_back(ground.Ask({TestGrid::At(column, 9), TestGrid::At(column, 11)}));
    }
    // Even in the smallest portions nobody waits for ever.
    for (int operations = 0; operations < 30000; ++operations) {
        ground.Paths.ProcessWork(1);
    }
    for (const std::int64_t id : ids) {
        EXPECT_EQ(ground.Answer(id).Status, NavigationStatus::Complete);
    }
    // One field for each goal: none was thrown away half done and begun again.
    EXPECT_EQ(ground.Paths.Metrics().FieldsBuilt, 19);
}

TEST(Navigation, GivesUpOnEndlessWays) {
    std::vector<std::string> rows(96, std::string(96, '.'));
    for (std::size_t row = 1; row < rows.size(); row += 2) {
        // Every second row is a wall with one gap, at the right end in rows 1, 5, 9 and at the
        // left end in rows 3, 7, 11, so the way winds through the whole width each time.
        rows[row] = row % 4 == 1 ? std::string(95, '#') + "." : "." + std::string(95, '#');
    }
    PathFixture ground(rows);
    const WorldPosition start = TestGrid::At(0, 0);
    // 47 walls lie before row 94, which makes a way of about 4600 cells. Row 80 lies behind 40
    // walls, about 3900 cells away, and is still within the limit.
    EXPECT_EQ(ground.Find({start, TestGrid::At(48, 94)}).Status, NavigationStatus::PathLimit);
    const auto shorter = ground.Find({start, TestGrid::At(48, 80)});
    EXPECT_EQ(shorter.Status, NavigationStatus::Complete);
    // Two bends at each of the 40 walls.
    EXPECT_GE(shorter.Waypoints.size(), 80u);
}

TEST(Navigation, WhoeverSendsAnArmyToAndFroHoldsUpNobodyElse) {
    std::vector<std::string> rows(96, std::string(96, '.'));
    rows[48] = ".." + std::string(94, '#');
    PathFixture ground(rows);
    for (int i = 0; i < 400; ++i) {
        // Column and row together differ for each i, so the 400 goals are all different and no
        // search can be shared.
        ground.Ask({.From = TestGrid::At(20 + i % 70, 90), .Goal = TestGrid::At(20 + i % 70, i / 10), .Asker = 1});
    }
    // Asked last, yet answered within four slices: the work is divided among the askers and not
    // done in the order of the requests.
    const std::int64_t id = ground.Ask({.From = TestGrid::At(60, 90), .Goal = TestGrid::At(60, 5), .Asker = 2});
    EXPECT_LE(ground.Answer(id).LatencySlices, 4);
}

TEST(Navigation, NobodyHoldsUpASearchByBuildingAndTearingDown) {
    std::vector<std::string> rows(96, std::string(96, '.'));
    rows[48] = ".." + std::string(94, '#');
    PathFixture ground(rows);
    const std::int64_t id = ground.Ask({TestGrid::At(60, 90), TestGrid::At(60, 5)});
    // Beside the goal, on the way, and beside the start, at every step.
    const std::vector<CellRectangle> sites{{60, 7, 1, 1}, {0, 48, 1, 1}, {58, 90, 1, 1}};
    int steps = 0;
    while (ground.Paths.GetStatus(id) == NavigationStatus::Pending) {
        ASSERT_LT(++steps, 100);
        for (const CellRectangle& site : sites) {
            // A reservation fails where the site is already taken, and then it is released. Each
            // site thus changes in every round, and the grid's revision with it.
            if (!ground.Grid.TryReserveFootprint(site, 5)) {
                ground.Grid.TryReleaseFootprint(site, 5);
            }
        }
        ground.Paths.ProcessWork(2000);
    }
    const auto answer = ground.Paths.TryTakeResult(id).value();
    EXPECT_EQ(answer.Status, NavigationStatus::Complete);
    // The answer carries the revision it was worked out for, which is older than the present one
    // because the search did not start over at each change.
    EXPECT_LT(answer.OccupancyRevision, ground.Grid.Revision()) << "whoever goes there looks whether it is free";
}

TEST(Navigation, FollowsTheGround) {
    PathFixture ground(TwoRooms);
    const PathRequest around{TestGrid::At(1, 0), TestGrid::At(1, 2)};
    const WorldPosition left = TestGrid::At(0, 0);
    const WorldPosition right = TestGrid::At(4, 0);
    EXPECT_EQ(ground.Find(around).Waypoints.front(), left);

    // The left end of the wall, the nearer way round for column 1. The right end is cell (4, 1).
    const CellRectangle passage{0, 1, 1, 1};
    ASSERT_TRUE(ground.Grid.TryReserveFootprint(passage, 5));
    EXPECT_EQ(ground.Find(around).Waypoints.front(), right);
    ASSERT_TRUE(ground.Grid.TryReserveFootprint({4, 1, 1, 1}, 6));
    EXPECT_EQ(ground.Paths.AreJoined(around.From, around.Goal, {}), false);
    EXPECT_EQ(ground.Find(around).Status, NavigationStatus::NoPath);
    ASSERT_TRUE(ground.Grid.TryReleaseFootprint(passage, 5));
    // Another owner takes the same cell, so the ground is as closed as before although the grid
    // has changed twice.
    ASSERT_TRUE(ground.Grid.TryReserveFootprint(passage, 7));
    EXPECT_EQ(ground.Paths.AreJoined(around.From, around.Goal, {}), false) << "it is as it was";
    ASSERT_TRUE(ground.Grid.TryReleaseFootprint(passage, 7));
    EXPECT_EQ(ground.Paths.AreJoined(around.From, around.Goal, {}), true);
    EXPECT_EQ(ground.Find(around).Waypoints.front(), left);
}

TEST(Navigation, LeadsToTheBuildingThatShutsTheWay) {
    const std::vector<std::string> rows{
        "..........~..",  //
        "....WWWWW.~..",  //
        "....W...W.~..",  //
        ".W..W...W.~..",  //
        "....W...W.~..",  //
        "....WWWWW.~..",  //
        "..........~..",
    };
    PathFixture ground(rows);
    for (int z = 0; z < 7; ++z) {
        for (int x = 0; x < 13; ++x) {
            if (rows[static_cast<std::size_t>(z)][static_cast<std::size_t>(x)] == 'W') {
                // Each cell becomes a building with its own number, such as 305 for the cell at x
                // 4 and z 3.
                ASSERT_TRUE(ground.Grid.TryReserveFootprint({x, z, 1, 1}, 100 * z + x + 1));
            }
        }
    }
    const auto approach = [&](const WorldPosition& goal) {
        return ground.Find({.From = TestGrid::At(0, 3), .Goal = goal, .BreaksThrough = true});
    };
    const auto yard = approach(TestGrid::At(6, 3));
    EXPECT_EQ(yard.Status, NavigationStatus::Complete);
    // The building at (1, 3) stands on the straight line but can be walked around. The one at (4,
    // 3) belongs to the closed ring, so the way ends in the cell before it.
    EXPECT_EQ(yard.Waypoints.back(), TestGrid::At(3, 3)) << "not at what stands about outside";
    EXPECT_EQ(approach(TestGrid::At(12, 3)).Status, NavigationStatus::NoPath) << "nobody shoots a river down";

    // A single row leaves no room to walk around the building in cell 2.
    PathFixture corridor({"....."});
    ASSERT_TRUE(corridor.Grid.TryReserveFootprint({2, 0, 1, 1}, 5));
    const PathRequest fromItsEnd{.From = TestGrid::At(0, 0), .Goal = TestGrid::At(4, 0), .BreaksThrough = true};
    EXPECT_EQ(corridor.Find(fromItsEnd).Status, NavigationStatus::Complete);
}

TEST(Navigation, ThoseWhoBreakThroughDoNotWaitForEachOther) {
    // Behind a rock, and a wall from one side of the map to the other.
    std::vector<std::string> rows(20, std::string(20, '.'));
    rows[5] = "." + std::string(19, '#');
    PathFixture ground(rows);
    ASSERT_TRUE(ground.Grid.TryReserveFootprint({0, 10, 20, 1}, 5));
    std::vector<std::int64_t> ids;
    for (int column = 0; column < 20; ++column) {
        ids.push_back(
            ground.Ask({.From = TestGrid::At(column, 0), .Goal = TestGrid::At(column, 19), .BreaksThrough = true}));
    }
    for (const std::int64_t id : ids) {
        const auto answer = ground.Answer(id);
        ASSERT_EQ(answer.Status, NavigationStatus::Complete);
        // All of them stop in row 9, right before the wall of buildings, whichever column they
        // asked for.
        EXPECT_EQ(answer.Waypoints.back().Z, TestGrid::At(0, 9).Z);
    }
}

TEST(Navigation, BoundsWhatIsUnderWay) {
    PathFixture ground(TwoRooms);
    const PathRequest request{TestGrid::At(1, 0), TestGrid::At(1, 2)};
    std::vector<std::int64_t> ids;
    for (int i = 0; i < Navigation::MaxRequests; ++i) {
        ids.push_back(ground.Ask(request));
    }
    EXPECT_FALSE(ground.Paths.TryRequest(request));
    // Cancelling works once. The cancelled request keeps its place until its result is taken, and
    // after that its id is unknown.
    EXPECT_TRUE(ground.Paths.Cancel(ids[5]));
    EXPECT_FALSE(ground.Paths.Cancel(ids[5]));
    EXPECT_EQ(ground.Paths.GetStatus(ids[5]), NavigationStatus::Cancelled);
    EXPECT_FALSE(ground.Paths.TryRequest(request)) << "an answer counts until it is taken";
    EXPECT_EQ(ground.Paths.TryTakeResult(ids[5])->Status, NavigationStatus::Cancelled);
    EXPECT_EQ(ground.Paths.GetStatus(ids[5]), NavigationStatus::Unknown);
    EXPECT_TRUE(ground.Paths.TryRequest(request));

    EXPECT_EQ(ground.Paths.ProcessWork(0), 0);
    EXPECT_EQ(ground.Paths.ProcessWork(1), 1);
    // With so many requests pending there is work enough, so the whole portion is used up and
    // reported.
    EXPECT_EQ(ground.Paths.ProcessWork(100), 100);
    EXPECT_THROW(ground.Paths.ProcessWork(-1), ArgumentRangeError);
    EXPECT_THROW(ground.Paths.ProcessWork(65537), ArgumentRangeError);
}

TEST(Navigation, RefusesRequestsThatMakeNoSense) {
    PathFixture ground(TwoRooms);
    const WorldPosition here = TestGrid::At(0, 0);
    // Eleven columns of 8 end at 88, so this goal lies just past the edge. The next request has
    // good places of its own but a group goal outside.
    EXPECT_FALSE(ground.Paths.TryRequest({here, {88, 0, 4}}));
    EXPECT_FALSE(ground.Paths.TryRequest({here, here, {}, WorldPosition{-1, 0, 0}}));
    EXPECT_FALSE(ground.Paths.TryRequest({here, here, {.Radius = 33}}));
    TestGrid tooLarge(TestGrid::Open(513, 512));
    EXPECT_THROW(Navigation{tooLarge.Grid}, ArgumentError);
}

TEST(Navigation, TrappedUnitsDoNotHoldUpFreeOnes) {
    // 63 units in a closed yard want out, each to another place; one free unit has a wall to walk around.
    std::vector<std::string> rows(96, std::string(96, '.'));
    for (std::size_t i = 40; i < 56; ++i) {
        // Draws the four sides of the yard at once, which leaves 14 by 14 free cells inside, from
        // 41 to 54.
        rows[40][i] = rows[55][i] = rows[i][40] = rows[i][55] = '#';
    }
    PathFixture ground(rows);
    for (int i = 0; i < 63; ++i) {
        ground.Ask({TestGrid::At(41 + i % 14, 41 + i / 14), TestGrid::At(i, 95 - i / 2)});
    }
    const std::int64_t free = ground.Ask({TestGrid::At(30, 47), TestGrid::At(65, 47)});
    EXPECT_LE(ground.Answer(free).LatencySlices, 8);
    // The trapped units have their answers too, without costing a search: the single field was
    // built for the free one.
    EXPECT_EQ(ground.Paths.Metrics().Pending, 0);
    EXPECT_EQ(ground.Paths.Metrics().FieldsBuilt, 1);
}

}  // namespace
}  // namespace Ordovan::Rules
