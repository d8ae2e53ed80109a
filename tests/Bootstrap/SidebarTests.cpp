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

}  // namespace
}  // namespace Ordovan::Bootstrap
