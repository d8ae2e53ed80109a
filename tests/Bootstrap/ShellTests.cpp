#include <gtest/gtest.h>

#include "Bootstrap/Recruit.h"
#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Key;
using Engine::MouseButton;
using Match::MatchPhase;

/// Does what the lesson asks for, until it is learnt.
void Learn(WindowlessGame& game) {
    Battle& battle = game.Fight();
    const Match::TrainingLesson& lesson = *battle.Match().Lesson();
    const auto attack = [&](const Match::WorldPosition& place) {
        std::vector<std::int64_t> squad;
        for (const Input::VisibleEntity& unit : battle.Scene.Entities.GetVisibleEntities()) {
            if (unit.DefinitionId == "Minigunner" && unit.Team == 1) {
                squad.push_back(unit.Key.Id);
            }
        }
        battle.Match().Submit(Match::CommandKind::AttackMove, Match::Payload::UnitsAt{squad, place});
    };
    while (!lesson.IsOver()) {
        const Match::TrainingSnapshot now = lesson.Snapshot();
        ASSERT_LT(game.Picture().ElapsedSeconds, 300) << "step " << now.CurrentStep();
        switch (now.CurrentStep()) {
            case 1:
                battle.Controls.Selection.SelectUnits({now.Scenario.MarkedUnit}, false);
                break;
            case 2:
                attack(lesson.Anchors()->Target);
                break;
            case 6:
                attack(lesson.Anchors()->Outpost);
                break;
            default:
                Recruit(battle.Match());
        }
        game.Run(2);
    }
}

TEST(ShellTests, AClickSelectsAndTheNextOneSendsAUnit) {
    WindowlessGame game;
    game.Run(1);
    const Input::VisibleEntity* yard = game.FindOwn("ConstructionYard");
    ASSERT_TRUE(yard);
    const auto onScreen = game.Fight().Scene.Camera.TryWorldToScreen(yard->Position);
    EXPECT_LT(glm::distance(*onScreen, WindowlessGame::Screen / 2.0f), 200) << "the match starts at the player's base";

    while (!game.FindOwn("Minigunner")) {
        ASSERT_LT(game.Picture().ElapsedSeconds, 60);
        Recruit(game.Fight().Match());
        game.Run(1);
    }
    game.Run(5);
    const Input::VisibleEntity soldier = *game.FindOwn("Minigunner");
    game.Click(MouseButton::Left, soldier.Position);
    EXPECT_EQ(game.Fight().Controls.Selection.SelectedUnits(), std::vector{soldier.Key});
    EXPECT_EQ(game.Fight().Scene.Rings.ActiveRingCount(), 1) << "in the same frame";

    const Match::WorldPosition goal{soldier.Position.X, 0, soldier.Position.Z + 20};
    game.Click(MouseButton::Right, goal);
    game.Run(4);
    EXPECT_NEAR(game.FindOwn("Minigunner")->Position.Z, goal.Z, 4);
    EXPECT_EQ(game.Scene.FaultCount(), 0);

    const Engine::RenderFrame& picture = game.Draw();
    EXPECT_TRUE(picture.HasView);
    EXPECT_GT(picture.Opaque.size(), 20u);
}

TEST(ShellTests, EscapeStopsTheMatchAndLetsItGoOn) {
    WindowlessGame game;
    game.Run(1);
    game.Press(Key::Escape);
    EXPECT_TRUE(game.Fight().IsMenuOpen());
    const double stoppedAt = game.Picture().ElapsedSeconds;
    game.Run(1);
    EXPECT_EQ(game.Picture().ElapsedSeconds, stoppedAt);
    game.Press(Key::Escape);
    game.Run(1);
    EXPECT_GT(game.Picture().ElapsedSeconds, stoppedAt + 0.5);
}

TEST(ShellTests, AfterTheEndAnotherBattleWaits) {
    WindowlessGame game;
    game.Run(1);
    const Match::MatchStamp first = game.Picture().View->Stamp;
    game.Fight().Match().Forfeit();
    game.Run(0.5);
    EXPECT_EQ(game.Picture().Phase, MatchPhase::Ended);
    game.Press(Key::Enter);
    game.Run(0.1);
    EXPECT_TRUE(game.Game.CurrentBattle()) << "nobody has told the player yet how it ended";
    game.Run(2.3);
    game.Press(Key::Escape);
    EXPECT_TRUE(game.Game.CurrentBattle()) << "the result has just come, and the key was meant for the battle";
    game.Run(1.5);
    game.Press(Key::Enter);
    game.WaitForBattle();
    EXPECT_EQ(game.Picture().Phase, MatchPhase::Running);
    EXPECT_NE(game.Picture().View->Stamp, first);
    game.Run(1);
    EXPECT_TRUE(game.FindOwn("ConstructionYard"));
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(ShellTests, NothingIsLeftOfABattle) {
    WindowlessGame game;
    const auto play = [&] {
        game.Run(2);
        game.Game.Play(*Hosting::MatchRequest::TryNormalize(Match::MatchKind::Normal, "desert", 8, "normal"));
        game.WaitForBattle();
        game.Run(2);
    };
    play();
    const std::size_t canvases = game.Ui.Canvases().size();
    const std::size_t nodes = game.Game.GetNode().Children().size();
    const std::size_t looks = game.Settings.Looks.size();
    play();
    EXPECT_EQ(game.Ui.Canvases().size(), canvases);
    EXPECT_EQ(game.Game.GetNode().Children().size(), nodes);
    EXPECT_EQ(game.Settings.Looks.size(), looks);
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(ShellTests, FromTheLobbyThroughABattleAndBackLeavesNothingBehind) {
    WindowlessGame game;
    struct Things {
        std::size_t Canvases, Nodes, Looks;
        bool operator==(const Things&) const = default;
    };
    std::optional<Things> before;
    for (int round = 0; round < 4; ++round) {
        game.Fight().Match().Forfeit();
        game.Run(4);
        game.Press(Key::Escape);
        game.Run(0.2);
        ASSERT_FALSE(game.Game.CurrentBattle()) << "the result leads to the lobby";
        while (game.Settings.Looks.empty()) {
            game.Frame();  // the view behind the lobby comes in its own time
        }
        const Things now{game.Ui.Canvases().size(), game.Game.GetNode().Children().size(), game.Settings.Looks.size()};
        EXPECT_EQ(before.value_or(now), now) << round;
        before = now;
        game.Press(Key::Enter);
        game.WaitForBattle();
        EXPECT_EQ(game.Picture().Kind, Match::MatchKind::Training) << "newcomers are offered a lesson first";
        game.Game.Play(*Hosting::MatchRequest::TryNormalize(Match::MatchKind::Blitz, "desert", 8, "easy"));
        game.WaitForBattle();
        game.Run(1);
    }
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(ShellTests, EveryLessonLeadsToAnEasyBattleAndALobbyThatOffersMore) {
    WindowlessGame game;
    const auto play = [&](std::string_view button) {
        game.Run(2);
        game.Ui.FindControl(button)->Submit();
        game.Frame();
        game.WaitForBattle();
        return game.Picture().Kind;
    };
    for (const char* time : {"first", "second"}) {
        game.Game.ShowLobby();
        game.Frame();
        game.Ui.FindControl("hub_training")->Submit();
        ASSERT_EQ(play("hub_start_ai"), Match::MatchKind::Training);
        ASSERT_NO_FATAL_FAILURE(Learn(game)) << time;
        EXPECT_EQ(play("training_final_easyAi"), Match::MatchKind::Normal) << time;
        game.Game.ShowLobby();
        EXPECT_EQ(play("hub_start_ai"), Match::MatchKind::Normal) << time;
    }
}

TEST(ShellTests, ASandboxSetUpAnewBringsTheSameUnits) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    const auto press = [&](std::string_view name) {
        game.Frame();
        game.Ui.FindControl(name)->Submit();
        game.Frame();
    };
    press("Artillery");
    press("sandbox_reset");
    press("training_confirm_yes");
    game.WaitForBattle();
    press("sandbox_own");
    game.Run(1);
    EXPECT_TRUE(game.FindOwn("Artillery"));
}

TEST(ShellTests, AMatchThatNeverComesCanBeCalledOffAndOneThatFailsTriedAgain) {
    WindowlessGame game;
    const auto press = [&](std::string_view name) {
        game.Frame();
        Engine::Selectable* control = game.Ui.FindControl(name);
        ASSERT_TRUE(control) << name;
        control->Submit();
        game.Frame();
    };
    game.Game.Play([] { return std::unique_ptr<Match::PlayedMatch>(); });
    game.Run(1);
    EXPECT_FALSE(game.Game.CurrentBattle());
    press("hub_cancel");
    EXPECT_TRUE(game.Ui.FindControl("hub_start_ai")) << "back in the lobby";

    game.Game.Play([]() -> std::unique_ptr<Match::PlayedMatch> { throw std::runtime_error("the server is away"); });
    game.Frame();
    // Nobody is signed in, so the second attempt fails, too.
    press("hub_retry");
    game.Run(1);
    press("hub_close");
    press("hub_start_ai");
    game.WaitForBattle();
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
