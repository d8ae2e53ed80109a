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

TEST(PanelsTests, AnotherLanguageKeepsTheOpenMenu) {
    WindowlessGame game;
    game.Run(1);
    game.Ui.FindControl("menuVehicles")->Submit();
    game.Run(0.1);
    UI::SetLanguage(UiLocale::Ro);
    EXPECT_TRUE(game.Ui.FindControl("HeavyTank"));
    UI::SetLanguage(UiLocale::En);
}

TEST(PanelsTests, AnAlarmEndsWhenThePlayerHasGotThere) {
    WindowlessGame game;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    const Engine::Element& banner = *game.CanvasOf("Alerts").SafeArea().Children().front();
    using Victim = Presentation::BaseAlert::Victim;
    for (const Victim victim : {Victim::Army, Victim::Base, Victim::Harvester}) {
        scene.Camera.SetTarget({yard.X + 400, 0, yard.Z});
        game.Run(0.2);
        scene.Alerted.Raise({.Place = yard, .Of = victim, .Count = 5});
        game.Run(0.2);
        EXPECT_TRUE(banner.IsSelfActive()) << "no alarm that has ended hides the next one";
        scene.Camera.SetTarget(yard);
        game.Run(0.2);
        EXPECT_FALSE(banner.IsSelfActive());
    }
}

TEST(PanelsTests, TheAlarmDoesNotCoverAFightFromItsBeginningToItsEnd) {
    WindowlessGame game;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    const Engine::Element& banner = *game.CanvasOf("Alerts").SafeArea().Children().front();
    scene.Camera.SetTarget(yard);
    const auto fight = [&](double seconds) {
        for (double passed = 0; passed < seconds; ++passed) {
            scene.Alerted.Raise({.Place = yard, .Of = Presentation::BaseAlert::Victim::Base});
            game.Run(1);
        }
    };
    fight(2);
    EXPECT_TRUE(banner.IsSelfActive());
    fight(10);
    EXPECT_FALSE(banner.IsSelfActive()) << "whoever watches knows";
    scene.Camera.SetTarget({yard.X + 400, 0, yard.Z});
    fight(1);
    EXPECT_TRUE(banner.IsSelfActive()) << "whoever looks away is called";
    scene.Camera.SetTarget(yard);
    fight(1);
    EXPECT_FALSE(banner.IsSelfActive()) << "and has come";
}

TEST(PanelsTests, TheBannerTellsWhyNoCreditsComeIn) {
    WindowlessGame game;
    game.Run(1);
    PanelsApart panels(game);
    const auto canvases = panels.Ui.Canvases();
    Engine::Canvas& canvas = **std::ranges::find(canvases, "Alerts", &Engine::Canvas::Name);
    const Engine::Element& banner = *canvas.SafeArea().Children().front();
    const auto harvestersThat = [&](Match::HarvesterState state) {
        auto harvesters = *game.Picture().Harvesters;
        std::ranges::for_each(harvesters, [state](auto& harvester) { harvester.State = state; });
        return Share(std::move(harvesters));
    };
    const std::string harvester = UI::NameOf(Faction::Vanguard, "Harvester");
    const std::pair<std::string, std::function<void(Match::PlayerPicture&)>> reasons[] = {
        {UI::Text("idleHarvesters", {harvester}), [](auto&) {}},
        {UI::Text("crystalGone"), [](auto& picture) { picture.Crystal = EmptyList<Match::ResourceCellSnapshot>(); }},
        {UI::Text("refineryGone", {UI::NameOf(Faction::Vanguard, "Refinery")}),
         [](auto& picture) { picture.Buildings = EmptyList<Match::BuildingSnapshot>(); }},
        {UI::Text("lastHarvester", {harvester}),
         [](auto& picture) { picture.Harvesters = EmptyList<Match::HarvesterSnapshot>(); }}};
    double now = game.Picture().ElapsedSeconds;
    for (const auto& [text, happens] : reasons) {
        Match::PlayerPicture picture = game.Picture();
        picture.ElapsedSeconds = now;
        picture.Harvesters = harvestersThat(Match::HarvesterState::Harvesting);
        panels.Present(picture);
        picture.ElapsedSeconds = now += 31;
        picture.Harvesters = harvestersThat(Match::HarvesterState::Idle);
        happens(picture);
        panels.Present(picture);
        EXPECT_EQ(dynamic_cast<const Engine::Label&>(*banner.Children().front()).GetText(), text);
    }
}

TEST(PanelsTests, AnArmyThatFallsBehindAPanelIsMissed) {
    WindowlessGame game;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Engine::Element& banner = *game.CanvasOf("Alerts").SafeArea().Children().front();
    const Engine::Vector2 middle = WindowlessGame::Screen / 2.0f;
    const Engine::Vector2 minimap(100);
    for (const Engine::Vector2 place : {middle, minimap}) {
        // What the match begins with has been read by then.
        game.Run(20);
        ASSERT_FALSE(banner.IsSelfActive());
        scene.Alerted.Raise(
            {.Place = *scene.Camera.TryScreenToGround(place), .Of = Presentation::BaseAlert::Victim::Army, .Count = 3});
        game.Run(0.2);
        EXPECT_EQ(banner.IsSelfActive(), place == minimap);
    }
}

TEST(PanelsTests, WhoeverIsBroughtIntoASandboxIsSelected) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    std::vector<Match::EntityKey> former;
    for (int i = 0; i < 5; ++i) {
        game.Ui.FindControl("sandbox_spawnOwn")->Submit();
        game.Run(0.5);
        const auto& selected = game.Fight().Controls.Selection.SelectedUnits();
        ASSERT_EQ(selected.size(), 1u);
        EXPECT_EQ(std::ranges::count(former, selected.front()), 0);
        former.push_back(selected.front());
    }
}

TEST(PanelsTests, ATransportOffersItsSeatsToSoldiers) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    Match::WorldPosition place = game.FindOwn("ConstructionYard")->Position;
    place.Z -= 60;
    game.Fight().Scene.Camera.SetTarget(place);
    for (const char* type : {"APC", "Minigunner", "HeavyTank"}) {
        game.Fight().Match().Sandbox()->TrySpawn(type, Match::SandboxSpawnSide::Own, 1, place);
        place.X += 15;
        game.Run(0.5);
    }
    const Engine::Element& hint = *game.CanvasOf("Order hint").Children().front();
    const auto isOffered = [&](Name type) {
        game.Fight().Controls.Selection.SelectUnits({game.FindOwn(type)->Key}, false);
        game.Devices.Mouse.Position = *game.Fight().Scene.Camera.TryWorldToScreen(game.FindOwn("APC")->Position);
        game.Run(0.3);
        return hint.IsSelfActive();
    };
    EXPECT_TRUE(isOffered("Minigunner"));
    EXPECT_FALSE(isOffered("HeavyTank"));
}

TEST(PanelsTests, WhoeverWantsToSeeOnlyTheBattleSeesNoLesson) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Run(0.5);
    for (const bool isShown : {false, true}) {
        game.Press(Engine::Key::U);
        EXPECT_EQ(game.Ui.FindControl("training_menu_showMe") != nullptr, isShown);
    }
}

TEST(PanelsTests, WhoeverHidesThePanelsByAccidentReadsHowToBringThemBack) {
    WindowlessGame game;
    game.Run(0.5);
    const Engine::Element& note = *game.CanvasOf("Hud switch").SafeArea().Children().front();
    EXPECT_FALSE(note.IsSelfActive());
    game.Press(Engine::Key::U);
    EXPECT_TRUE(note.IsSelfActive());
    game.Run(10);
    EXPECT_FALSE(note.IsSelfActive()) << "whoever meant it wants to see only the battle";
}

TEST(PanelsTests, AClickThatOrdersInsteadOfSelectingIsToldBefore) {
    WindowlessGame game;
    game.Run(0.5);
    const Match::WorldPosition place = game.FindOwn("Harvester")->Position;
    game.Fight().Scene.Camera.SetTarget(place);
    game.Fight().Controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    game.Run(0.2);
    const Engine::Element& hint = *game.CanvasOf("Order hint").Children().front();
    for (const char* order : {"order_attackMove", "order_reverse"}) {
        game.Devices.Mouse.Position = *game.Fight().Scene.Camera.TryWorldToScreen(place);
        game.Run(0.2);
        EXPECT_FALSE(hint.IsSelfActive()) << order;
        game.Ui.FindControl(order)->Submit();
        game.Run(0.2);
        EXPECT_TRUE(hint.IsSelfActive()) << order;
        game.Fight().Controls.LetGo();
    }
}

TEST(PanelsTests, WhatThePointerRestsOnIsNamedUntilItHasBeenRead) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    const Match::WorldPosition place{yard.X, 0, yard.Z + 60};
    game.Fight().Scene.Camera.SetTarget(place);
    ASSERT_EQ(game.Fight().Match().Sandbox()->TrySpawn("HeavyTank", Match::SandboxSpawnSide::Target, 1, place).Spawned,
              1);
    game.Run(0.5);
    const auto& entities = *game.Picture().View->Entities;
    const auto tank = std::ranges::find(entities, 2, [](const auto& entity) { return entity->Team; });
    ASSERT_NE(tank, entities.end());
    const Engine::Element& hint = *game.CanvasOf("Order hint").Children().front();
    game.Devices.Mouse.Position = *game.Fight().Scene.Camera.TryWorldToScreen((*tank)->Position);
    game.Run(3);
    EXPECT_TRUE(hint.IsSelfActive());
    game.Run(5);
    EXPECT_FALSE(hint.IsSelfActive()) << "it would cover the fight";
    game.Devices.Mouse.Position.x += 1;
    game.Run(0.2);
    EXPECT_TRUE(hint.IsSelfActive()) << "whoever asks again is told";
}

TEST(PanelsTests, HarvestersThatStandIdleAreToldOnce) {
    WindowlessGame game;
    game.Run(1);
    PanelsApart panels(game);
    Match::PlayerPicture picture = game.Picture();
    ASSERT_FALSE(picture.Harvesters->empty());
    const auto canvases = panels.Ui.Canvases();
    const Engine::Element& banner =
        *(*std::ranges::find(canvases, "Alerts", &Engine::Canvas::Name))->SafeArea().Children().front();
    // The goal has been read by then.
    constexpr double Later = 100;
    game.Scene.Time().UnscaledNow += Later;
    const auto isTold = [&](Match::HarvesterState state, double seconds) {
        std::vector<Match::HarvesterSnapshot> harvesters = *picture.Harvesters;
        harvesters.front().State = state;
        picture.Harvesters = Share(std::move(harvesters));
        picture.ElapsedSeconds += seconds;
        panels.Present(picture);
        panels.Frame();
        const bool isShown = banner.IsSelfActive();
        game.Scene.Time().UnscaledNow += Later;
        panels.Frame();
        return isShown;
    };
    using enum Match::HarvesterState;
    isTold(Harvesting, 0);
    EXPECT_FALSE(isTold(Idle, 20));
    EXPECT_TRUE(isTold(Idle, 20));
    EXPECT_FALSE(isTold(Idle, 200)) << "once is enough";
    EXPECT_FALSE(isTold(MovingToField, 200));
    EXPECT_TRUE(isTold(Waiting, 40));

    picture.Crystal = EmptyList<Match::ResourceCellSnapshot>();
    for (const bool isNews : {true, false}) {
        isTold(Harvesting, 0);
        EXPECT_EQ(isTold(Idle, 40), isNews) << "it grows back bit by bit";
    }
}

TEST(PanelsTests, AnAlarmIsInNobodysWayWhereItLeads) {
    WindowlessGame game;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    const Engine::Element& banner = *game.CanvasOf("Alerts").SafeArea().Children().front();
    for (const double away : {0, 400}) {
        scene.Camera.SetTarget({yard.X + away, 0, yard.Z});
        game.Run(1);
        scene.Alerted.Raise({.Place = yard, .Of = Presentation::BaseAlert::Victim::Base});
        game.Run(0.2);
        const Engine::Rectangle bounds = banner.ScreenBounds();
        EXPECT_TRUE(banner.IsSelfActive());
        EXPECT_EQ(game.Ui.IsOverInterface({bounds.X + bounds.Width / 2, bounds.Y + bounds.Height / 2}), away > 0);
    }
}

TEST(PanelsTests, AMouseCanLetGoOfWhatItPlaces) {
    WindowlessGame game;
    game.Run(0.5);
    game.Ui.FindControl("PowerPlant")->Submit();
    game.Frame();
    ASSERT_TRUE(game.Fight().Controls.Tool());
    game.Ui.FindControl("placeCancel")->Submit();
    EXPECT_FALSE(game.Fight().Controls.Tool());
    game.Frame();
    EXPECT_FALSE(game.Ui.FindControl("placeCancel"));
}

TEST(PanelsTests, EscapeLetsGoOfWhatIsPlacedBeforeAPausedBattleGoesOn) {
    WindowlessGame game;
    game.Run(0.5);
    game.Press(Engine::Key::Escape);
    game.Ui.FindControl("PowerPlant")->Submit();
    game.Frame();
    ASSERT_TRUE(game.Fight().Controls.Tool());
    game.Press(Engine::Key::Escape);
    EXPECT_FALSE(game.Fight().Controls.Tool());
    EXPECT_TRUE(game.Fight().IsMenuOpen());
    game.Press(Engine::Key::Escape);
    EXPECT_FALSE(game.Fight().IsMenuOpen());
}

TEST(PanelsTests, WhatIsPlacedGoesWithItsPanels) {
    const auto place = [](WindowlessGame& game) {
        game.Run(0.5);
        game.Ui.FindControl("PowerPlant")->Submit();
        game.Devices.Mouse.Position = {500, 400};
        game.Frame();
        ASSERT_TRUE(game.Fight().Controls.Tool());
    };
    const auto expectNothing = [](WindowlessGame& game, const char* after) {
        game.Run(0.2);
        EXPECT_FALSE(game.Fight().Controls.Tool()) << after;
        EXPECT_FALSE(game.Fight().Scene.Cursor.GetNode().FindChild("Site")->IsActive()) << after;
    };
    WindowlessGame game;
    place(game);
    UI::SetLanguage(UiLocale::Ro);
    expectNothing(game, "another language");
    UI::SetLanguage(UiLocale::En);
    place(game);
    game.Fight().Match().Forfeit();
    game.Run(3);
    expectNothing(game, "the end of the match");

    WindowlessGame sandbox(Match::MatchKind::Sandbox);
    place(sandbox);
    sandbox.Game.ShowLobby();
    sandbox.Run(0.2);
    EXPECT_FALSE(sandbox.Game.CurrentBattle());
    EXPECT_EQ(game.Scene.FaultCount() + sandbox.Scene.FaultCount(), 0);
}

TEST(PanelsTests, PanelsThatWereHiddenStaySoInAnotherLanguage) {
    WindowlessGame game;
    game.Run(0.5);
    game.Press(Engine::Key::U);
    UI::SetLanguage(UiLocale::Ro);
    UI::SetLanguage(UiLocale::En);
    game.Frame();
    EXPECT_FALSE(game.Ui.FindControl("PowerPlant"));
}

TEST(PanelsTests, ToolsThatWereFoldedStaySoInAnotherLanguage) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    ASSERT_TRUE(game.Ui.FindControl("sandbox_reset"));
    game.Ui.FindControl("sandbox_tools")->Submit();
    UI::SetLanguage(UiLocale::Ro);
    UI::SetLanguage(UiLocale::En);
    game.Frame();
    EXPECT_FALSE(game.Ui.FindControl("sandbox_reset"));
}

TEST(PanelsTests, ALessonInAnotherLanguageLeavesTheViewWhereItIs) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Run(0.5);
    const Presentation::RtsCamera& camera = game.Fight().Scene.Camera;
    game.Fight().Scene.Camera.SetTarget({camera.GroundTarget().x + 40, 0, camera.GroundTarget().z + 40});
    game.Run(1);
    const Engine::Vector3 before = camera.GroundTarget();
    UI::SetLanguage(UiLocale::Ro);
    game.Run(1);
    EXPECT_LT(glm::distance(camera.GroundTarget(), before), 0.01f);
    UI::SetLanguage(UiLocale::En);
}

TEST(PanelsTests, TheGoalOfAMatchStaysUntilItCanBeRead) {
    WindowlessGame game;
    game.Run(1);
    Engine::Canvas& alerts = game.CanvasOf("Alerts");
    const auto isTold = [&] { return alerts.IsSelfActive() && alerts.SafeArea().Children().front()->IsSelfActive(); };
    game.Frame(20);
    EXPECT_TRUE(isTold()) << "in the first two pictures";
    game.Press(Engine::Key::Escape);
    game.Run(20);
    EXPECT_FALSE(isTold());
    game.Press(Engine::Key::Escape);
    game.Run(0.2);
    EXPECT_TRUE(isTold());
}

TEST(PanelsTests, OnlyAStrikeThatMayHitTheirTeamAlarmsPlayers) {
    WindowlessGame game;
    game.Run(1);
    PanelsApart panels(game);
    const auto canvases = panels.Ui.Canvases();
    Engine::Canvas& alerts = **std::ranges::find(canvases, "Alerts", &Engine::Canvas::Name);
    const auto isAlarm = [&](const Match::WorldPosition& place) {
        Match::PlayerPicture picture = game.Picture();
        Match::ViewProjection view = *picture.View;
        view.AbilityReadouts = ShareOrEmpty(std::vector<Match::AbilityReadout>{
            {.Kind = Match::CommandKind::IonStrike, .Position = place, .ImpactAt = view.ServerTime + 1}});
        picture.View = std::make_shared<const Match::ViewProjection>(view);
        panels.Present(picture);
        const auto& text =
            dynamic_cast<const Engine::Label&>(*alerts.SafeArea().Children().front()->Children().front());
        return text.GetText().starts_with(UI::Text("strikeComing"));
    };
    const Match::WorldPosition home = game.FindOwn("ConstructionYard")->Position;
    const auto& map = *game.Fight().Match().Map();
    EXPECT_FALSE(isAlarm({map.MapWidth() - home.X, 0, map.MapHeight() - home.Z})) << "an ally's, on the enemy";
    EXPECT_TRUE(isAlarm(home));
}

TEST(PanelsTests, WhoLosesTheirBaseBeforeTheirAlliesIsToldWhatThatMeans) {
    for (const bool hasAlly : {true, false}) {
        WindowlessGame game;
        game.Run(1);
        PanelsApart panels(game);
        panels.Present();
        Match::PlayerPicture picture = game.Picture();
        Match::ViewProjection view = *picture.View;
        std::vector<std::shared_ptr<const Match::ViewEntity>> entities = *view.Entities;
        const auto yard = std::ranges::find(entities, game.FindOwn("ConstructionYard")->Key,
                                            [](const auto& entity) { return entity->Key; });
        Match::ViewEntity other = **yard;
        other.Owner = 99;
        other.Team = hasAlly ? other.Team : 2;
        *yard = std::make_shared<const Match::ViewEntity>(other);
        view.Entities = ShareOrEmpty(std::move(entities));
        picture.View = std::make_shared<const Match::ViewProjection>(view);
        panels.Present(picture);
        panels.Frame();
        const auto canvases = panels.Ui.Canvases();
        Engine::Canvas& news = **std::ranges::find(canvases, "News", &Engine::Canvas::Name);
        const auto& lines = news.SafeArea().Children().front()->Children();
        EXPECT_EQ(std::ranges::any_of(lines, &Engine::Element::IsSelfActive), hasAlly);
    }
}

TEST(PanelsTests, OneLineTellsWhatAllWrecksHaveBroughtIn) {
    WindowlessGame game;
    PanelsApart panels(game);
    for (const double credits : {90.0, 90.0, 250.0}) {
        game.Fight().Match().Salvaged.Raise(credits);
        panels.Frame();
    }
    const auto canvases = panels.Ui.Canvases();
    Engine::Canvas& news = **std::ranges::find(canvases, "News", &Engine::Canvas::Name);
    const auto& lines = news.SafeArea().Children().front()->Children();
    EXPECT_EQ(std::ranges::count_if(lines, &Engine::Element::IsSelfActive), 1);
    EXPECT_EQ(dynamic_cast<const Engine::Label&>(*lines[1]->Children().front()).GetText(),
              UI::Text("salvaged", {UI::CreditsText(430)}));
}

TEST(PanelsTests, ARefusalCoversNoHint) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    Match::WorldPosition place = game.FindOwn("Refinery")->Position;
    place.X += 25;
    const auto spawn = [&](const char* kind, Match::SandboxSpawnSide side) {
        EXPECT_EQ(game.Fight().Match().Sandbox()->TrySpawn(kind, side, 1, place).Spawned, 1);
        game.Run(0.5);
    };
    spawn("Medic", Match::SandboxSpawnSide::Own);
    game.Fight().Controls.Selection.SelectUnits({game.FindOwn("Medic")->Key}, false);
    spawn("HeavyTank", Match::SandboxSpawnSide::Target);
    const auto& entities = game.Fight().Scene.Entities.GetVisibleEntities();
    const auto tank = std::ranges::find(entities, Name("HeavyTank"), &Input::VisibleEntity::DefinitionId);
    ASSERT_NE(tank, entities.end());
    game.Click(Engine::MouseButton::Right, tank->Position);
    game.Run(0.3);
    const auto& hint = *game.CanvasOf("Order hint").Children().front();
    const auto& note = *game.CanvasOf("Pointer note").Children().front();
    ASSERT_TRUE(hint.IsSelfActive() && note.IsSelfActive());
    const Engine::Rectangle below = hint.ScreenBounds();
    EXPECT_GE(note.ScreenBounds().Y, below.Y + below.Height);
}

TEST(PanelsTests, InASmallWindowNothingCoversTheTools) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    const auto placeOf = [&](std::string_view canvas) {
        return game.CanvasOf(canvas).SafeArea().Children().front()->ScreenBounds();
    };
    for (const Engine::Vector2 size : {Engine::Vector2(1024, 576), {800, 600}, {620, 600}}) {
        game.Size = size;
        game.Run(0.3);
        const Engine::Rectangle credits = placeOf("Economy");
        const Engine::Rectangle tools = placeOf("Sandbox");
        EXPECT_TRUE(tools.X + tools.Width <= credits.X || tools.Y + tools.Height <= credits.Y) << size.x;
    }
}

}  // namespace
}  // namespace Ordovan::Bootstrap
