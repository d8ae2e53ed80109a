#include "Bootstrap/RealGame.h"

namespace Ordovan::Bootstrap {
namespace {

class RealGameTests : public RealGame {
protected:
    const Input::VisibleEntity* FindSoldier() const {
        const auto& entities = battle->Scene.Entities.GetVisibleEntities();
        const auto found = std::ranges::find(entities, Name("Minigunner"), &Input::VisibleEntity::DefinitionId);
        return found == entities.end() ? nullptr : &*found;
    }
};

TEST_F(RealGameTests, FromTheLobbyToTheResultAndBackAndOut) {
    Open();
    game->ShowLobby();
    std::optional<Match::MatchStamp> last;
    const auto waitForNewBattle = [&] {
        WaitUntil([&] {
            Battle* shown = game->CurrentBattle();
            return shown && last != std::exchange(last, shown->Match().Picture()->View->Stamp);
        });
    };
    const auto giveUp = [this] {
        Use("key Escape");
        ClickControl("hub_leave_match");
        ClickControl("training_confirm_yes");
    };
    WaitUntil(HasKeyboard);
    ClickControl("hub_ai");
    ClickControl("hub_start_ai");
    waitForNewBattle();
    EXPECT_EQ(game->CurrentBattle()->Match().Picture()->Kind, Match::MatchKind::Normal);
    giveUp();
    ClickControl("solo_replay");
    waitForNewBattle();
    giveUp();
    ClickControl("hub_return");
    ClickControl("lobby_quit");
    EXPECT_TRUE(hasQuit);
    EXPECT_FALSE(game->CurrentBattle());
    EXPECT_EQ(application->Scene.FaultCount(), 0);
}

TEST_F(RealGameTests, MouseAndKeysBuildABaseAndCommandAnArmy) {
    Play("normal");
    Presentation::RtsCamera& camera = battle->Scene.Camera;
    const Match::PlayedMatch& match = battle->Match();
    ClickControl("Barracks");
    WaitUntil([&] { return battle->Controls.Tool() != nullptr; });
    const auto site = *FindSite(match, "Barracks");
    const Match::WorldPosition middle = Match::CellRectangle{site.X, site.Z, 3, 3}.Centre(match.Map()->GridSize());
    camera.SetTarget(middle);
    PointAt(middle);
    Do("click 1");
    WaitUntil([&] { return FindBuilding(match, "Barracks") != nullptr; });
    EXPECT_EQ(FindBuilding(match, "Barracks")->Footprint.X, site.X);
    EXPECT_EQ(battle->Controls.Tool(), nullptr);

    Skip(15);
    Do("key F3");
    WaitUntil([&] { return true; });
    ClickControl("Minigunner");
    WaitUntil([&] { return IsTraining(match); });
    Skip(12);
    ASSERT_TRUE(FindSoldier());

    PointAt(FindSoldier()->Position);
    Do("click 1");
    WaitUntil([&] { return !battle->Controls.Selection.SelectedUnits().empty(); });
    const Match::WorldPosition start = FindSoldier()->Position;
    const Match::WorldPosition goal{start.X, 0, start.Z + 20};
    PointAt(goal);
    Do("click 3");
    WaitUntil([&] { return FindSoldier()->Position.Z > start.Z + 2; });

    const float zoom = camera.Zoom();
    Do("click 4");
    WaitUntil([&] { return camera.Zoom() < zoom; });
    const float x = camera.GroundTarget().x;
    Do("keydown a");
    WaitUntil([&] { return camera.GroundTarget().x < x - 10; });
    Do("keyup a");
    Do("key h");
    WaitUntil([&] { return camera.GroundTarget().x > x - 10; });
    EXPECT_EQ(application->Scene.FaultCount(), 0);
}

TEST_F(RealGameTests, AFullScreenThatNobodyGaveASizeTakesThatOfTheNextDesktop) {
    Open();
    application->Window.SetFullscreen(true);
    application.reset();
    EXPECT_TRUE(Preferences::WindowFrom(*stored).Fullscreen);
    EXPECT_EQ(stored->GetInt("ov.screenWidth", 0), 0);
    EXPECT_EQ(stored->GetInt("ov.screenHeight", 0), 0);
}

TEST_F(RealGameTests, InFullScreenThePointerStaysWhileABattleIsFought) {
    const auto waitUntilHeld = [this](bool held) {
        WaitUntil([&] { return (SDL_GetWindowMouseRect(SdlWindow()) != nullptr) == held; });
    };
    Play("normal");
    Point(Size.Width / 2, Size.Height / 2);
    application->Window.SetFullscreen(true);
    waitUntilHeld(true);
    for (const std::string key : {"Escape", "o"}) {
        Use("key " + key);
        waitUntilHeld(false);
        Use("key Escape");
        waitUntilHeld(true);
    }
    battle->Match().Forfeit();
    waitUntilHeld(false);
}

TEST_F(RealGameTests, ABattleAgainstTheComputerWaitsWhileItIsMinimised) {
    Play("normal");
    const auto goesOn = [this] {
        const double before = Picture().ElapsedSeconds;
        Skip(1);
        return Picture().ElapsedSeconds > before;
    };
    SDL_HideWindow(SdlWindow());
    WaitUntil([&] { return !goesOn(); });
    SDL_ShowWindow(SdlWindow());
    WaitUntil(goesOn);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
