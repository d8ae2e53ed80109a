#pragma once

#include "Engine/Render/DrawList.h"
#include "Engine/Ui/Text/TextBlock.h"
#include "Engine/Ui/Transform2D.h"

namespace Ordovan::Engine {

/// Turns boxes and texts into triangles. Edges that are level and upright come to lie on whole pixels.
class Painter {
public:
    Painter(DrawList& list, FontLibrary& fonts, const Rectangle& clip)
        : list_(list), fonts_(fonts), clip_(clip), glyphPage_(&fonts.Atlas().CurrentPage()) {}

    /// From the units that are drawn in to pixels of the screen.
    const Transform2D& GetTransform() const { return transform_; }
    void SetTransform(const Transform2D& transform);
    /// Pixels per unit.
    float Scale() const { return scale_; }

    const Rectangle& Clip() const { return clip_; }
    void SetClip(const Rectangle& clip) { clip_ = clip; }

    /// A plain box without a picture is never thinner than a pixel.
    void Box(const Rectangle& area, Color color, Texture* picture = nullptr, const Rectangle& uv = {0, 0, 1, 1});
    /// A frame around the area.
    void Ring(const Rectangle& area, Vector2 width, Color color);
    void Text(const Rectangle& area, std::string_view text, const TextStyle& style);
    /// One that was set before, for as many pixels as the area has now.
    void Text(const Rectangle& area, const TextBlock& block, const TextStyle& style);

    FontLibrary& Fonts() const { return fonts_; }

private:
    void Glyphs(const Transform2D& toScreen, Vector2 size, const TextBlock& block, const TextStyle& style, Color color);
    void Quad(const Transform2D& toScreen, const Rectangle& area, Texture* picture, const Rectangle& uv,
              std::uint32_t color);
    void UsePicture(Texture* picture);

    DrawList& list_;
    FontLibrary& fonts_;
    Rectangle clip_;
    Transform2D transform_;
    float scale_ = 1;
    // Of the last command.
    Texture* picture_ = nullptr;
    // Plain boxes are drawn with its white spot, so that they go along with text.
    Texture* glyphPage_;
};

}  // namespace Ordovan::Engine
