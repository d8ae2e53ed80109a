/*
 * Turns boxes, shapes, rings and text into quads for a DrawList. Each of them ends in Quad, which
 * drops what lies outside the clip, appends four vertices and lets BatchFor choose a batch by
 * texture and clip. Indices and commands are written only by Finish, so it must run before the
 * list is used. Under an upright transform boxes and rings are rounded to whole pixels; otherwise
 * they go through the transform as they are. Here y points up.
 */
#include "Engine/Ui/Painter.h"

#include <algorithm>
#include <cmath>

#include "Engine/Geometry.h"

namespace Ordovan::Engine {

namespace {

// How many commands a quad may slip under to join its like.
constexpr std::size_t LookBack = 6;

// Rounds the edges and not the size, so neighbours still meet: 10.4 with a width of 5.3 covers 10
// to 16, and the next box from 15.7 starts at 16. `smallest` keeps thin areas visible, as 3.1 with
// a width of 0.2 would else round to nothing.
Rectangle OnWholePixels(const Rectangle& area, float smallest) {
    const float x = std::round(area.X);
    const float y = std::round(area.Y);
    const float right = std::max(std::round(area.X + area.Width), x + smallest);
    const float top = std::max(std::round(area.Y + area.Height), y + smallest);
    return {x, y, right - x, top - y};
}

Rectangle Union(const Rectangle& a, const Rectangle& b) {
    const float x = std::min(a.X, b.X);
    const float y = std::min(a.Y, b.Y);
    return {x, y, std::max(a.X + a.Width, b.X + b.Width) - x, std::max(a.Y + a.Height, b.Y + b.Height) - y};
}

}  // namespace

void Painter::SetTransform(const Transform2D& transform) {
    transform_ = transform;
    scale_ = std::max(glm::length(transform.X), glm::length(transform.Y));
}

void Painter::Box(const Rectangle& area, Color color, Texture* picture, const Rectangle& uv) {
    if (color.A <= 0 || area.Width <= 0 || area.Height <= 0) {
        return;
    }
    if (transform_.IsUpright()) {
        // A plain box stays at least one pixel thick, while a picture may round away to nothing.
        const Rectangle pixels = OnWholePixels(transform_.BoundsOf(area), picture ? 0.0f : 1.0f);
        Quad({}, pixels, picture, uv, color.Packed());
    } else {
        Quad(transform_, area, picture, uv, color.Packed());
    }
}

// Draws the eight pieces around `core`, four corners and four sides, and leaves the middle to the
// caller. They share one corner picture, used as it is at the upper right and mirrored for the
// rest.
template <typename ColorAt>
void Painter::Edge(const Rectangle& core, const CornerKind& kind, const ColorAt& colorAt) {
    const auto size = static_cast<float>(kind.Size());
    if (size <= 0) {
        return;
    }
    const GlyphPicture& corner = fonts_.Atlas().Corner(kind);
    const Rectangle& uv = corner.Uv;
    // Sides repeat the first pixels of the corner.
    const float texel = 0.5f / GlyphAtlas::PageSize;
    const auto draw = [&](const Rectangle& area, const Rectangle& part) {
        Quad({}, area, corner.Page, part, {colorAt(area.Y), colorAt(area.Y + area.Height)});
    };
    const float left = core.X - size;
    const float right = core.X + core.Width;
    const float below = core.Y - size;
    const float above = core.Y + core.Height;
    // A negative width mirrors: from 0.2 with a width of 0.1 this runs back from 0.3 to 0.2.
    const Rectangle toLeft{uv.X + uv.Width, uv.Y, -uv.Width, uv.Height};
    const auto upsideDown = [](const Rectangle& part) {
        return Rectangle{part.X, part.Y + part.Height, part.Width, -part.Height};
    };
    draw({right, above, size, size}, uv);
    draw({left, above, size, size}, toLeft);
    draw({right, below, size, size}, upsideDown(uv));
    draw({left, below, size, size}, upsideDown(toLeft));
    // Without a width both ends read the middle of the same texel, so the side stays even however
    // long it is.
    const Rectangle upright{uv.X + texel, uv.Y, 0, uv.Height};
    draw({core.X, above, core.Width, size}, upright);
    draw({core.X, below, core.Width, size}, upsideDown(upright));
    draw({right, core.Y, size, core.Height}, {uv.X, uv.Y + texel, uv.Width, 0});
    draw({left, core.Y, size, core.Height}, {toLeft.X, uv.Y + texel, toLeft.Width, 0});
}

void Painter::Box(const Rectangle& area, const BoxShape& shape, Color color) {
    if (area.Width <= 0 || area.Height <= 0) {
        return;
    }
    if (!transform_.IsUpright()) {
        // Turned boxes lose corners, shadow and line, because Edge works on screen pixels without
        // a transform.
        Box(area, color);
        return;
    }
    const Rectangle box = OnWholePixels(transform_.BoundsOf(area), 1);
    const auto pixels = [this](float units) { return static_cast<int>(std::lround(units * scale_)); };
    // A radius of 16 in a box of 30 by 20 becomes 10, which keeps the core from a negative size.
    const int radius = std::min(pixels(shape.Radius), static_cast<int>(std::min(box.Width, box.Height) / 2));
    const auto inset = static_cast<float>(radius);
    const Rectangle core{box.X + inset, box.Y + inset, box.Width - 2 * inset, box.Height - 2 * inset};
    if (shape.Shadow > 0 && shape.ShadowColor.A > 0) {
        Edge(core, {.Radius = radius, .Shadow = pixels(shape.Shadow)},
             [shadow = shape.ShadowColor.Packed()](float) { return shadow; });
    }
    if (color.A > 0) {
        const Color lower{color.R * shape.Shade.R, color.G * shape.Shade.G, color.B * shape.Shade.B,
                          color.A * shape.Shade.A};
        // The blend runs over the height of the whole box, so the core and the pieces of its edge
        // agree in colour where they meet.
        const auto colorAt = [&](float y) { return Mix(lower, color, (y - box.Y) / box.Height).Packed(); };
        Edge(core, {.Radius = radius}, colorAt);
        Quad({}, core, nullptr, {}, {colorAt(core.Y), colorAt(core.Y + core.Height)});
    }
    if (shape.Line.A > 0) {
        const int width = std::max(1, pixels(shape.LineWidth));
        // Even with sharp corners the corner picture must hold the line: a radius of 0 and a width
        // of 2 give a reach of 2.
        const int reach = std::max(radius, width);
        const auto shift = static_cast<float>(reach);
        Edge({box.X + shift, box.Y + shift, box.Width - 2 * shift, box.Height - 2 * shift},
             {.Radius = reach, .Line = width}, [line = shape.Line.Packed()](float) { return line; });
    }
}

void Painter::Ring(const Rectangle& area, Vector2 width, Color color) {
    const bool upright = transform_.IsUpright();
    const Transform2D toScreen = upright ? Transform2D{} : transform_;
    const Rectangle inner = upright ? OnWholePixels(transform_.BoundsOf(area), 0) : area;
    // The same on every side, whichever pixels they fall on.
    const Vector2 line = upright ? glm::max(glm::round(width * scale_), Vector2(1)) : width;
    // The upper and lower sides include the corners, the others don't, so a half transparent ring
    // isn't darker there. For an inner width of 100 and lines of 2 they are 104 long.
    const float across = inner.Width + 2 * line.x;
    const std::uint32_t packed = color.Packed();
    for (const Rectangle& side : {Rectangle{inner.X - line.x, inner.Y + inner.Height, across, line.y},
                                  Rectangle{inner.X - line.x, inner.Y - line.y, across, line.y},
                                  Rectangle{inner.X - line.x, inner.Y, line.x, inner.Height},
                                  Rectangle{inner.X + inner.Width, inner.Y, line.x, inner.Height}}) {
        Quad(toScreen, side, nullptr, {}, packed);
    }
}

void Painter::Text(const Rectangle& area, std::string_view text, const TextStyle& style) {
    Text(area, Typeset(fonts_, text, style, scale_, Vector2(area.Width, area.Height) * scale_), style);
}

void Painter::Text(const Rectangle& area, const TextBlock& block, const TextStyle& style) {
    if (scale_ <= 0) {
        return;
    }
    const Vector2 size = Vector2(area.Width, area.Height) * scale_;
    // Glyphs are placed in pixels of the scaled size, so they are first divided by scale_ and then
    // sent through the transform.
    Transform2D toScreen = transform_ * Transform2D::Move({area.X, area.Y}) * Transform2D::Scale(Vector2(1 / scale_));
    // With equal axes these two cancel out, and only a rounded move is left, which keeps glyphs on
    // the pixel grid.
    if (transform_.IsUpright() && transform_.X.x == transform_.Y.y) {
        toScreen = Transform2D::Move(glm::round(toScreen.Origin));
    }
    if (style.Shadow.A > 0) {
        const Vector2 offset = glm::round(style.ShadowOffset * scale_);
        Glyphs(toScreen * Transform2D::Move(offset), size, block, style, style.Shadow);
    }
    Glyphs(toScreen, size, block, style, style.Color);
}

void Painter::Glyphs(const Transform2D& toScreen, Vector2 size, const TextBlock& block, const TextStyle& style,
                     Color color) {
    if (color.A <= 0) {
        return;
    }
    const std::uint32_t packed = color.Packed();
    SizedFont& font = *block.Font;
    const float height = font.LineHeight() * static_cast<float>(block.ShownLines);
    float baseline = std::round(style.Align.y * (size.y - height) + height) - font.Ascent();
    for (std::size_t i = 0; i < block.ShownLines; ++i) {
        const TextLines::Line& line = block.Text.Lines[i];
        const float start = std::round(style.Align.x * (size.x - line.Width));
        for (std::uint32_t g = line.First; g < line.First + line.Count; ++g) {
            const TextLines::Glyph& glyph = block.Text.Glyphs[g];
            float x = 0;
            const GlyphPicture& picture = font.Picture(fonts_.Atlas(), *glyph.Shape, glyph.X, x);
            if (picture.Page) {
                // Later plain quads take the white spot of this page, and so can join the batch of
                // the text.
                glyphPage_ = picture.Page;
                const Rectangle& quad = picture.Quad;
                Quad(toScreen, {start + x + quad.X, baseline + quad.Y, quad.Width, quad.Height}, picture.Page,
                     picture.Uv, packed);
            }
        }
        baseline -= font.LineHeight();
    }
}

void Painter::Quad(const Transform2D& toScreen, const Rectangle& area, Texture* picture, const Rectangle& uv,
                   const Blend& color) {
    const Rectangle bounds = toScreen.BoundsOf(area);
    if (area.Width <= 0 || area.Height <= 0 || !Overlap(bounds, clip_)) {
        return;
    }
    const auto first = static_cast<std::uint32_t>(list_.Vertices.size());
    BatchFor(picture ? picture : glyphPage_, bounds).Quads.push_back(first);

    const Vector2 uvLower = picture ? Vector2(uv.X, uv.Y) : GlyphAtlas::White;
    const Vector2 uvUpper = picture ? Vector2(uv.X + uv.Width, uv.Y + uv.Height) : GlyphAtlas::White;
    const Vector2 corner = toScreen({area.X, area.Y});
    const Vector2 right = toScreen.X * area.Width;
    const Vector2 up = toScreen.Y * area.Height;
    // Lower left, upper left, upper right, lower right: Finish builds its triangles on this order.
    const DrawVertex vertices[] = {{corner, uvLower, color.Lower},
                                   {corner + up, {uvLower.x, uvUpper.y}, color.Upper},
                                   {corner + up + right, uvUpper, color.Upper},
                                   {corner + right, {uvUpper.x, uvLower.y}, color.Lower}};
    list_.Vertices.insert(list_.Vertices.end(), std::begin(vertices), std::end(vertices));
}

// Looks back from the newest batch for one with the same texture and clip. A quad that joins it is
// drawn before the batches in between, so the search ends at the first one that it overlaps. Text,
// then a picture elsewhere, then more text makes two batches; if the second text touches the
// picture, it makes three.
Painter::Batch& Painter::BatchFor(Texture* picture, const Rectangle& bounds) {
    std::size_t looked = 0;
    for (auto batch = batches_.rbegin(); batch != batches_.rend() && looked < LookBack; ++batch, ++looked) {
        if (batch->Picture == picture && batch->Clip == clip_) {
            batch->Bounds = Union(batch->Bounds, bounds);
            return *batch;
        }
        if (Overlap(batch->Bounds, bounds)) {
            break;
        }
    }
    batches_.push_back({picture, clip_, bounds, {}});
    return batches_.back();
}

void Painter::Finish() {
    for (const Batch& batch : batches_) {
        const auto first = static_cast<std::uint32_t>(list_.Indices.size());
        for (const std::uint32_t quad : batch.Quads) {
            // A quad at vertex 8 gives 8, 9, 10 and 8, 10, 11.
            list_.Indices.insert(list_.Indices.end(), {quad, quad + 1, quad + 2, quad, quad + 2, quad + 3});
        }
        const auto count = static_cast<std::uint32_t>(list_.Indices.size()) - first;
        list_.Commands.push_back({batch.Picture, batch.Clip, first, count});
    }
    batches_.clear();
}

}  // namespace Ordovan::Engine
