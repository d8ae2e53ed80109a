#include <gtest/gtest.h>

#include "Base/TemporaryFolder.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/Quality/RenderQualityController.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

class RenderQualityControllerTests : public ::testing::Test {
protected:
    RenderQualityController& Add(PlatformKind platform = PlatformKind::Desktop, bool isHandheld = false,
                                 bool drawsInSoftware = false) {
        return scene.Root().AddChild("Quality").Add<RenderQualityController>(
            GraphicsSetup{settings, frameLimit, stored, platform, isHandheld, drawsInSoftware});
    }

    const TemporaryFolder folder;
    StoredSettings stored{folder.Path()};
    RenderSettings settings;
    int frameLimit = 0;
    Scene scene;
};

TEST_F(RenderQualityControllerTests, AutoSuitsTheMachine) {
    EXPECT_EQ(Add().Effective(), RenderQuality::High);
    EXPECT_EQ(Add(PlatformKind::Desktop, false, true).Effective(), RenderQuality::Low);
    EXPECT_EQ(Add(PlatformKind::Browser).Effective(), RenderQuality::Medium);
    EXPECT_EQ(Add(PlatformKind::Browser, true).Effective(), RenderQuality::Low);
    EXPECT_EQ(Add(PlatformKind::Mobile, true).Effective(), RenderQuality::Low);
}

TEST_F(RenderQualityControllerTests, HandheldsDrawFewerFramesWhereTheirBatteryMatters) {
    struct Case {
        PlatformKind Platform;
        bool IsHandheld;
        int OnLow;
        int OnHigh;
    };
    for (const Case& machine : {Case{PlatformKind::Mobile, true, 30, 60}, Case{PlatformKind::Browser, true, 30, 0},
                                Case{PlatformKind::Browser, false, 0, 0}, Case{PlatformKind::Desktop, false, 0, 0}}) {
        auto& quality = Add(machine.Platform, machine.IsHandheld);
        quality.SetTier(GraphicsQuality::Low, false);
        EXPECT_EQ(frameLimit, machine.OnLow);
        quality.SetTier(GraphicsQuality::High, false);
        EXPECT_EQ(frameLimit, machine.OnHigh);
    }
}

TEST_F(RenderQualityControllerTests, TierDecidesWhatAFrameMayCost) {
    auto& quality = Add();
    std::vector<RenderQuality> heard;
    const Subscription listening = quality.TierChanged.Subscribe([&](RenderQuality tier) { heard.push_back(tier); });
    settings.Looks[10] = {.Bloom = 0.7f};

    quality.SetTier(GraphicsQuality::Low, false);
    EXPECT_EQ(CurrentTier(scene), RenderQuality::Low);
    EXPECT_FALSE(settings.HighDynamicRange);
    EXPECT_EQ(settings.Smoothing, AntiAliasing::Fast);
    EXPECT_EQ(settings.ResolvedLook().Bloom, 0);

    quality.SetTier(GraphicsQuality::High, false);
    EXPECT_TRUE(settings.HighDynamicRange);
    EXPECT_EQ(settings.Smoothing, AntiAliasing::Fine);
    EXPECT_EQ(settings.ResolvedLook().Bloom, 0.7f);
    EXPECT_EQ(heard, (std::vector{RenderQuality::Low, RenderQuality::High}));
}

TEST_F(RenderQualityControllerTests, ChoiceLastsOnlyWhenItIsToBeKept) {
    Add().SetTier(GraphicsQuality::Medium, false);
    EXPECT_EQ(Add().Requested(), GraphicsQuality::Auto);
    Add().SetTier(GraphicsQuality::Medium, true);
    StoredSettings later(folder.Path());
    EXPECT_EQ(later.GetInt("ov.graphicsTier", -1), 2);
    EXPECT_EQ(Add().Effective(), RenderQuality::Medium);
    stored.SetInt("ov.graphicsTier", 7);
    EXPECT_EQ(Add().Requested(), GraphicsQuality::Auto);
}

TEST_F(RenderQualityControllerTests, ShadowsReachTheCornersOfThePictureAtEveryZoomAndQuality) {
    auto& camera = scene.Root().AddChild("Camera").Add<RtsCamera>();
    auto& quality = Add();
    for (const GraphicsQuality tier : {GraphicsQuality::Low, GraphicsQuality::Medium, GraphicsQuality::High}) {
        quality.SetTier(tier, false);
        for (float zoom = 20; zoom <= 220; zoom += 20) {
            camera.SetZoom(zoom);
            scene.RunFrame(0.1);
            const Ray corner = camera.Eye().ScreenRay({0, 720});
            EXPECT_GT(settings.ShadowDistance, corner.Origin.y / -corner.Direction.y) << zoom;
        }
    }
}

}  // namespace
}  // namespace Ordovan::Presentation
