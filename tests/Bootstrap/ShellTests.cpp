#include <gtest/gtest.h>
#include <set>

#include "Bootstrap/Recruit.h"
#include "Bootstrap/WindowlessGame.h"
#include "Engine/Ui/Says.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Server/RunningServer.h"
#include "UI/Language/Language.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Key;
using Engine::MouseButton;
using Match::MatchPhase;

/// Does what the lesson asks for, until it is learnt.
void Learn(WindowlessGame& game) {
    Battle& battle = game.Fight();
    const Match::TrainingLesson& lesson = *battle.Match().Lesson();
    const Engine::Node& beacon = *battle.GetNode().FindChild("Beacon")->FindChild("TrainingBeacon");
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
        const bool isInMenus = now.CurrentStep() == 3 || now.CurrentStep() == 5;
        EXPECT_EQ(beacon.IsActive(), !isInMenus && !now.Completed()) << "step " << now.CurrentStep();
        if (now.CurrentStep() == 4) {
            game.Frame(0);  // the arrow follows what has just moved
            const Match::WorldPosition harvester = game.FindOwn("Harvester")->Position;
            // On some maps, it drives behind a panel.
            const Match::WorldPosition shown =
                game.IsInSight(harvester) ? harvester : game.FindOwn("Refinery")->Position;
            EXPECT_NEAR(beacon.LocalPosition().x, shown.X, 3) << "it stays in sight, wherever the harvester goes";
            EXPECT_NEAR(beacon.LocalPosition().z, shown.Z, 3);
        }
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
    game.Fight().Scene.Camera.SetTarget(soldier.Position);
    game.Click(MouseButton::Left, soldier.Position);
    EXPECT_EQ(game.Fight().Controls.Selection.SelectedUnits(), std::vector{soldier.Key});
    EXPECT_EQ(game.Fight().GetNode().FindChild("Rings")->Find<Presentation::SelectionRingRenderer>()->ActiveRingCount(),
              1)
        << "in the same frame";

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

TEST(ShellTests, NewsFromJustBeforeAPauseCanStillBeReadAfterIt) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    game.Fight().Match().Sandbox()->TrySpawn("MediumTank", Match::SandboxSpawnSide::Own, 1, yard);
    game.Run(1);
    const std::string news = UI::Text("unitReady", {UI::NameOf(Faction::Vanguard, "MediumTank")});
    ASSERT_TRUE(Engine::Says(game.Ui, news));
    game.Press(Key::Escape);
    game.Run(10);
    EXPECT_FALSE(Engine::Says(game.Ui, news)) << "the menu stands there";
    game.Press(Key::Escape);
    game.Run(0.2);
    EXPECT_TRUE(Engine::Says(game.Ui, news));
    game.Run(6);
    EXPECT_FALSE(Engine::Says(game.Ui, news));
}

TEST(ShellTests, TheSettingsOpenWhereverThePlayerIsAndTheMatchWaitsExactlyMeanwhile) {
    WindowlessGame game;
    game.Run(1);
    const auto expectOpen = [&](bool open, const char* when) {
        game.Frame();
        EXPECT_EQ(game.Ui.FindControl("settings_credits") != nullptr, open) << when;
        if (game.Game.CurrentBattle()) {
            const double before = game.Picture().ElapsedSeconds;
            game.Run(0.5);
            const bool waits = open || game.Fight().IsMenuOpen();
            EXPECT_EQ(game.Picture().ElapsedSeconds == before, waits) << when;
        }
    };
    const auto tryAll = [&](const char* where) {
        for (const Key closing : {Key::O, Key::Escape}) {
            game.Press(Key::O);
            expectOpen(true, where);
            game.Press(closing);
            expectOpen(false, where);
        }
    };
    tryAll("in a battle");
    game.Press(Key::Escape);
    tryAll("in its menu");
    EXPECT_TRUE(game.Fight().IsMenuOpen());
    game.Press(Key::Escape);

    bool& isLocked = game.Devices.Mouse.Locked;
    game.Fight().FirstPerson.LockPointer = [&](bool locked) { isLocked = locked; };
    game.Fight().FirstPerson.Enter(game.FindOwn("Harvester")->Key);
    game.Run(1);
    ASSERT_TRUE(isLocked);
    game.Press(Key::O);
    game.Frame();
    EXPECT_FALSE(isLocked) << "the pointer is for the settings";
    game.Press(Key::O);
    tryAll("in a unit");
    EXPECT_TRUE(game.Fight().FirstPerson.Seat());
    EXPECT_TRUE(isLocked);

    game.Game.ShowLobby();
    game.Run(0.2);
    tryAll("in the lobby");
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(ShellTests, WhoeverMakesTheInterfaceLargerFindsTheSameButtonAgain) {
    WindowlessGame game;
    game.Devices.Mouse.Present = true;
    game.Game.ShowLobby();
    game.Frame();
    // On the smaller screen, the settings soon take all of its height.
    for (const Engine::Vector2 size : {Engine::Vector2(1920, 1080), Engine::Vector2(1280, 720)}) {
        game.Size = size;
        game.Press(Key::O);
        game.Run(0.2);
        const auto clickOn = [&](std::string_view button, int times) {
            game.Ui.Show(*game.Ui.FindControl(button));
            const Engine::Vector2 place = game.Ui.FindControl(button)->ScreenMiddle();
            for (int i = 0; i < times; ++i) {
                game.Click(MouseButton::Left, place);
            }
            return game.Ui.Canvases().front()->Scale();
        };
        EXPECT_FLOAT_EQ(clickOn("settings_larger", 15), 1.75f) << size.y;
        EXPECT_FLOAT_EQ(clickOn("settings_smaller", 20), 0.75f) << size.y;
        EXPECT_FLOAT_EQ(clickOn("settings_larger", 5), 1) << size.y;
        game.Press(Key::O);
    }
}

TEST(ShellTests, TargetsInASandboxAreOfTheSideThatThePlayerChose) {
    WindowlessGame game;
    const auto press = [&](Engine::Selectable* control) {
        ASSERT_TRUE(control);
        control->Submit();
        game.Frame();
    };
    game.Game.ShowLobby();
    game.Frame();
    press(game.Ui.FindControl("hub_sandbox"));
    const Engine::Element& sides = *game.Ui.FindControl("lobby_anySide")->Parent();
    press(dynamic_cast<Engine::Selectable*>(sides.Children().back().get()));
    press(game.Ui.FindControl("hub_start_ai"));
    game.WaitForBattle();
    press(game.Ui.FindControl("sandbox_tools"));
    press(game.Ui.FindControl("sandbox_spawnTarget"));
    game.Run(1);
    const auto& entities = *game.Picture().View->Entities;
    const auto target = std::ranges::find_if(
        entities, [](const auto& entity) { return entity->Team == 2 && entity->Key.Kind == Match::EntityKind::Unit; });
    ASSERT_NE(target, entities.end());
    EXPECT_EQ((*target)->Faction, Faction::Syndicate);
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

TEST(ShellTests, AnotherBattleIsOnTheSameTermsAndAnotherMap) {
    WindowlessGame game;
    std::set<std::string> lands;
    std::set<Faction> enemies;
    std::set<std::string> maps;
    constexpr std::size_t Battles = 3;
    for (std::size_t battle = 0; battle < Battles; ++battle) {
        const Match::MapBlueprint& map = *game.Fight().Match().Map();
        lands.insert(map.Biome());
        maps.insert(map.BlueprintHash());
        enemies.insert(game.Picture().Players->back().Seat.Faction);
        game.Fight().Match().Forfeit();
        game.Run(4);
        game.Press(Key::Enter);
        game.WaitForBattle();
    }
    EXPECT_EQ(lands.size(), 1u);
    EXPECT_EQ(enemies.size(), 1u);
    EXPECT_EQ(maps.size(), Battles);
}

/// Whatever an element says in more than one word.
std::set<std::string> SentencesOn(const Engine::Element& element) {
    std::set<std::string> sentences;
    const auto* label = dynamic_cast<const Engine::Label*>(&element);
    if (label && label->GetText().find(' ') != std::string::npos) {
        sentences.insert(label->GetText());
    }
    for (const auto& child : element.Children()) {
        sentences.merge(SentencesOn(*child));
    }
    return sentences;
}

TEST(ShellTests, TheResultIsToldInTheLanguageThatIsChosenThere) {
    WindowlessGame game;
    game.Run(1);
    game.Fight().Match().Forfeit();
    game.Run(4);
    const auto before = SentencesOn(game.CanvasOf("Result"));
    ASSERT_FALSE(before.empty());
    UI::SetLanguage(UiLocale::Ro);
    for (const std::string& sentence : SentencesOn(game.CanvasOf("Result"))) {
        EXPECT_FALSE(before.contains(sentence)) << sentence;
    }
    UI::SetLanguage(UiLocale::En);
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
        EXPECT_EQ(game.Picture().Kind, Match::MatchKind::Normal) << "as the lobby begins";
        game.Game.Play(*Hosting::MatchRequest::TryNormalize(Match::MatchKind::Blitz, "desert", 8, "easy"));
        game.WaitForBattle();
        game.Run(1);
    }
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(ShellTests, EveryLessonLeadsToAnEasyBattleAndALobbyInWhichAllIsAsItWas) {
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
        EXPECT_EQ(play("hub_start_ai"), Match::MatchKind::Training) << time;
    }
}

TEST(ShellTests, ABlitzIsPlayedAgainOnTheSameTermsAndAnotherMap) {
    WindowlessGame game;
    Hosting::MatchRequest request = *Hosting::MatchRequest::TryNormalize(Match::MatchKind::Blitz, "desert", 8, "hard");
    request.HumanFaction = Faction::Syndicate;
    game.Game.Play(request);
    game.Frame();
    game.WaitForBattle();
    const auto map = game.Fight().Match().Map();
    game.Fight().Match().Forfeit();
    game.Run(4);
    game.Press(Key::Enter);
    game.WaitForBattle();
    EXPECT_EQ(game.Picture().Kind, Match::MatchKind::Blitz);
    EXPECT_EQ(game.Picture().Player.Faction, Faction::Syndicate);
    EXPECT_EQ(game.Fight().Match().Map()->Biome(), "desert");
    EXPECT_NE(game.Fight().Match().Map()->BlueprintHash(), map->BlueprintHash());
}

TEST(ShellTests, ASandboxSetUpAnewBringsTheSameUnits) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    const auto press = [&](std::string_view name) {
        game.Frame();
        game.Ui.FindControl(name)->Submit();
        game.Frame();
    };
    press("sandbox_tools");
    press("Artillery");
    game.Run(3);
    press("sandbox_reset");
    press("sandbox_yes");
    game.WaitForBattle();
    press("sandbox_tools");
    press("sandbox_spawnOwn");
    game.Run(1);
    EXPECT_TRUE(game.FindOwn("Artillery"));
    EXPECT_FALSE(game.Ui.FindControl("sandbox_reset")->IsInteractable()) << "it is new";
    game.Run(3);
    EXPECT_TRUE(game.Ui.FindControl("sandbox_reset")->IsInteractable());
}

TEST(ShellTests, WhoCanKeepNothingSignsInAllTheSameAndIsToldSo) {
    Server::RunningServer server;
    server.Register("ben");
    WindowlessGame game;
    std::filesystem::remove_all(game.Folder.Path());
    game.SignIn(server.Address().ToString(), "ben", "secret");
    game.Run(1);
    EXPECT_TRUE(Engine::Says(game.Ui, UI::SaveText("save_unwritten")));
    std::filesystem::create_directory(game.Folder.Path());
    game.Run(1);
    EXPECT_FALSE(Engine::Says(game.Ui, UI::SaveText("save_unwritten")));
    EXPECT_EQ(Engine::StoredSettings(game.Folder.Path()).GetText("ov.playerName"), "ben");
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
