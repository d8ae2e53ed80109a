#pragma once

#include "Engine/Render/DrawList.h"
#include "Engine/Ui/BoxShape.h"
#include "Engine/Ui/Text/TextBlock.h"
#include "Engine/Ui/Transform2D.h"

namespace Ordovan::Engine {

/// Turns boxes and texts into triangles. Edges that are level and upright come to lie on whole pixels. What has the
/// same picture goes into one command, also when something else was drawn in between that it does not touch.
class Painter {
public:
    Painter(DrawList& list, FontLibrary& fonts, const Rectangle& clip)
        : list_(list), fonts_(fonts), clip_(clip), glyphPage_(&fonts.Atlas().CurrentPage()) {}

    /// Turns the units that are drawn in into pixels of the screen.
    const Transform2D& GetTransform() const { return transform_; }
    void SetTransform(const Transform2D& transform);
    /// Pixels per unit.
    float Scale() const { return scale_; }

    const Rectangle& Clip() const { return clip_; }
    void SetClip(const Rectangle& clip) { clip_ = clip; }

    /// A plain box without a picture is never thinner than a pixel.
    void Box(const Rectangle& area, Color color, Texture* picture = nullptr, const Rectangle& uv = {0, 0, 1, 1});
    /// Turned ones are drawn as a plain box.
    void Box(const Rectangle& area, const BoxShape& shape, Color color);
    /// A frame around the area.
    void Ring(const Rectangle& area, Vector2 width, Color color);
    void Text(const Rectangle& area, std::string_view text, const TextStyle& style);
    /// One that was set before, for as many pixels as the area has now.
    void Text(const Rectangle& area, const TextBlock& block, const TextStyle& style);

    /// Hands what was drawn so far to the list.
    void Finish();

private:
    /// Colours that run from the lower edge of a quad to the upper one.
    struct Blend {
        Blend(std::uint32_t color) : Lower(color), Upper(color) {}
        Blend(std::uint32_t lower, std::uint32_t upper) : Lower(lower), Upper(upper) {}
        std::uint32_t Lower;
        std::uint32_t Upper;
    };
    struct Batch {
        Texture* Picture = nullptr;
        Rectangle Clip;
        /// Around all of its quads.
        Rectangle Bounds;
        /// The first vertex of each quad.
        std::vector<std::uint32_t> Quads;
    };

    void Glyphs(const Transform2D& toScreen, Vector2 size, const TextBlock& block, const TextStyle& style, Color color);
    void Quad(const Transform2D& toScreen, const Rectangle& area, Texture* picture, const Rectangle& uv,
              const Blend& color);
    /// The four corners and four sides of a kind around what lies between the corners, all in pixels.
    template <typename ColorAt>
    void Edge(const Rectangle& core, const CornerKind& kind, const ColorAt& colorAt);
    Batch& BatchFor(Texture* picture, const Rectangle& bounds);

    DrawList& list_;
    FontLibrary& fonts_;
    Rectangle clip_;
    Transform2D transform_;
    float scale_ = 1;
    std::vector<Batch> batches_;
    // Plain boxes are drawn with its white spot, so that they go along with text.
    Texture* glyphPage_;
};

}  // namespace Ordovan::Engine
