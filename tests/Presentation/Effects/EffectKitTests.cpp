#include <gtest/gtest.h>

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

class EffectKitTests : public ::testing::Test {
protected:
    EffectKitTests() { scene.Shared<GraphicsTier>().Effective = RenderQuality::High; }

    void Run(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.05) {
            scene.RunFrame(0.05);
        }
    }
    /// Everything that is drawn anew each frame, and every lamp.
    std::size_t Work() {
        const auto& world = scene.Shared<RenderWorld>();
        return world.Loose.Items().size() + world.Lights.size();
    }

    Scene scene;
    EffectKit& kit = scene.Root().AddChild("Kit").Add<EffectKit>();
};

TEST_F(EffectKitTests, ABattlefieldAtRestCostsNothing) {
    Run(0.2);
    EXPECT_EQ(Work(), 0u);
    kit.Explode(Blast::Fuel, {10, 1, 10});
    kit.Ignite({10, 1, 10}, 1, 3);
    Run(0.2);
    EXPECT_GT(Work(), 5u);
    EXPECT_EQ(kit.Marks.Count(), 1);
    Run(90);
    EXPECT_EQ(Work(), 0u);
    EXPECT_EQ(kit.Marks.Count(), 0);
}

TEST_F(EffectKitTests, WhatBurstsHighAboveOrOnWaterLeavesNoCrater) {
    kit.Marks.StaysClean = [](float x, float) { return x > 100; };
    kit.Explode(Blast::Shell, {10, 30, 10});
    kit.Explode(Blast::Shell, {120, 1, 10});
    EXPECT_EQ(kit.Marks.Count(), 0);
}

TEST_F(EffectKitTests, CuesMayGiveOthersAndWaitForTheirTime) {
    int acts = 0;
    kit.After(0.2, [&] {
        ++acts;
        kit.After(0.2, [&] { ++acts; });
    });
    Run(0.1);
    EXPECT_EQ(acts, 0);
    Run(0.2);
    EXPECT_EQ(acts, 1);
    Run(0.3);
    EXPECT_EQ(acts, 2);
}

TEST_F(EffectKitTests, TheNewestMarksStayWhereThereAreTooMany) {
    for (int i = 0; i < 1000; ++i) {
        kit.Marks.Crater({static_cast<float>(i), 0, 0}, 2);
    }
    EXPECT_EQ(kit.Marks.Count(), 128);
    scene.Shared<GraphicsTier>().Effective = RenderQuality::Low;
    Run(90);
    kit.Marks.Crater({0, 0, 0}, 2);
    EXPECT_EQ(kit.Marks.Count(), 0);
}

}  // namespace
}  // namespace Ordovan::Presentation
