#include <gmock/gmock.h>

#include "Bootstrap/Allocations.h"
#include "Bootstrap/PanelsApart.h"
#include "Bootstrap/Recruit.h"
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

TEST(PanelsTests, WhoeverWantsToSeeOnlyTheBattleSeesNoLesson) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Run(0.5);
    for (const bool isShown : {false, true}) {
        game.Press(Engine::Key::U);
        EXPECT_EQ(game.Ui.FindControl("training_menu_retry") != nullptr, isShown);
    }
}

TEST(PanelsTests, ABeaconStandsWhereALessonSendsThePlayer) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Run(0.5);
    const Match::TrainingLesson& lesson = *game.Fight().Match().Lesson();
    const Engine::Node& beacon = *game.Fight().GetNode().FindChild("Beacon")->FindChild("TrainingBeacon");
    const auto isAt = [](const Engine::Vector3& place, const Match::WorldPosition& expected) {
        return Match::GroundDistance({place.x, 0, place.z}, expected) < 0.1;
    };
    EXPECT_TRUE(isAt(beacon.Position(), lesson.Anchors()->Squad));
    game.Fight().Controls.Selection.SelectUnits({lesson.Snapshot().Scenario.MarkedUnit}, false);
    game.Run(0.5);
    EXPECT_TRUE(isAt(beacon.Position(), lesson.Anchors()->Target));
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

TEST(PanelsTests, EachAlertOutOfSightIsShownForFourSecondsAndAClickLooksThere) {
    WindowlessGame game;
    game.Devices.Mouse.Present = true;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    scene.Camera.SetTarget({yard.X + 400, 0, yard.Z});
    const Engine::Element& banner = *game.CanvasOf("Alerts").SafeArea().Children().front();
    const auto& text = dynamic_cast<const Engine::Label&>(*banner.Children().front());
    for (int blow = 0; blow < 5; ++blow) {
        scene.Alerted.Raise({.Place = yard, .Of = Presentation::BaseAlert::Victim::Base});
        game.Run(3.5);
        EXPECT_TRUE(banner.IsSelfActive()) << blow;
        EXPECT_EQ(text.GetText(), UI::Text("baseUnderAttack") + " — " + UI::Text("alertJump"));
    }
    const Engine::Rectangle bounds = banner.ScreenBounds();
    game.Click(Engine::MouseButton::Left, Engine::Vector2(bounds.X + 20, bounds.Y + 20));
    game.Run(0.2);
    EXPECT_NEAR(scene.Camera.GroundTarget().x, yard.X, 1);
    EXPECT_FALSE(banner.IsSelfActive()) << "it would cover the attackers";
    scene.Camera.HoldBelow(yard, game.Ui.FindControl("PowerPlant")->ScreenMiddle());
    game.Run(0.2);
    EXPECT_TRUE(banner.IsSelfActive()) << "the menu covers them";
    game.Run(4);
    EXPECT_FALSE(banner.IsSelfActive());
}

TEST(PanelsTests, BaseAndHarvesterAreBothTurnedToWhenBothAreHit) {
    using Victim = Presentation::BaseAlert::Victim;
    WindowlessGame game;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    const Match::WorldPosition field{yard.X - 250, 0, yard.Z};
    const auto hit = [&](Victim of, const Match::WorldPosition& place) { scene.Alerted.Raise({place, of}); };
    scene.Camera.SetTarget({yard.X - 500, 0, yard.Z});
    const Engine::Element& banner = *game.CanvasOf("Alerts").SafeArea().Children().front();
    const auto& text = dynamic_cast<const Engine::Label&>(*banner.Children().front());
    const auto isOfBase = [&] { return text.GetText().starts_with(UI::Text("baseUnderAttack")); };

    // The base is hit all the time, in two places, and a harvester only now and then.
    std::vector<int> changes;
    for (int blow = 0; blow < 100; ++blow) {
        const std::string before = text.GetText();
        if (blow == 0 || blow == 45) {
            hit(Victim::Harvester, field);
        }
        hit(Victim::Base, {yard.X + blow % 2 * 100, 0, yard.Z});
        game.Frame(0.1);
        if (text.GetText() != before) {
            EXPECT_TRUE(changes.empty() || blow - changes.back() > 18) << "it can be read";
            changes.push_back(blow);
        }
    }
    EXPECT_EQ(changes.size(), 5u) << "the base comes first, and each harvester in between";
    EXPECT_TRUE(isOfBase());

    game.Run(5);
    hit(Victim::Harvester, field);
    hit(Victim::Base, yard);
    game.Run(7);
    EXPECT_FALSE(isOfBase() || banner.IsSelfActive());
    game.Press(Engine::Key::Space);
    EXPECT_NEAR(scene.Camera.GroundTarget().x, field.X, 1) << "as the last one said";

    hit(Victim::Base, yard);
    game.Frame();
    hit(Victim::Harvester, field);
    game.Run(2.5);
    EXPECT_TRUE(isOfBase() && banner.IsSelfActive()) << "the player sees the harvester";
}

TEST(PanelsTests, WhoeverWatchesTheirBaseBurnIsToldOfTheHarvester) {
    using Victim = Presentation::BaseAlert::Victim;
    WindowlessGame game;
    game.Run(0.5);
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    game.Fight().Scene.Alerted.Raise({{yard.X - 250, 0, yard.Z}, Victim::Harvester});
    // A slow machine draws no more often than the match tells of hits.
    for (int blow = 0; blow < 5; ++blow) {
        game.Fight().Scene.Alerted.Raise({yard, Victim::Base});
        game.Frame(0.1);
    }
    EXPECT_TRUE(game.CanvasOf("Alerts").SafeArea().Children().front()->IsSelfActive());
}

TEST(PanelsTests, ASlowFingerOnAnAlertLooksThere) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    scene.Camera.SetTarget({yard.X + 400, 0, yard.Z});
    scene.Alerted.Raise({.Place = yard, .Of = Presentation::BaseAlert::Victim::Base});
    game.Run(0.2);
    const Engine::Rectangle bounds = game.CanvasOf("Alerts").SafeArea().Children().front()->ScreenBounds();
    const Engine::Vector2 finger(bounds.X + 20, bounds.Y + 20);
    game.Devices.Touches = {{0, finger, Engine::TouchPhase::Began}};
    game.Frame();
    game.Devices.Touches = {{0, finger, Engine::TouchPhase::Stationary}};
    game.Run(0.8);
    game.Devices.Touches = {{0, finger, Engine::TouchPhase::Ended}};
    game.Frame();
    EXPECT_NEAR(scene.Camera.GroundTarget().x, yard.X, 1);
}

TEST(PanelsTests, AnAlertTakesNoOrderAndNoPlaceFromTheBattleBelow) {
    WindowlessGame game;
    game.Devices.Mouse.Present = true;
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::EntityKey harvester = game.FindOwn("Harvester")->Key;
    game.Fight().Controls.Selection.SelectUnits({harvester}, false);
    scene.Alerted.Raise({.Place = {}, .Of = Presentation::BaseAlert::Victim::Base});
    game.Run(0.2);
    const Engine::Rectangle bounds = game.CanvasOf("Alerts").SafeArea().Children().front()->ScreenBounds();
    const Engine::Vector2 below(bounds.X + 20, bounds.Y + 20);
    const Engine::Vector3 before = scene.Camera.GroundTarget();
    std::vector<Match::WorldPosition> orders;
    game.Fight().Controls.Orders.GroundOrderIssued = [&](const Match::WorldPosition& place, bool) {
        orders.push_back(place);
    };
    game.Click(Engine::MouseButton::Right, below);
    EXPECT_EQ(orders.size(), 1u);
    game.Ui.FindControl("order_attackMove")->Submit();
    game.Run(0.5);
    game.Click(Engine::MouseButton::Left, below);
    EXPECT_EQ(orders.size(), 2u);
    game.Ui.FindControl("PowerPlant")->Submit();
    game.Frame();
    EXPECT_FALSE(game.Ui.IsOverInterface(below));
    EXPECT_EQ(scene.Camera.GroundTarget(), before);
}

TEST(PanelsTests, ARightClickWithTheMouseLeavesAGroupAsItIs) {
    for (const bool touch : {false, true}) {
        WindowlessGame game;
        game.Devices.InUse = touch ? Engine::Device::Touchscreen : Engine::Device::Mouse;
        Input::SelectionState& selection = game.Fight().Controls.Selection;
        game.Run(0.5);
        const Match::EntityKey harvester = game.FindOwn("Harvester")->Key;
        selection.SelectUnits({harvester}, false);
        selection.SaveGroup(1);
        game.Run(0.3);
        selection.SelectUnits({game.FindOwn("ConstructionYard")->Key}, false);
        game.Ui.ClickAt(game.Ui.FindControl("Group 1")->ScreenMiddle(), Engine::MouseButton::Right);
        EXPECT_EQ(selection.Group(1).front() == harvester, !touch);
    }
}

TEST(PanelsTests, GroupsStayBelowAFingerWhileOthersCome) {
    for (const Engine::Vector2 size : {Engine::Vector2(667, 375), {844, 390}, {360, 640}, {1280, 720}}) {
        WindowlessGame game;
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.Size = size;
        game.Run(0.5);
        Input::SelectionState& selection = game.Fight().Controls.Selection;
        selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
        // The first one has fallen.
        selection.SaveGroup(2);
        game.Run(0.3);
        const Engine::Selectable& group = *game.Ui.FindControl("Group 2");
        const Engine::Vector2 place = group.ScreenMiddle();
        for (const Engine::Vector2 way : {Engine::Vector2(0, -45), {45, 0}}) {
            EXPECT_FALSE(game.Ui.IsOverInterface(place + way)) << "ground, while there is no other";
        }
        for (const char* next : {"ConstructionYard", "Refinery", "PowerPlant"}) {
            selection.SelectUnits({game.FindOwn(next)->Key}, false);
            game.Run(0.3);
            EXPECT_EQ(group.ScreenMiddle(), place) << next;
            EXPECT_TRUE(game.Ui.IsOverInterface(place + Engine::Vector2(32.5f, 0))) << "between two of them";
            game.Ui.FindControl("groupAddHint")->Submit();
            game.Run(0.3);
            EXPECT_EQ(group.ScreenMiddle(), place) << next;
        }
    }
}

TEST(PanelsTests, WhoeverFallsMovesNeitherPortraitsNorOrders) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    Input::SelectionState& selection = game.Fight().Controls.Selection;
    const Match::WorldPosition home = game.FindOwn("ConstructionYard")->Position;
    for (const auto& [kind, count] : {std::pair("HeavyTank", 1), {"Minigunner", 5}}) {
        game.Fight().Match().Sandbox()->TrySpawn(kind, Match::SandboxSpawnSide::Own, count, home);
    }
    game.Run(0.5);
    std::vector<Match::EntityKey> units;
    for (const Input::VisibleEntity& unit : game.Fight().Scene.Entities.GetVisibleEntities()) {
        if (unit.DefinitionId == "Minigunner") {
            units.push_back(unit.Key);
        }
    }
    const Match::EntityKey tank = game.FindOwn("HeavyTank")->Key;
    units.insert(units.begin() + 1, tank);
    selection.SelectUnits(units, false);
    selection.SaveGroup(1);
    game.Run(0.3);
    const Engine::Element& portrait = *game.CanvasOf("Selection").SafeArea().Children().front()->Children().front();
    const auto& count = dynamic_cast<const Engine::Label&>(*portrait.Children()[1]);
    const auto& group = dynamic_cast<const Engine::Image&>(*game.Ui.FindControl("Group 1"));
    const Engine::Color mark = group.Shape().Line;
    const Engine::Vector2 stop = game.Ui.FindControl("order_stop")->ScreenMiddle();
    ASSERT_EQ(count.GetText(), "5");
    const auto kill = [&](const Match::EntityKey& unit) {
        const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
        const_cast<Rules::MatchRules&>(match.Rules())
            .Combat.ApplyHazardDamage(unit, 1e6, Match::DamageCause::Cannon, {});
        for (int frame = 0; frame < 5; ++frame) {
            game.Frame(0.2);
            EXPECT_NE(count.GetText(), "1") << "the tank has taken the place of the soldiers";
            EXPECT_EQ(group.Shape().Line, mark) << "the whole group is still selected";
        }
    };
    kill(units.front());
    EXPECT_EQ(count.GetText(), "4");
    kill(tank);
    EXPECT_EQ(selection.SelectedUnits().size(), 4u);
    EXPECT_EQ(game.Ui.FindControl("order_stop")->ScreenMiddle(), stop) << "nobody is left who could reverse";
}

TEST(PanelsTests, TheMinimapPulsesWhereSomebodyIsHitAgainAndAgain) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    std::vector<const Engine::Element*> rings;
    for (const auto& part : game.CanvasOf("Minimap").SafeArea().Children().front()->Children().front()->Children()) {
        if (part->Name() == "Ring") {
            rings.push_back(&*part);
        }
    }
    float largest = 0;
    for (int blow = 0; blow < 15; ++blow) {
        game.Fight().Scene.Alerted.Raise({.Place = {200, 0, 200}});
        game.Frame(0.1);
        for (const Engine::Element* ring : rings) {
            largest = std::max(largest, ring->IsSelfActive() ? ring->Size().x : 0);
        }
    }
    EXPECT_GT(largest, 22);
}

TEST(PanelsTests, AFullSandboxOffersNoMoreBuildings) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Devices.Mouse.Present = true;
    game.Run(0.2);
    const BuildingDefinition& plant = BuildingDefinitions::Get("PowerPlant");
    const Match::CellCoordinate site = FindSite(game.Fight().Match(), plant.Id.Text()).value();
    const Match::CellRectangle cells{site.X, site.Z, plant.FootprintX, plant.FootprintZ};
    const Match::WorldPosition place = cells.Centre(game.Fight().Match().Map()->GridSize());
    game.Fight().Scene.Camera.SetTarget(place);
    game.Ui.FindControl("PowerPlant")->Submit();
    game.Devices.Mouse.Position = *game.Fight().Scene.Camera.TryWorldToScreen(place);
    const Engine::Element& note = *game.CanvasOf("Pointer note").Children().front();
    game.Run(0.2);
    EXPECT_FALSE(note.IsSelfActive());
    const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
    auto& buildings = const_cast<Rules::MatchRules&>(match.Rules()).Buildings;
    for (int i = 0; buildings.BuildingCount() < ModeDefinitions::Sandbox.BuildingLimit; ++i) {
        buildings.TryCreateStartingBuilding(game.Picture().Player.Owner, "Wall", {i % 90, i / 90});
    }
    game.Run(0.2);
    ASSERT_TRUE(note.IsSelfActive());
    EXPECT_EQ(dynamic_cast<const Engine::Label&>(*note.Children().front()).GetText(),
              UI::RefusalText(Match::SafeRefusal::BuildingLimit));
    EXPECT_THAT(game.Ui.FindControl("PowerPlant")->Hint(),
                testing::HasSubstr(UI::RefusalText(Match::SafeRefusal::BuildingLimit)));
}

TEST(PanelsTests, AFullSandboxOffersNoMoreUnits) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Ui.FindControl("menuVehicles")->Submit();
    game.Run(0.2);
    const std::string refusal = UI::RefusalText(Match::SafeRefusal::UnitLimit);
    const auto hint = [&] {
        // The tools have a button of the same name.
        const auto controls = game.Ui.Controls();
        return (*std::ranges::find_if(controls,
                                      [](const Engine::Selectable* control) {
                                          return control->Name() == "Harvester" && control->Root().Name() == "Sidebar";
                                      }))
            ->Hint();
    };
    EXPECT_THAT(hint(), testing::Not(testing::HasSubstr(refusal)));
    Match::SandboxTools& tools = *game.Fight().Match().Sandbox();
    for (int i = 0; tools.UnitCount() < ModeDefinitions::Sandbox.UnitLimit; ++i) {
        tools.TrySpawn("Minigunner", Match::SandboxSpawnSide::Own, 1, {100.0 + i % 20 * 20, 0, 100.0 + i / 20 * 20});
    }
    game.Run(0.2);
    EXPECT_THAT(hint(), testing::HasSubstr(refusal));
}

TEST(PanelsTests, AClickThatOrdersInsteadOfSelectingIsToldBefore) {
    WindowlessGame game;
    game.Run(0.5);
    const Match::WorldPosition place = game.FindOwn("Harvester")->Position;
    game.Fight().Scene.Camera.SetTarget(place);
    game.Fight().Controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    game.Run(0.2);
    const Engine::Element& card = *game.CanvasOf("Order hint").Children().front();
    const auto& hint = dynamic_cast<const Engine::Label&>(*card.Children().back());
    for (const auto& [order, told] :
         {std::pair("order_attackMove", "nextAttackMove"), {"order_reverse", "nextReverse"}}) {
        game.PointAt(place);
        game.Run(0.2);
        EXPECT_NE(hint.GetText(), UI::Text(told));
        game.Ui.FindControl(order)->Submit();
        game.Run(0.2);
        EXPECT_EQ(hint.GetText(), UI::Text(told));
        game.Fight().Controls.LetGo();
    }
}

TEST(PanelsTests, TheHintMovesWithThePointerOnAFastScreen) {
    WindowlessGame game;
    game.Run(0.5);
    game.Fight().Controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    game.Devices.Mouse.Inside = true;
    game.Devices.Mouse.Position = {500, 400};
    game.Run(0.2);
    const Engine::Element& card = *game.CanvasOf("Order hint").Children().front();
    const float& pointer = game.Devices.Mouse.Position.x;
    const float gap = card.ScreenBounds().X - pointer;
    ASSERT_TRUE(card.IsVisible());
    for (int frame = 0; frame < 6; ++frame) {
        game.Devices.Mouse.Position.x += 10;
        game.Frame(1.0 / 240);
        EXPECT_NEAR(card.ScreenBounds().X - pointer, gap, 1);
    }
}

TEST(PanelsTests, BesideThePointerStandsWhatAnOrderThereWouldDo) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    const Match::WorldPosition place{yard.X, 0, yard.Z + 60};
    game.Fight().Scene.Camera.SetTarget(place);
    using enum Match::SandboxSpawnSide;
    ASSERT_EQ(game.Fight().Match().Sandbox()->TrySpawn("HeavyTank", Target, 1, place).Spawned, 1);
    ASSERT_EQ(game.Fight().Match().Sandbox()->TrySpawn("APC", Own, 1, {place.X + 25, 0, place.Z}).Spawned, 1);
    game.Run(0.5);
    const auto& entities = *game.Picture().View->Entities;
    const auto tank = std::ranges::find(entities, 2, [](const auto& entity) { return entity->Team; });
    ASSERT_NE(tank, entities.end());
    const Match::WorldPosition enemy = (*tank)->Position;
    const Input::VisibleEntity* found = game.FindOwn("APC");
    ASSERT_TRUE(found);
    const Input::VisibleEntity carrier = *found;
    const Engine::Element& card = *game.CanvasOf("Order hint").Children().front();
    const auto orderAt = [&](const Match::WorldPosition& point) {
        game.PointAt(point);
        // However long it rests.
        game.Run(8);
        const auto& order = dynamic_cast<const Engine::Label&>(*card.Children().back());
        return card.IsSelfActive() && order.IsSelfActive() ? order.GetText() : "";
    };
    const Match::WorldPosition bare{place.X - 25, 0, place.Z};
    const Match::WorldPosition mine{place.X, 0, place.Z + 25};
    const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
    const double grid = match.Map()->GridSize();
    const_cast<Rules::MatchRules&>(match.Rules())
        .Buildings.TryCreateStartingBuilding((*tank)->Owner, "Mine",
                                             {static_cast<int>(mine.X / grid), static_cast<int>(mine.Z / grid)});
    EXPECT_EQ(orderAt(bare), "");
    EXPECT_EQ(orderAt(mine), "");
    EXPECT_EQ(orderAt(enemy), UI::Text("attackHint"));
    EXPECT_EQ(orderAt(carrier.Position), UI::Text("loadHint"));
    game.Fight().Controls.Selection.SelectUnits({carrier.Key}, false);
    EXPECT_EQ(orderAt(bare), UI::Text("moveHint"));
    EXPECT_EQ(orderAt(mine), UI::Text("moveHint")) << "nobody can shoot at it";
    game.Fight().Controls.Orders.Next.Queue = true;
    EXPECT_EQ(orderAt(bare), UI::Text("nextQueued"));
    EXPECT_EQ(orderAt(enemy), UI::Text("attackHint")) << "at once";
    game.Devices.Mouse.Inside = false;
    game.Run(0.2);
    EXPECT_FALSE(card.IsSelfActive()) << "the mouse has left the window";
}

TEST(PanelsTests, AYardTellsHowAMatchIsWonWhereSomebodyWins) {
    for (const auto& [kind, isTold] : {std::pair(Match::MatchKind::Normal, true), {Match::MatchKind::Sandbox, false}}) {
        WindowlessGame game(kind);
        game.Run(0.5);
        game.PointAt(game.FindOwn("ConstructionYard")->Position);
        game.Run(0.2);
        const Engine::Element& card = *game.CanvasOf("Order hint").Children().front();
        const std::string& name = dynamic_cast<const Engine::Label&>(*card.Children().front()).GetText();
        EXPECT_THAT(name, testing::StartsWith("Construction Yard"));
        EXPECT_EQ(name.ends_with(UI::AboutText(Faction::Vanguard, "ConstructionYard")), isTold);
    }
}

TEST(PanelsTests, ASecondClickStillMeetsWhoeverStandsWhereTheirCardAppears) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Devices.Mouse.Present = true;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    for (const double aside : {0.0, 60.0}) {
        game.Fight().Match().Sandbox()->TrySpawn("MediumTank", Match::SandboxSpawnSide::Own, 1,
                                                 {yard.X + aside, 0, yard.Z + 60});
    }
    game.Run(0.5);
    const Engine::Vector2 place(640, 40);
    game.Fight().Scene.Camera.HoldBelow(game.FindOwn("MediumTank")->Position, place);
    game.Run(0.5);
    const auto& selected = game.Fight().Controls.Selection.SelectedUnits();
    game.Click(Engine::MouseButton::Left, place);
    ASSERT_EQ(selected.size(), 1u);
    game.Frame(0.1);
    ASSERT_FALSE(game.Ui.HitsAt(place).empty());
    game.Click(Engine::MouseButton::Left, place);
    EXPECT_EQ(selected.size(), 2u);
    game.Run(0.5);
    game.Click(Engine::MouseButton::Left, place);
    EXPECT_EQ(selected.size(), 2u) << "now it is the card that is clicked";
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

TEST(PanelsTests, WhatTheLastCreditsHavePaidForIsNotPlacedTwice) {
    for (const bool again : {false, true}) {
        WindowlessGame game;
        game.Devices.Mouse.Present = true;
        game.Run(0.5);
        const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
        auto& economy = const_cast<Rules::MatchRules&>(match.Rules()).Economy;
        const std::int64_t owner = game.Picture().Player.Owner;
        const Match::CellCoordinate site = FindSite(match, "PowerPlant").value();
        const Match::WorldPosition place = Match::CellRectangle{site.X, site.Z, 3, 3}.Centre(match.Map()->GridSize());
        ASSERT_TRUE(economy.RemoveCredits(owner, economy.GetCredits(owner)));
        game.Run(0.5);
        game.Fight().Scene.Camera.SetTarget(place);
        game.Ui.FindControl("PowerPlant")->Submit();
        economy.AddCredits(owner, BuildingDefinitions::Get("PowerPlant").Cost);
        game.Devices.Keyboard.Held.set(static_cast<std::size_t>(Engine::Key::LeftShift), again);
        game.Click(Engine::MouseButton::Left, place);
        game.Run(0.5);
        EXPECT_EQ(
            std::ranges::count(*game.Picture().Buildings, Name("PowerPlant"), &Match::BuildingSnapshot::DefinitionId),
            2);
        EXPECT_EQ(bool(game.Fight().Controls.Tool()), again);
    }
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

TEST(PanelsTests, ToolsThatWereOpenedStaySoInAnotherLanguage) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    EXPECT_FALSE(game.Ui.FindControl("sandbox_reset"));
    game.Ui.FindControl("sandbox_tools")->Submit();
    UI::SetLanguage(UiLocale::Ro);
    UI::SetLanguage(UiLocale::En);
    game.Frame();
    EXPECT_TRUE(game.Ui.FindControl("sandbox_reset"));
}

TEST(PanelsTests, ALessonInAnotherLanguageLeavesTheViewWhereItIs) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Run(0.5);
    Recruit(game.Fight().Match());
    game.Run(1);
    ASSERT_TRUE(game.FindOwn("Barracks"));
    const Presentation::RtsCamera& camera = game.Fight().Scene.Camera;
    game.Fight().Scene.Camera.SetTarget({100, 0, 700});
    game.Run(1);
    const Engine::Vector3 before = camera.GroundTarget();
    UI::SetLanguage(UiLocale::Ro);
    game.Run(1);
    EXPECT_LT(glm::distance(camera.GroundTarget(), before), 0.01f);
    UI::SetLanguage(UiLocale::En);
}

std::vector<std::string> NewsOn(const Engine::UserInterface& ui) {
    const auto canvases = ui.Canvases();
    Engine::Canvas& news = **std::ranges::find(canvases, "News", &Engine::Canvas::Name);
    std::vector<std::string> lines;
    for (const auto& card : news.SafeArea().Children().front()->Children()) {
        const auto* line = dynamic_cast<const Engine::Label*>(&*card->Children().front());
        if (card->IsSelfActive() && line) {
            lines.push_back(line->GetText());
        }
    }
    return lines;
}

/// What the news tells after one more picture.
std::vector<std::string> NewsAfter(PanelsApart& panels, Match::PlayerPicture picture,
                                   const Match::ViewProjection& view) {
    picture.View = std::make_shared<const Match::ViewProjection>(view);
    panels.Present(picture);
    panels.Frame();
    return NewsOn(panels.Ui);
}

TEST(PanelsTests, OldNewsGoWhileOthersHappenAgainAndAgain) {
    WindowlessGame game;
    const auto salvage = [&](double credits) {
        game.Fight().Match().Salvaged.Raise(credits);
        game.Run(2);
    };
    salvage(100);
    salvage(20);
    EXPECT_EQ(NewsOn(game.Ui).size(), 2u);
    for (int i = 0; i < 3; ++i) {
        salvage(100);
    }
    EXPECT_THAT(NewsOn(game.Ui), testing::ElementsAre("4 × " + UI::Text("salvaged", {"100"})));
}

TEST(PanelsTests, AStormIsToldWhenItBeginsAndWhenItEnds) {
    WindowlessGame game;
    game.Run(1);
    PanelsApart panels(game);
    const auto see = [&](bool isStormy) {
        Match::ViewProjection view = *game.Picture().View;
        view.Storm = Match::IonStormSnapshot{.Active = isStormy};
        return NewsAfter(panels, game.Picture(), view);
    };
    EXPECT_THAT(see(false), testing::IsEmpty());
    see(true);
    EXPECT_THAT(see(true), testing::ElementsAre(UI::Text("stormBegins")));
    EXPECT_THAT(see(false), testing::ElementsAre(UI::Text("stormBegins"), UI::Text("stormEnds")));
}

TEST(PanelsTests, AStrikeIsToldWithWhatItHasDestroyed) {
    WindowlessGame game;
    game.Run(1);
    PanelsApart panels(game);
    const auto land = [&](std::int64_t owner) {
        using enum Match::CombatReadoutKind;
        Match::ViewProjection view = *game.Picture().View;
        view.AbilityReadouts = Share<Match::AbilityReadout>(
            {{.Kind = Match::CommandKind::IonStrike, .Owner = owner, .Event = Match::StrikeEvent::Nuke}});
        view.Readouts = Share<Match::ProjectedReadout>({{.Kind = Hit, .Cause = Match::DamageCause::Nuke},
                                                        {.Kind = Destroyed, .Cause = Match::DamageCause::Nuke},
                                                        {.Kind = Destroyed, .Cause = Match::DamageCause::Nuke},
                                                        {.Kind = Destroyed, .Cause = Match::DamageCause::Cannon}});
        return NewsAfter(panels, game.Picture(), view);
    };
    EXPECT_THAT(land(0), testing::IsEmpty()) << "somebody else's";
    EXPECT_THAT(land(game.Picture().Player.Owner), testing::ElementsAre(UI::Text("strikeHit", {"2"})));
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
    game.Ui.FindControl("sandbox_tools")->Submit();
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
