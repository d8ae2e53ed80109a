#include <gtest/gtest.h>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

using Core::MatchPhase;
using Engine::Key;
using Engine::MouseButton;

TEST(GameDriverTests, AClickSelectsAndTheNextOneSendsAUnit) {
    WindowlessGame game;
    game.Run(1);
    const Input::VisibleEntity* yard = game.FindOwn("ConstructionYard");
    ASSERT_TRUE(yard);
    const auto onScreen = game.Driver.Battle().Camera.TryWorldToScreen(yard->Position);
    EXPECT_LT(glm::distance(*onScreen, WindowlessGame::Screen / 2.0f), 200) << "the match starts at the player's base";

    while (!game.FindOwn("Minigunner")) {
        ASSERT_LT(game.Driver.Match().Picture()->ElapsedSeconds, 60) << "the steward trains nobody";
        game.Run(1);
    }
    game.Run(5);
    const Input::VisibleEntity soldier = *game.FindOwn("Minigunner");
    game.Click(MouseButton::Left, soldier.Position);
    EXPECT_EQ(game.Driver.Selection().SelectedUnits(), std::vector{soldier.Key});
    EXPECT_EQ(game.Driver.Battle().Rings.ActiveRingCount(), 1) << "in the same frame";

    const Core::WorldPosition goal{soldier.Position.X, 0, soldier.Position.Z + 20};
    game.Click(MouseButton::Right, goal);
    game.Run(4);
    EXPECT_NEAR(game.FindOwn("Minigunner")->Position.Z, goal.Z, 4);
    EXPECT_EQ(game.Scene.FaultCount(), 0);

    const Engine::RenderFrame& picture = game.Draw();
    EXPECT_TRUE(picture.HasView);
    EXPECT_GT(picture.Opaque.size(), 20u);
}

TEST(GameDriverTests, EscapeStopsTheMatchAndLetsItGoOn) {
    WindowlessGame game;
    game.Run(1);
    game.Press(Key::Escape);
    EXPECT_TRUE(game.Driver.IsPaused());
    const double stoppedAt = game.Driver.Match().Picture()->ElapsedSeconds;
    game.Run(1);
    EXPECT_EQ(game.Driver.Match().Picture()->ElapsedSeconds, stoppedAt);
    game.Press(Key::Escape);
    game.Run(1);
    EXPECT_GT(game.Driver.Match().Picture()->ElapsedSeconds, stoppedAt + 0.5);
}

TEST(GameDriverTests, AfterTheEndAnotherBattleWaits) {
    WindowlessGame game;
    game.Run(1);
    const Core::MatchStamp first = game.Driver.Match().Picture()->View->Stamp;
    game.Driver.Match().Forfeit();
    game.Run(0.5);
    EXPECT_EQ(game.Driver.Match().Picture()->Phase, MatchPhase::Ended);
    game.Press(Key::Enter);
    EXPECT_EQ(game.Driver.Match().Picture()->View->Stamp, first) << "nobody has told the player yet how it ended";
    game.Run(3);
    game.Press(Key::Enter);
    EXPECT_EQ(game.Driver.Match().Picture()->Phase, MatchPhase::Running);
    EXPECT_NE(game.Driver.Match().Picture()->View->Stamp, first);
    game.Run(1);
    EXPECT_TRUE(game.FindOwn("ConstructionYard"));
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
