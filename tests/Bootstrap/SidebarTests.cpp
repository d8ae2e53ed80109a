#include <gtest/gtest.h>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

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
            game.Run(2);
            EXPECT_FALSE(sell()) << "the first question was left unanswered";
            EXPECT_TRUE(sell());
        }
    }
}

TEST(SidebarTests, EachRowOfTheQueueTakesBackItsOwnUnit) {
    WindowlessGame game;
    game.Run(0.5);
    const auto find = [&](Name type) {
        return std::ranges::find(*game.Picture().Buildings, type, &Match::BuildingSnapshot::DefinitionId);
    };
    const Match::CellRectangle yard = find("ConstructionYard")->Footprint;
    game.Fight().Match().Submit(Match::CommandKind::PlaceBuilding,
                                Match::Payload::Placement{"Barracks", yard.X, yard.Z - 4});
    game.Run(25);
    ASSERT_NE(find("Barracks"), game.Picture().Buildings->end());
    const Match::EntityKey barracks = find("Barracks")->Key;
    const auto queued = [&] {
        std::vector<Name> units;
        const auto queue =
            std::ranges::find(*game.Picture().Queues, barracks, &Match::ProductionQueueSnapshot::BuildingKey);
        std::ranges::transform(queue->Items, std::back_inserter(units), &Match::ProductionItemSnapshot::UnitType);
        return units;
    };
    const auto rows = [&] {
        std::vector<Engine::Selectable*> buttons = game.Ui.Controls();
        std::erase_if(buttons, [](const auto* control) { return control->Name() != "queueCancel"; });
        return buttons;
    };
    game.Press(Engine::Key::F3);
    for (const char* unit : {"Minigunner", "Engineer", "Minigunner"}) {
        game.Ui.FindControl(unit)->Submit();
        game.Run(0.5);
    }
    ASSERT_EQ(rows().size(), 3u);
    rows()[1]->Submit();
    game.Run(0.3);
    EXPECT_EQ(queued(), (std::vector<Name>{"Minigunner", "Minigunner"}));
    EXPECT_EQ(rows().size(), 2u);
    game.Press(Engine::Key::F4);
    EXPECT_TRUE(rows().empty()) << "nobody is trained there";
}

}  // namespace
}  // namespace Ordovan::Bootstrap
