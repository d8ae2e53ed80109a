/*
 * Checks the ring around the map on which the clouds drift, and then the drifting itself. The
 * first test turns lengths along the ring into points. The others let time pass through After,
 * which collects the clouds' triangles and reduces them to one middle for each billow, so that
 * positions can be compared from one moment to the next.
 */
#include <gtest/gtest.h>

#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/Sky/SkyClouds.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

constexpr Vector2 Map(100, 50);

TEST(SkyCloudsTests, TheRingLeadsAroundTheMapAndCloses) {
    // The margin of 10 widens the map to 120 x 70, and 2 * (120 + 70) = 380.
    EXPECT_EQ(SkyClouds::Perimeter(Map, 10), 380);
    // The ring starts at the corner (-10, -10) and follows x first. A full round of 380 ends where
    // it began, and -10 counts backwards from there.
    const std::pair<float, Vector2> places[] = {{0, {-10, -10}},  {120, {110, -10}}, {130, {110, 0}},
                                                {190, {110, 60}}, {200, {100, 60}},  {310, {-10, 60}},
                                                {370, {-10, 0}},  {380, {-10, -10}}, {-10, {-10, 0}}};
    for (const auto& [along, place] : places) {
        EXPECT_EQ(SkyClouds::RectPoint(along, Map, 10), place) << along;
    }
}

class DriftingCloudsTests : public ::testing::Test {
protected:
    /// The middle of each billow, once the clouds have drifted so long.
    std::vector<Vector3> After(double seconds) {
        scene.RunFrame(seconds);
        RenderFrame frame;
        frame.View.Position = {50, 1000, 25};
        clouds.AppendTriangles(frame);
        std::vector<Vector3> middles;
        // A billow is four vertices in a row. Halfway between two opposite corners, the first and
        // the third, lies its middle.
        for (std::size_t i = 0; i < frame.LooseVertices.size(); i += 4) {
            middles.push_back((frame.LooseVertices[i].Position + frame.LooseVertices[i + 2].Position) / 2.0f);
        }
        return middles;
    }
    void Choose(RenderQuality quality) { scene.Shared<GraphicsTier>().Effective = quality; }

    Scene scene;
    SkyClouds& clouds = scene.Root().Add<SkyClouds>(Map, 7);
};

TEST_F(DriftingCloudsTests, TheyStayOutsideTheMapAndInsideTheirBounds) {
    Choose(RenderQuality::High);
    const Bounds bounds = clouds.WorldBounds();
    std::vector<Vector3> before = After(0.1);
    ASSERT_FALSE(before.empty());
    for (int i = 0; i < 60; ++i) {
        const std::vector<Vector3> now = After(10);
        // Billows are matched by index, so they have to keep their order from frame to frame.
        for (std::size_t billow = 0; billow < now.size(); ++billow) {
            const Vector3& at = now[billow];
            EXPECT_TRUE(at.x < 0 || at.x > Map.x || at.z < 0 || at.z > Map.y);
            EXPECT_TRUE(glm::all(glm::greaterThan(at, bounds.Min)) && glm::all(glm::lessThan(at, bounds.Max)));
            // A corner is the shortest way.
            const float moved = glm::distance(at, before[billow]);
            EXPECT_GT(moved, 21);
            EXPECT_LT(moved, 30.1f);
        }
        before = now;
    }
}

TEST_F(DriftingCloudsTests, OnlyTheHighestQualityShowsThemAndThenWhereTheyWere) {
    Choose(RenderQuality::High);
    const std::vector<Vector3> before = After(1);
    EXPECT_TRUE(clouds.Paint());
    Choose(RenderQuality::Medium);
    After(60);
    EXPECT_FALSE(clouds.Paint());
    Choose(RenderQuality::High);
    // No time passes in this call, so equal positions show that the 60 seconds at medium quality
    // did not move the clouds.
    EXPECT_EQ(After(0), before);
    EXPECT_TRUE(clouds.Paint());
}

}  // namespace
}  // namespace Ordovan::Presentation
