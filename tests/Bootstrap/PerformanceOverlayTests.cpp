#include <gtest/gtest.h>

#include "Bootstrap/PerformanceOverlay.h"
#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

TEST(PerformanceOverlayTests, F9TellsOfEachHalfSecond) {
    WindowlessGame game;
    const auto& overlay = *game.Game.GetNode().FindChild("Performance")->Find<PerformanceOverlay>();
    EXPECT_FALSE(overlay.IsShown());
    game.Press(Engine::Key::F9);
    EXPECT_TRUE(overlay.IsShown());
    EXPECT_TRUE(overlay.Text().starts_with("FPS 0.0  avg 0.0 ms  worst 0.0 ms\n")) << overlay.Text();
    // The frame of the key counts.
    for (const double seconds : {0.125, 0.25, 0.125}) {
        game.Frame(seconds);
    }
    EXPECT_TRUE(overlay.Text().starts_with("FPS 7.7  avg 129.2 ms  worst 250.0 ms\n")) << overlay.Text();
    EXPECT_TRUE(overlay.Text().ends_with("\nScreen 1280x720  DPR 1.0")) << overlay.Text();
    game.Press(Engine::Key::F9);
    EXPECT_FALSE(overlay.IsShown());
}

}  // namespace
}  // namespace Ordovan::Bootstrap
