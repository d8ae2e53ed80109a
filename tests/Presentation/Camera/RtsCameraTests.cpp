#include <gtest/gtest.h>

#include "Engine/Scene/Scene.h"
#include "Presentation/Camera/RtsCamera.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

TEST(RtsCameraTests, ClicksHitTheGroundWhereItIsSeen) {
    Scene scene;
    RtsCamera& camera = scene.Root().AddChild("Camera").Add<RtsCamera>();
    camera.Eye().ScreenSize = {1280, 720};
    Texture relief("Relief", {.Width = 3, .Height = 1, .Format = TextureFormat::R8, .Srgb = false});
    relief.Upload(std::array<std::uint8_t, 3>{128, 255, 0});
    RenderSettings settings;
    settings.Swell = {.Relief = relief, .Size = {96, 96}, .Height = 5};
    camera.Land = &settings;
    camera.SetTarget({48, 0, 48});
    for (const double x : {20.0, 48.0, 60.0, 80.0}) {
        const auto pixel = camera.TryWorldToScreen({x, 0, 50});
        ASSERT_TRUE(pixel);
        const auto ground = camera.TryScreenToGround(*pixel);
        ASSERT_TRUE(ground);
        EXPECT_NEAR(ground->X, x, 0.1);
        EXPECT_NEAR(ground->Z, 50, 0.1);
        EXPECT_EQ(ground->Y, 0) << "the rules know a plain";
    }
}

TEST(RtsCameraTests, EachNotchOfTheWheelIsAsLong) {
    Scene scene;
    RtsCamera& camera = scene.Root().AddChild("Camera").Add<RtsCamera>();
    const std::pair<float, float> cases[] = {{10, 60}, {-20, 180}, {-100, 220}, {INFINITY, 220}, {1000, 20}};
    for (const auto& [notches, distance] : cases) {
        camera.ApplyZoom(notches);
        EXPECT_EQ(camera.Zoom(), distance) << notches;
    }
}

}  // namespace
}  // namespace Ordovan::Presentation
