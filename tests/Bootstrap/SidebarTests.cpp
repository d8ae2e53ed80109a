#include <gtest/gtest.h>

#include "Bootstrap/Recruit.h"
#include "Bootstrap/WindowlessGame.h"
#include "Engine/Ui/Controls/ScrollView.h"

namespace Ordovan::Bootstrap {
namespace {

Match::EntityKey BuildBarracks(WindowlessGame& game) {
    game.Run(0.5);
    Recruit(game.Fight().Match());
    game.Run(25);
    return FindBuilding(game.Fight().Match(), "Barracks")->Key;
}

std::vector<Engine::Selectable*> RowsOfQueue(const WindowlessGame& game) {
    std::vector<Engine::Selectable*> buttons = game.Ui.Controls();
    std::erase_if(buttons, [](const auto* control) { return control->Name() != "queueCancel"; });
    return buttons;
}

/// What the player sees of the list that it is in.
Engine::Rectangle ListAround(const Engine::Element& control) {
    const Engine::Element* part = &control;
    while (!dynamic_cast<const Engine::ScrollView*>(part)) {
        part = part->Parent();
    }
    return part->ScreenBounds();
}

/// A finger rests there for so long.
void Tap(WindowlessGame& game, Engine::Vector2 place, double seconds) {
    game.Devices.Touches = {{1, place, Engine::TouchPhase::Began}};
    game.Frame();
    game.Devices.Touches.front().Phase = Engine::TouchPhase::Stationary;
    game.Run(seconds);
    game.Devices.Touches.front().Phase = Engine::TouchPhase::Ended;
    game.Frame();
    game.Devices.Touches.clear();
}

TEST(SidebarTests, WhoeverClicksOnWhatTheyCantHaveReadsWhyBesideTheMenu) {
    WindowlessGame game;
    game.Ui.FindControl("menuVehicles")->Submit();
    game.Run(0.1);
    const Engine::Element& note = *game.CanvasOf("Pointer note").Children().front();
    const Engine::Rectangle card = game.Ui.FindControl("HeavyTank")->ScreenBounds();
    game.Devices.Mouse.Present = true;
    // Its hint was read first, and goes with the click.
    game.Devices.Mouse.Position = {card.X + card.Width / 2, card.Y + card.Height / 2};
    game.Run(1);
    EXPECT_FALSE(note.IsSelfActive());
    game.Click(Engine::MouseButton::Left, game.Devices.Mouse.Position);
    EXPECT_TRUE(note.IsSelfActive());
    EXPECT_LE(note.ScreenBounds().X + note.ScreenBounds().Width, card.X);
    game.Devices.Mouse.Position.y += card.Height;
    game.Run(0.2);
    EXPECT_FALSE(note.IsSelfActive()) << "the hint of the next card comes";
    game.Press(Engine::Key::Escape);
    game.Click(Engine::MouseButton::Left, Engine::Vector2(card.X + card.Width / 2, card.Y + card.Height / 2));
    game.Frame();
    ASSERT_TRUE(note.IsSelfActive());
    const Engine::Element& menu = *game.CanvasOf("Pause").SafeArea().Children().front();
    EXPECT_LE(note.ScreenBounds().X + note.ScreenBounds().Width, menu.ScreenBounds().X);
}

TEST(SidebarTests, AClickSellsABuildingAndAFingerIsAskedFirst) {
    for (const bool touch : {false, true}) {
        WindowlessGame game;
        const auto find = [&](Name type) {
            const auto& buildings = *game.Picture().Buildings;
            const auto found = std::ranges::find(buildings, type, &Match::BuildingSnapshot::DefinitionId);
            return found == buildings.end() ? nullptr : &*found;
        };
        game.Devices.InUse = touch ? Engine::Device::Touchscreen : Engine::Device::Mouse;
        game.Run(0.5);
        game.Fight().Controls.Selection.SelectBuilding(find("PowerPlant")->Key);
        game.Run(0.2);
        const auto sell = [&] {
            game.Ui.FindControl("sellHint")->Submit();
            game.Run(0.3);
            return !find("PowerPlant");
        };
        EXPECT_EQ(sell(), !touch);
        if (touch) {
            ASSERT_FALSE(sell()) << "nobody has read the question yet";
            game.Run(2);
            EXPECT_FALSE(sell()) << "the first question was left unanswered";
            game.Run(0.3);
            EXPECT_TRUE(sell());
        }
    }
}

TEST(SidebarTests, EachRowOfTheQueueTakesBackItsOwnUnit) {
    WindowlessGame game;
    const Match::EntityKey barracks = BuildBarracks(game);
    const auto queued = [&] {
        std::vector<Name> units;
        const auto queue =
            std::ranges::find(*game.Picture().Queues, barracks, &Match::ProductionQueueSnapshot::BuildingKey);
        std::ranges::transform(queue->Items, std::back_inserter(units), &Match::ProductionItemSnapshot::UnitType);
        return units;
    };
    game.Press(Engine::Key::F3);
    for (const char* unit : {"Minigunner", "Engineer", "Minigunner"}) {
        game.Ui.FindControl(unit)->Submit();
        game.Run(0.5);
    }
    const auto rows = RowsOfQueue(game);
    ASSERT_EQ(rows.size(), 3u);
    const Engine::Rectangle list = ListAround(*rows.front());
    EXPECT_GE(rows.back()->ScreenBounds().Y, list.Y) << "all are seen at once";
    rows[1]->Submit();
    game.Run(0.3);
    EXPECT_EQ(queued(), (std::vector<Name>{"Minigunner", "Minigunner"}));
    EXPECT_EQ(RowsOfQueue(game).size(), 2u);
    game.Press(Engine::Key::F4);
    EXPECT_TRUE(RowsOfQueue(game).empty()) << "nobody is trained there";
}

TEST(SidebarTests, OnAPhoneNoCardMovesWhenAQueueBeginsOrEnds) {
    struct Case {
        Engine::Vector2 Size;
        const char* Building;
        const char* Menu;
        const char* Unit;
    };
    for (const Case& c : {Case{{667, 375}, "Barracks", "menuInfantry", "Minigunner"},
                          // Where there is room for more than one row.
                          Case{{390, 844}, "Airfield", "menuAircraft", "Fighter"}}) {
        WindowlessGame game(Match::MatchKind::Sandbox);
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.Size = c.Size;
        Match::SandboxTools& tools = *game.Fight().Match().Sandbox();
        SandboxOptionsDefinition options = tools.Options();
        options.UnlockTech = true;
        tools.TrySetOptions(options);
        game.Run(0.5);
        const Match::CellCoordinate site = FindSite(game.Fight().Match(), c.Building).value();
        game.Fight().Match().Submit(Match::CommandKind::PlaceBuilding,
                                    Match::Payload::Placement{c.Building, site.X, site.Z});
        game.Run(25);
        game.Ui.FindControl(c.Menu)->Submit();
        game.Run(0.2);
        const Engine::Selectable& card = *game.Ui.FindControl(c.Unit);
        const Engine::Rectangle list = ListAround(card);
        for (std::size_t ordered = 1; ordered <= 3; ++ordered) {
            // Where a finger would take it back if anything came upon it.
            const Engine::Rectangle place = card.ScreenBounds();
            Tap(game, {place.X + 0.85f * place.Width, place.Y + 0.25f * place.Height}, 0.1);
            game.Run(1.2);
            EXPECT_EQ(RowsOfQueue(game).size(), ordered) << c.Unit;
            EXPECT_EQ(ListAround(card), list) << c.Unit;
        }
        while (!RowsOfQueue(game).empty()) {
            Tap(game, RowsOfQueue(game).front()->ScreenMiddle(), 0.1);
            game.Run(0.2);
        }
        game.Run(1.2);
        EXPECT_EQ(ListAround(card), list) << c.Unit;
    }
}

TEST(SidebarTests, InALessonTheSmallestPhoneStillShowsAWholeCard) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {360, 640};
    game.Run(0.5);
    game.Ui.FindControl("menuInfantry")->Submit();
    game.Run(0.2);
    const Engine::Selectable& card = *game.Ui.FindControl("Minigunner");
    EXPECT_GE(ListAround(card).Height, card.ScreenBounds().Height);
}

TEST(SidebarTests, AFingerBetweenTwoButtonsDoesNotMeanTheGround) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {844, 390};
    game.Run(0.5);
    game.Fight().Controls.Selection.SelectBuilding(game.FindOwn("Refinery")->Key);
    game.Run(0.5);
    for (const auto& [one, other] : {std::pair("menuBuildings", "menuDefenses"), std::pair("sellHint", "repair")}) {
        const Engine::Vector2 between =
            (game.Ui.FindControl(one)->ScreenMiddle() + game.Ui.FindControl(other)->ScreenMiddle()) / 2.0f;
        EXPECT_TRUE(game.Ui.IsOverInterface(between)) << one;
    }
}

}  // namespace
}  // namespace Ordovan::Bootstrap
