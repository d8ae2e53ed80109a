/*
 * Checks the camera's way from world to screen and back, the choice of the main camera, and what
 * its frustum takes in. The camera starts at the origin, looks along positive z and has a screen
 * of 800 by 600.
 */
#include <gtest/gtest.h>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Frustum.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

class CameraTests : public testing::Test {
protected:
    CameraTests() { camera.ScreenSize = {800, 600}; }

    Scene scene;
    Camera& camera = scene.Root().AddChild("Eye").Add<Camera>();
};

TEST_F(CameraTests, SeesRightOnTheRightAndUpAbove) {
    const auto middle = camera.WorldToScreen({0, 0, 10});
    ASSERT_TRUE(middle);
    // A point straight ahead lands in the middle of the screen, and z keeps its distance of 10.
    EXPECT_LT(glm::distance(*middle, Vector3(400, 300, 10)), 0.01f);
    EXPECT_GT(camera.WorldToScreen({1, 0, 10})->x, 400);
    EXPECT_GT(camera.WorldToScreen({0, 1, 10})->y, 300);
    // What is behind the camera has no place on the screen.
    EXPECT_FALSE(camera.WorldToScreen({0, 0, -1}));
}

TEST_F(CameraTests, RaysLeadBackToWhatThePixelShows) {
    camera.GetNode().SetLocalPose({3, 40, -7}, Rotation({50, 35, 0}));
    const Vector3 unit(12, 0, 15);
    const auto pixel = camera.WorldToScreen(unit);
    ASSERT_TRUE(pixel);
    const Ray ray = camera.ScreenRay(*pixel);
    // Follows the ray to the ground, where y is 0, which must be the point the pixel came from.
    EXPECT_LT(glm::distance(ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y), unit), 0.01f);
}

TEST_F(CameraTests, MainCameraIsTheFirstThatRuns) {
    Camera& second = scene.Root().AddChild("Other").Add<Camera>();
    EXPECT_EQ(Camera::Main(scene), &camera);
    camera.GetNode().SetActive(false);
    EXPECT_EQ(Camera::Main(scene), &second);
    second.Destroy();
    EXPECT_EQ(Camera::Main(scene), nullptr);
}

TEST_F(CameraTests, FrustumTellsWhatIsInSight) {
    const Frustum sight(camera.Projection() * camera.View());
    EXPECT_TRUE(sight.Intersects({{-1, -1, 9}, {1, 1, 11}}));
    // Most of this box is far outside; the end at x = -3 is enough.
    EXPECT_TRUE(sight.Intersects({{-500, -1, 9}, {-3, 1, 11}}));
    EXPECT_FALSE(sight.Intersects({{-1, -1, -11}, {1, 1, -9}}));
    EXPECT_FALSE(sight.Intersects({{20, -1, 9}, {22, 1, 11}}));
    // A default box must count as out of sight.
    EXPECT_FALSE(sight.Intersects({}));
}

}  // namespace
}  // namespace Ordovan::Engine
