#include "Bootstrap/BattleOverlay.h"

namespace Ordovan::Bootstrap {

using Engine::Color;

namespace {

constexpr Color BoxLine = Color::Hex(0x9BE36B, 0.95f);
constexpr Color BoxFill = Color::Hex(0x9BE36B, 0.12f);
constexpr Color Curtain = Color::Hex(0x0B0F14, 0.6f);
constexpr Color Hint = Color::Hex(0xC9D4DC);

}  // namespace

void BattleOverlay::DrawBox(const Engine::Rectangle& box) {
    auto& gui = ui_.Immediate();
    const float top = ui_.ScreenSize().y - box.Y - box.Height;
    constexpr float Line = 1.5f;
    gui.Box({box.X, top, box.Width, box.Height}, BoxFill);
    gui.Box({box.X, top, box.Width, Line}, BoxLine);
    gui.Box({box.X, top + box.Height - Line, box.Width, Line}, BoxLine);
    gui.Box({box.X, top, Line, box.Height}, BoxLine);
    gui.Box({box.X + box.Width - Line, top, Line, box.Height}, BoxLine);
}

void BattleOverlay::DrawBanner(std::string_view title, std::string_view hint) {
    auto& gui = ui_.Immediate();
    const Engine::Vector2 screen = ui_.ScreenSize();
    const float top = screen.y * 0.36f;
    gui.Box({0, top, screen.x, 150}, Curtain);
    gui.Label({0, top + 16, screen.x, 70}, title, {.Size = 54, .Bold = true, .Align = Engine::Anchor::Center});
    gui.Label({0, top + 96, screen.x, 34}, hint, {.Size = 22, .Color = Hint, .Align = Engine::Anchor::Center});
}

void BattleOverlay::DrawNotice(std::string_view text) {
    auto& gui = ui_.Immediate();
    const float width = ui_.ScreenSize().x;
    gui.Box({0, 0, width, 40}, Curtain);
    gui.Label({0, 0, width, 40}, text, {.Size = 22, .Bold = true, .Align = Engine::Anchor::Center});
}

}  // namespace Ordovan::Bootstrap
