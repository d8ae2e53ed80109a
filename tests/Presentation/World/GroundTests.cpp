// The ground before anything is drawn: its shape, its paint and its roads.

#include <gtest/gtest.h>

#include "Match/TestGrid.h"
#include "Presentation/World/Ground/ClearGround.h"
#include "Presentation/World/Ground/MapGroundPainter.h"
#include "Presentation/World/Ground/MapRoadNetwork.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

// Takes the parts by value, so a test can go on using its own copy after the terrain has been
// made.
MapTerrain Terrain(MapBlueprintParts parts) {
    return MapTerrain(std::make_shared<const MapBlueprint>(std::move(parts)));
}

// Takes a corner and a size, while an obstacle wants its middle: {0, 128, 320, 64} is centred at
// (160, 160). The last argument is false for bridges alone.
void AddBox(MapBlueprintParts& parts, ObstacleKind kind, std::string name, const Rectangle& area, double height) {
    parts.Obstacles.emplace_back(kind, std::move(name), area.X + area.Width / 2, area.Y + area.Height / 2, area.Width,
                                 area.Height, height, 0, kind != ObstacleKind::Bridge);
}

TEST(MapTerrain, WaterRunsOnBelowBridgesAndOutOfTheMap) {
    MapBlueprintParts parts = TestGrid::Open(40, 40);
    // The river covers z from 128 to 192. The bridge runs from 120 to 200 and so reaches 8 units
    // onto either bank.
    AddBox(parts, ObstacleKind::River, "River", {0, 128, 320, 64}, 0);
    AddBox(parts, ObstacleKind::Bridge, "Bridge", {144, 120, 32, 80}, 1.2);
    const MapTerrain terrain = Terrain(parts);
    // The distance is positive in water and negative on land. Under the bridge the ground still
    // lies below the water level, though IsWaterAt says no.
    EXPECT_GT(terrain.ShoreDistance(160, 160), 10);
    EXPECT_LT(terrain.HeightAt(160, 160), MapTerrain::WaterLevel);
    EXPECT_FALSE(terrain.IsWaterAt(160, 160)) << "units stand on the bridge";
    EXPECT_TRUE(terrain.IsWaterAt(60, 160));
    // The river's box begins at x = 0, so this point is 60 units outside the map.
    EXPECT_GT(terrain.ShoreDistance(-60, 160), 5);
    // Never on ground that units can reach.
    for (float x = 4; x < 320; x += 4) {
        EXPECT_EQ(terrain.HeightAt(x, 120), 0) << x;
        EXPECT_LT(terrain.ShoreDistance(x, 126), 0) << x;
    }
}

TEST(MapTerrain, NobodyTakesARiverForDryLandWhereTheyCannotCross) {
    for (const std::int32_t seed : {1, 3, 6, 18}) {
        const MapTerrain terrain(std::make_shared<const MapBlueprint>(Rules::MapGenerator::Generate("river", seed)));
        // Each column is searched from top to bottom for its point farthest from the shore. One
        // column without deep water would look like a ford.
        for (float x = 4; x < terrain.Width(); x += 4) {
            float deepest = 0;
            for (float z = 0; z < terrain.Height(); z += 2) {
                deepest = std::max(deepest, terrain.ShoreDistance(x, z));
            }
            EXPECT_GT(deepest, 4) << "in map " << seed << " at " << x;
        }
    }
}

TEST(MapTerrain, HillsRiseWithinTheirBox) {
    MapBlueprintParts parts = TestGrid::Open(20, 20);
    // The box spans x from 60 to 100 and z from 60 to 92, so (80, 76) is its middle and x = 50
    // lies 10 units outside.
    AddBox(parts, ObstacleKind::Rock, "RF_Hill_3_0", {60, 60, 40, 32}, 8);
    const MapTerrain terrain = Terrain(parts);
    EXPECT_GT(terrain.HeightAt(80, 76), 5);
    EXPECT_EQ(terrain.HeightAt(50, 76), 0);
    EXPECT_LT(terrain.ObstacleDistance(80, 76), 1);
}

TEST(DistanceToMarked, CountsStepsToTheNearest) {
    std::vector<bool> marked(15);
    marked[7] = true;  // the middle of 5 x 3
    const std::vector<float> distance = DistanceToMarked(marked, 5, 3);
    EXPECT_FLOAT_EQ(distance[7], 0);
    // Index 5 is the cell (0, 1), two straight steps from (2, 1). Index 0 is (0, 0), reached by
    // one diagonal step and one straight one: 1.4142 + 1, more than the 2.236 of a straight line.
    EXPECT_FLOAT_EQ(distance[5], 2);
    EXPECT_NEAR(distance[0], 2.4142f, 1e-3);
    // With nothing marked there is no nearest cell, and every distance is 0.
    EXPECT_EQ(DistanceToMarked(std::vector<bool>(6), 3, 2), std::vector<float>(6, 0.0f));
}

class MapGroundPainterTests : public ::testing::Test {
protected:
    // Ground coordinates begin at -10, so adding 10 gives the texel. Valid from -10 up to but not
    // including 90 on both axes.
    float At(GroundLayer layer, float x, float z) const {
        return painter.Weight(layer, static_cast<int>(x + 10), static_cast<int>(z + 10));
    }
    /// A texel a unit.
    MapGroundPainter painter{{-10, -10, 100, 100}, 100};
};

TEST_F(MapGroundPainterTests, MarksFadeOutAndTheStrongerStays) {
    painter.Disc(GroundLayer::Scorch, {40, 40}, 10, 0.8f, 0.5f);
    EXPECT_NEAR(At(GroundLayer::Scorch, 40, 40), 0.8f, 0.01f);
    EXPECT_EQ(At(GroundLayer::Scorch, 55, 40), 0);
    // The weaker disc neither adds to the stronger mark nor replaces it: the middle stays at 0.8.
    // At x = 53, 13 units out, only the second disc reaches, and there its 0.3 counts.
    painter.Disc(GroundLayer::Scorch, {40, 40}, 20, 0.3f, 0.1f);
    EXPECT_NEAR(At(GroundLayer::Scorch, 40, 40), 0.8f, 0.01f);
    EXPECT_NEAR(At(GroundLayer::Scorch, 53, 40), 0.3f, 0.01f);

    painter.Rect(GroundLayer::Dirt, {0, 0}, {20, 10}, 1, 4);
    EXPECT_GT(At(GroundLayer::Dirt, 10, 5), 0.75f);
    // 7 units beyond the edge at z = 10, which is farther than the soft border of 4.
    EXPECT_EQ(At(GroundLayer::Dirt, 10, 17), 0);
}

TEST_F(MapGroundPainterTests, RoadHasTwoWheelMarks) {
    painter.Road({{10, 40}, {70, 40}}, 14, 1);
    EXPECT_GT(At(GroundLayer::Dirt, 40, 43), 0.9f);
    // The texel at 43 covers 43 to 44 and the one at 36 covers 36 to 37, so both lie equally far
    // from the middle of the road at z = 40.
    EXPECT_GT(At(GroundLayer::Rut, 40, 43), 0.5f);
    EXPECT_GT(At(GroundLayer::Rut, 40, 36), 0.5f);
    EXPECT_EQ(At(GroundLayer::Rut, 40, 40), 0);
}

TEST_F(MapGroundPainterTests, RoadPetersOutWhereNoneGoesOn) {
    // The last argument lists the ends that fade out. Only (70, 40) is in it, so the road keeps
    // its full strength at its start.
    painter.Road({{10, 40}, {70, 40}}, 10, 1, {{70, 40}});
    EXPECT_GT(At(GroundLayer::Dirt, 12, 42), 0.9f);
    EXPECT_LT(At(GroundLayer::Dirt, 69, 42), 0.2f);
}

TEST_F(MapGroundPainterTests, BadMarksLeaveNoTrace) {
    const float never = std::numeric_limits<float>::quiet_NaN();
    // Taken with the same arguments as the picture at the end, so that a single changed texel
    // makes the two differ.
    const PaintedGround before = painter.Compose({}, 1).Finish();
    // In turn: a centre and a radius that are not numbers, a radius of zero, a disc far outside, a
    // rectangle whose corners are swapped in x, and a road of a single point.
    painter.Disc(GroundLayer::Dirt, {never, 40}, 10, 1, 0.5f);
    painter.Disc(GroundLayer::Dirt, {40, 40}, never, 1, 0.5f);
    painter.Disc(GroundLayer::Dirt, {40, 40}, 0, 1, 0.5f);
    painter.Disc(GroundLayer::Dirt, {4000, 40}, 10, 1, 0.5f);
    painter.Rect(GroundLayer::Dirt, {20, 20}, {10, 30}, 1, 1);
    painter.Road({{10, 10}}, 7, 1);
    EXPECT_EQ(painter.Compose({}, 1).Finish(), before);
}

TEST(LayRoads, JoinsBasesAroundWhatIsInTheWay) {
    MapBlueprintParts parts = TestGrid::Open(40, 20);
    parts.BaseSites = {BaseSite(1, {28, 0, 80}, 0), BaseSite(2, {292, 0, 80}, 0)};
    // A wall with a gap at its far end.
    AddBox(parts, ObstacleKind::Rock, "Wall", {96, 0, 16, 128}, 10);
    const MapTerrain terrain = Terrain(parts);
    const std::vector<RoadLine> roads = LayRoads(terrain, {{200, 140}});
    // Two bases and one further place make three roads.
    ASSERT_EQ(roads.size(), 3u);
    for (const RoadLine& road : roads) {
        for (const Vector2& point : road) {
            EXPECT_TRUE(terrain.IsOpen(point.x, point.y)) << point.x << ", " << point.y;
        }
    }
    // The first road leads from the first base to the middle of the map, which is 320 units wide.
    // The tolerance leaves room for half a cell of 8 units.
    EXPECT_NEAR(roads[0].front().x, 28, 4.1f);
    EXPECT_NEAR(roads[0].back().x, 160, 4.1f);
}

TEST(LayRoads, FindsNoneWhereThereIsNoWay) {
    MapBlueprintParts parts = TestGrid::Open(40, 20);
    parts.BaseSites = {BaseSite(1, {28, 0, 80}, 0)};
    // As deep as the map, so the base at x = 28 is cut off from the middle at x = 160.
    AddBox(parts, ObstacleKind::Rock, "Wall", {96, 0, 16, 160}, 10);
    EXPECT_TRUE(LayRoads(Terrain(parts), {}).empty());
}

TEST(ClearGround, KeepsWhatIsTakenFree) {
    MapBlueprintParts parts = TestGrid::Open(20, 20);
    parts.BaseSites = {BaseSite(1, {80, 0, 80}, 0)};
    AddBox(parts, ObstacleKind::Rock, "Rock", {0, 0, 16, 16}, 10);
    ClearGround ground(Terrain(parts));
    EXPECT_FALSE(ground.IsClear({8, 8}, 0));
    EXPECT_FALSE(ground.IsClear({80, 100}, 0)) << "beside the base";
    EXPECT_TRUE(ground.IsClear({130, 130}, 10));
    // A circle of 10 around x = 155 would reach to 165, and the map ends at 160.
    EXPECT_FALSE(ground.IsClear({155, 130}, 10)) << "over the edge";
    // The 3 counts to either side of the line: 2 units away the ground is taken, while a circle of
    // 1 that is 6 units away stays clear.
    ground.TakeLine({100, 130}, {159, 130}, 3);
    EXPECT_FALSE(ground.IsClear({130, 132}, 0));
    EXPECT_TRUE(ground.IsClear({130, 136}, 1));
}

}  // namespace
}  // namespace Ordovan::Presentation
