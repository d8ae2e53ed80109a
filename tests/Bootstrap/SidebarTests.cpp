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

}  // namespace
}  // namespace Ordovan::Bootstrap
