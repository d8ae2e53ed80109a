/*
 * Compares the stepwise segment probe with a plain geometric test of every cell, then pins its
 * cost and its edge cases. The hull is a square that keeps its axes, so sweeping it along a
 * segment equals testing the bare segment against cells grown by the radius. Both treat mere
 * contact with a blocked cell as a hit. The last test covers the distance at which a move counts
 * as finished.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <tuple>

#include "Base/RandomStream.h"
#include "Match/Ground/DirectMovement.h"
#include "Match/Ground/SegmentProbe.h"
#include "Match/TestGrid.h"

namespace Ordovan::Match {
namespace {

// Takes the probe by value, as stepping uses it up; the count stands for the cells looked at.
int StepsOf(SegmentProbe probe) {
    int steps = 0;
    for (; !probe.IsComplete(); ++steps) {
        probe.Step();
    }
    return steps;
}

/// Whether the segment meets the closed box: its ends are cut off at each side in turn.
bool Meets(WorldPosition a, WorldPosition b, double lowX, double highX, double lowZ, double highZ) {
    double low = 0;
    double high = 1;
    for (const auto& [start, end, from, to] : {std::tuple(a.X, b.X, lowX, highX), std::tuple(a.Z, b.Z, lowZ, highZ)}) {
        // A segment that does not move along this axis would divide by zero below; it is either
        // within the side limits throughout or never.
        if (start == end) {
            if (start < from || start > to) {
                return false;
            }
            continue;
        }
        // Shares of the way at which the two sides are crossed: from 0 to 10 against a box from 5
        // to 8 gives 0.5 and 0.8. Travelling backwards swaps them, hence the min and max.
        const double first = (from - start) / (end - start);
        const double second = (to - start) / (end - start);
        low = std::max(low, std::min(first, second));
        high = std::min(high, std::max(first, second));
    }
    return high >= low;
}

TEST(SegmentProbe, AgreesWithATestOfEveryCell) {
    RandomStream chance(7);
    std::vector<std::string> rows(24, std::string(24, '.'));
    for (int i = 0; i < 25; ++i) {
        const int row = chance.Inclusive(0, 23);
        const int column = chance.Inclusive(0, 23);
        rows[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)] = '#';
    }
    const TestGrid ground(rows);
    int clear = 0;
    for (int i = 0; i < 20000; ++i) {
        // Half units put many ends on cell lines and many lines through corners.
        const double fromX = chance.Inclusive(40, 343) / 2.0;
        const double fromZ = chance.Inclusive(40, 343) / 2.0;
        const double toX = chance.Inclusive(40, 343) / 2.0;
        const double toZ = chance.Inclusive(40, 343) / 2.0;
        const double radius = chance.Inclusive(0, 8) / 2.0;
        const WorldPosition from{fromX, 0, fromZ};
        const WorldPosition to{toX, 0, toZ};
        bool expected = true;
        for (int z = 0; z < 24; ++z) {
            for (int x = 0; x < 24; ++x) {
                expected = expected &&
                           (ground.Grid.IsWalkable({x, z}) ||
                            !Meets(from, to, x * 8 - radius, x * 8 + 8 + radius, z * 8 - radius, z * 8 + 8 + radius));
            }
        }
        clear += expected ? 1 : 0;
        ASSERT_EQ(CanTraverse(ground.Grid, from, to, {.Radius = radius}), expected)
            << fromX << ", " << fromZ << " to " << toX << ", " << toZ << " radius " << radius;
    }
    // Keeps the comparison meaningful: if nearly all lines were clear, or nearly all blocked, a
    // probe with one fixed answer would almost agree.
    EXPECT_GT(clear, 1000);
    EXPECT_LT(clear, 19000);
}

TEST(SegmentProbe, LooksOnlyAtCellsThatTheHullTouches) {
    const TestGrid ground(std::vector<std::string>(20, std::string(20, '.')));
    const WorldPosition center = TestGrid::At(10, 10);
    EXPECT_EQ(StepsOf({ground.Grid, center, center, {.Radius = 1}}), 1);
    // From 84, radius 8 reaches 76 to 92, which is 3 cells each way. From 80 it reaches 72 to 88,
    // both cell lines, and contact counts, so 4 each way.
    EXPECT_EQ(StepsOf({ground.Grid, center, center, {.Radius = 8}}), 9);
    EXPECT_EQ(StepsOf({ground.Grid, {80, 0, 80}, {80, 0, 80}, {.Radius = 8}}), 16);
    EXPECT_LT(StepsOf({ground.Grid, TestGrid::At(1, 1), TestGrid::At(18, 17), {.Radius = 1}}), 60);
}

TEST(SegmentProbe, KnowsTheMapEdgeAircraftAndWrecks) {
    TestGrid ground({"....", ".#..", "...."});
    const auto clear = [&](const WorldPosition& from, const WorldPosition& to, const Hull& hull) {
        return CanTraverse(ground.Grid, from, to, hull);
    };
    EXPECT_TRUE(clear({1, 0, 1}, {31, 0, 1}, {.Radius = 1}));
    // The hull may touch the edge, as above with 1 - 1 = 0, but 0.9 - 1 lies outside.
    EXPECT_FALSE(clear({0.9, 0, 1}, {31, 0, 1}, {.Radius = 1}));
    EXPECT_FALSE(clear(TestGrid::At(0, 1), TestGrid::At(3, 1), {}));
    EXPECT_TRUE(clear(TestGrid::At(0, 1), TestGrid::At(3, 1), {.IsAir = true}));
    // Aircraft ignore rock but not the map's end, which is x = 32 here.
    EXPECT_FALSE(clear(TestGrid::At(0, 1), {32, 0, 4}, {.IsAir = true}));
    EXPECT_FALSE(clear(TestGrid::At(0, 0), TestGrid::At(3, 0), {.Radius = 33}));

    ground.Grid.StageVehicleBlock({2, 0}, true);
    // The wreck is staged without a commit, yet it already stops vehicles.
    EXPECT_TRUE(clear(TestGrid::At(0, 0), TestGrid::At(3, 0), {}));
    EXPECT_FALSE(clear(TestGrid::At(0, 0), TestGrid::At(3, 0), {.IsVehicle = true}));
}

TEST(DirectMovement, ArrivesWithinTheTolerance) {
    // Height is ignored and a distance of exactly 2 still counts.
    EXPECT_TRUE(HasArrived({0, 9, 0}, {2, 0, 0}));
    EXPECT_FALSE(HasArrived({0, 0, 0}, {2.01, 0, 0}));
}

}  // namespace
}  // namespace Ordovan::Match
