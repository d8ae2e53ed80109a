#include <gmock/gmock.h>

#include "Bootstrap/Allocations.h"
#include "Bootstrap/PanelsApart.h"
#include "UI/Language/Language.h"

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

TEST(PanelsTests, ANewLanguageIsSpokenAtOnce) {
    WindowlessGame game;
    game.Run(1);
    for (const UiLocale language : {UiLocale::Ro, UiLocale::En}) {
        UI::SetLanguage(language);
        EXPECT_THAT(game.Ui.FindControl("Barracks")->Hint(), testing::HasSubstr(UI::Text("about_Barracks")));
    }
}

}  // namespace
}  // namespace Ordovan::Bootstrap
