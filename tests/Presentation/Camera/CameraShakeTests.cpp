#include <gtest/gtest.h>

#include "Base/TemporaryFolder.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Camera/CameraShake.h"
#include "Presentation/Camera/RtsCamera.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

class CameraShakeTests : public ::testing::Test {
protected:
    const TemporaryFolder folder;
    StoredSettings stored{folder.Path()};
    Scene scene;
    RtsCamera& camera = scene.Root().AddChild("Camera").Add<RtsCamera>();
    CameraShake& shake = scene.Root().AddChild("Shake").Add<CameraShake>(camera, stored);
    const Vector3 rest = camera.Eye().GetNode().Position();
};

TEST_F(CameraShakeTests, FarAwayItCountsLess) {
    const Vector3 target = camera.GroundTarget();
    const std::pair<float, float> cases[] = {{20, 0.5f}, {90, 0.25f}, {140, 0}, {1000, 0}};
    for (const auto& [distance, felt] : cases) {
        const float before = shake.Trauma();
        shake.AddTrauma(0.5f, target + Vector3(distance, 0, 0));
        EXPECT_NEAR(shake.Trauma() - before, felt, 1e-4f) << distance;
        scene.RunFrame(1);
    }
    shake.AddTrauma(NAN, target);
    EXPECT_EQ(shake.Trauma(), 0);
}

TEST_F(CameraShakeTests, TheViewComesBackToWhereItWas) {
    shake.AddTrauma(1, camera.GroundTarget());
    scene.RunFrame(0.05);
    EXPECT_GT(glm::distance(camera.Eye().GetNode().Position(), rest), 0.01f);
    scene.RunFrame(1);
    scene.RunFrame(0.05);
    EXPECT_EQ(camera.Eye().GetNode().Position(), rest);
}

TEST_F(CameraShakeTests, WhoSwitchesItOffKeepsItOff) {
    CameraShake::Allow(stored, false);
    shake.AddTrauma(1, camera.GroundTarget());
    scene.RunFrame(0.05);
    EXPECT_EQ(camera.Eye().GetNode().Position(), rest);
    StoredSettings later(folder.Path());
    EXPECT_FALSE(CameraShake::IsAllowed(later));
}

}  // namespace
}  // namespace Ordovan::Presentation
