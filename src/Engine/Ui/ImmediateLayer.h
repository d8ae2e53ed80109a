#pragma once

// Quick drawing over every canvas, in pixels from the upper left corner, y down. What is drawn lasts for one frame.
//
//     ImmediateLayer& gui = ui.Immediate();
//     gui.Box({10, 10, 240, 65}, Color::Hex(0x141A1F, 0.75f));
//     gui.Label({10, 14, 240, 20}, "Artillery", TextStyle{.Size = 14, .Bold = true, .Align = Anchor::Center});
//     if (gui.Button({260, 10, 34, 34}, "✕", style)) Leave();
//     {
//         auto turned = gui.Rotate(45, {400, 300});     // until the end of the block
//         gui.Box({396, 200, 8, 20}, Red);
//     }

#include <optional>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Engine/Math.h"
#include "Engine/Render/Resources/Texture.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/Sprite.h"
#include "Engine/Ui/Text/TextStyle.h"

namespace Ordovan::Engine {

class PointerRouter;

class ImmediateLayer {
public:
    /// Undoes a change of the layer when it goes.
    using Scope = Subscription;

    void Box(const Rectangle& area, Color color, Handle<Texture> picture = {});
    void Box(const Rectangle& area, const BoxShape& shape, Color color);
    void Box(const Rectangle& area, const Sprite& picture, Color color);
    void Label(const Rectangle& area, std::string_view text, const TextStyle& style = {});
    /// Answers true in the frame in which a click or a tap ended on it. Draws only its text, in `hover` under a mouse.
    bool Button(const Rectangle& area, std::string_view text, const TextStyle& style = {},
                std::optional<Color> hover = {});

    /// Degrees with the clock.
    Scope Rotate(float degrees, Vector2 about);
    /// Scales from the upper left corner of the screen.
    Scope Scale(Vector2 scale);

    /// Until the scope ends, labels and buttons without an area follow each other downwards in this one.
    Scope Vertical(const Rectangle& area, float spacing = 4);
    void Label(std::string_view text, const TextStyle& style = {});
    bool Button(std::string_view text, const TextStyle& style = {}, std::optional<Color> hover = {});

private:
    friend class PointerRouter;
    friend class UserInterface;

    struct Column {
        Rectangle Rest;
        float Spacing = 0;
    };

    ImmediateLayer(FontLibrary& fonts, const PointerRouter& pointers);

    /// Starts a frame: everything of the last one is gone.
    void Begin(Vector2 screen);
    const DrawList& Finish() {
        painter_->Finish();
        return drawn_;
    }
    bool HasButtonAt(Vector2 point) const;

    Rectangle Flip(const Rectangle& area) const {
        return {area.X, screen_.y - area.Y - area.Height, area.Width, area.Height};
    }
    Scope Transform(const Transform2D& transform);
    Rectangle NextInColumn(std::string_view text, const TextStyle& style);

    FontLibrary& fonts_;
    const PointerRouter& pointers_;
    DrawList drawn_;
    std::optional<Painter> painter_;
    Vector2 screen_{0};
    std::optional<Column> column_;
    // Of this frame and of the last one, on the screen: canvases below them don't hear of clicks.
    std::vector<Rectangle> buttons_;
    std::vector<Rectangle> lastButtons_;
};

}  // namespace Ordovan::Engine
