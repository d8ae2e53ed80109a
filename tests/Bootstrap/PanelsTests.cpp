#include <gtest/gtest.h>

#include "Bootstrap/Allocations.h"
#include "Bootstrap/PanelsApart.h"

namespace Ordovan::Bootstrap {
namespace {

TEST(PanelsTests, AFrameInWhichNothingChangedNeedsNoMemory) {
    WindowlessGame game;
    game.Run(1);
    game.SelectAll();
    game.Fight().Controls.Selection.SaveGroup(1);
    PanelsApart panels(game);
    panels.Present();
    // Until all has been drawn once.
    for (int frame = 0; frame < 60; ++frame) {
        panels.Frame();
    }
    const std::int64_t before = AllocationsSoFar();
    if (before == 0) {
        GTEST_SKIP() << "The leak checker counts for itself.";
    }
    for (int frame = 0; frame < 60; ++frame) {
        panels.Frame();
    }
    EXPECT_EQ(AllocationsSoFar() - before, 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
