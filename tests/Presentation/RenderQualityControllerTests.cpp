/*
 * Checks how RenderQualityController picks a tier and what that does to the render settings, the
 * frame limit and the stored choice. Controllers are added to a scene and work on the fixture's
 * own settings, which the tests read after SetTier or after frames of a chosen length. On Auto the
 * tier starts from the kind of machine and steps down when frames stay slow, but only while the
 * world is seen; High chosen by the player stays.
 */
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

    // The order of these members matters. stored is opened on the folder's path, so the folder
    // comes first; the scene comes last and is destroyed first, while the settings that its
    // controllers use still exist.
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
        // The cases share one frameLimit, so on a handheld browser this step has to write 0 over
        // the 30 that Low has left.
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
    // Low holds back the bloom without changing the look itself, so High brings the 0.7 back.
    EXPECT_EQ(settings.ResolvedLook().Bloom, 0.7f);
    EXPECT_EQ(heard, (std::vector{RenderQuality::Low, RenderQuality::High}));
}

TEST_F(RenderQualityControllerTests, ChoiceLastsOnlyWhenItIsToBeKept) {
    Add().SetTier(GraphicsQuality::Medium, false);
    EXPECT_EQ(Add().Requested(), GraphicsQuality::Auto);
    Add().SetTier(GraphicsQuality::Medium, true);
    // A second store on the same folder, opened while the first still lives, shows that the choice
    // is written without waiting for the end. Medium is kept as 2; the 7 below matches no tier and
    // is read as Auto.
    StoredSettings later(folder.Path());
    EXPECT_EQ(later.GetInt("ov.graphicsTier", -1), 2);
    EXPECT_EQ(Add().Effective(), RenderQuality::Medium);
    stored.SetInt("ov.graphicsTier", 7);
    EXPECT_EQ(Add().Requested(), GraphicsQuality::Auto);
}

TEST_F(RenderQualityControllerTests, AutoGivesWayOnlyToACardThatStaysTooSlow) {
    struct Case {
        const char* What;
        /// Seconds that each takes, over and over.
        std::vector<double> Frames;
        double Seconds;
        RenderQuality Expected;
    };
    const std::vector<double> halting = [] {
        // A hundred frames take 1.67 seconds and the halt 2.5, which makes 101 frames in 4.17
        // seconds, about 24 a second. Such halts must not lower the tier, however often they come.
        std::vector frames(100, 1.0 / 60);
        frames.push_back(2.5);
        return frames;
    }();
    // At 20 frames a second the tier is one step down after 9 seconds and two after 20. Frames of
    // 0.034 and 0.049 in turn average 0.0415 seconds, about 24 a second, and are put up with for
    // ten minutes. Frames of 0.8 seconds still lower the tier, those of a whole second do not.
    for (const Case& pace : {Case{"shaders are still made", {0.3}, 7, RenderQuality::High},
                             Case{"20 a second", {0.05}, 9, RenderQuality::Medium},
                             Case{"20 a second, in any quality", {0.05}, 20, RenderQuality::Low},
                             Case{"a slide show", {0.8}, 15, RenderQuality::Medium},
                             Case{"the screen is off", {1.0}, 600, RenderQuality::High},
                             Case{"a screen of 24 Hz that isn't punctual", {0.034, 0.049}, 600, RenderQuality::High},
                             Case{"halts", halting, 600, RenderQuality::High},
                             Case{"the machine slept", {4000, 0.01}, 3900, RenderQuality::High}}) {
        auto& quality = Add();
        auto& camera = scene.Root().AddChild("Camera").Add<Camera>();
        double passed = 0;
        // The time is tested before each frame, so a case may overrun: the machine that slept runs
        // one frame of 4000 seconds and is done.
        for (std::size_t i = 0; passed < pace.Seconds; ++i) {
            scene.RunFrame(pace.Frames[i % pace.Frames.size()]);
            passed += pace.Frames[i % pace.Frames.size()];
        }
        EXPECT_EQ(quality.Effective(), pace.Expected) << pace.What;
        // Without this the controllers of earlier cases would stay in the scene and go on working
        // on the same settings.
        quality.GetNode().Destroy();
        camera.GetNode().Destroy();
    }
}

TEST_F(RenderQualityControllerTests, AutoGivesWayOnlyWhileThePlayerSeesTheWorld) {
    // Ten seconds at 10 frames a second, enough for a step down, as the last call on Auto shows.
    // High after an earlier call therefore means that something held the tier.
    const auto draw = [this] {
        for (int i = 0; i < 100; ++i) {
            scene.RunFrame(0.1);
        }
    };
    auto& quality = Add();
    draw();
    EXPECT_EQ(quality.Effective(), RenderQuality::High) << "while loading";
    scene.Root().AddChild("Camera").Add<Camera>();
    scene.FocusChanged.Raise(false);
    // Says that the program is not paused, so the lost focus alone has to hold the tier.
    scene.PauseChanged.Raise(false);
    draw();
    EXPECT_EQ(quality.Effective(), RenderQuality::High) << "in another program";
    scene.FocusChanged.Raise(true);
    scene.PauseChanged.Raise(true);
    draw();
    EXPECT_EQ(quality.Effective(), RenderQuality::High) << "minimised";
    scene.PauseChanged.Raise(false);
    draw();
    EXPECT_EQ(quality.Effective(), RenderQuality::Medium);
    EXPECT_EQ(quality.Requested(), GraphicsQuality::Auto);
    // The step down is not a choice of the player: the request stays Auto and nothing is stored,
    // so the default of -1 comes back.
    EXPECT_EQ(stored.GetInt("ov.graphicsTier", -1), -1);

    quality.SetTier(GraphicsQuality::Auto, true);
    EXPECT_EQ(quality.Effective(), RenderQuality::High) << "tried again";
    quality.SetTier(GraphicsQuality::High, true);
    draw();
    EXPECT_EQ(quality.Effective(), RenderQuality::High) << "as the player wants it";
}

TEST_F(RenderQualityControllerTests, ShadowsReachTheCornersOfThePictureAtEveryZoomAndQuality) {
    auto& camera = scene.Root().AddChild("Camera").Add<RtsCamera>();
    auto& quality = Add();
    for (const GraphicsQuality tier : {GraphicsQuality::Low, GraphicsQuality::Medium, GraphicsQuality::High}) {
        quality.SetTier(tier, false);
        for (float zoom = 20; zoom <= 220; zoom += 20) {
            camera.SetZoom(zoom);
            // The zoom and the tier are set before this frame, so that the shadow distance can
            // follow them.
            scene.RunFrame(0.1);
            const Ray corner = camera.Eye().ScreenRay({0, 720});
            // The right side is how far along the ray height 0 lies: from 100 up, with -0.5 as the
            // direction's y, it is 100 / 0.5 = 200. The ray has to point downwards for this to
            // hold.
            EXPECT_GT(settings.ShadowDistance, corner.Origin.y / -corner.Direction.y) << zoom;
        }
    }
}

}  // namespace
}  // namespace Ordovan::Presentation
