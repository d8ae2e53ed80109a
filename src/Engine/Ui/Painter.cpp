#include "Engine/Ui/Painter.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Engine {

namespace {

// How many commands a quad may slip under to join its like.
constexpr std::size_t LookBack = 6;

std::uint32_t Pack(Color color) {
    const auto byte = [](float value) {
        return static_cast<std::uint32_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
    };
    return byte(color.R) | byte(color.G) << 8 | byte(color.B) << 16 | byte(color.A) << 24;
}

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

bool Overlap(const Rectangle& a, const Rectangle& b) {
    return a.X < b.X + b.Width && b.X < a.X + a.Width && a.Y < b.Y + b.Height && b.Y < a.Y + a.Height;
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
        const Rectangle pixels = OnWholePixels(transform_.BoundsOf(area), picture ? 0.0f : 1.0f);
        Quad({}, pixels, picture, uv, Pack(color));
    } else {
        Quad(transform_, area, picture, uv, Pack(color));
    }
}

void Painter::Ring(const Rectangle& area, Vector2 width, Color color) {
    const bool upright = transform_.IsUpright();
    const Transform2D toScreen = upright ? Transform2D{} : transform_;
    const Rectangle inner = upright ? OnWholePixels(transform_.BoundsOf(area), 0) : area;
    // The same on every side, whichever pixels they fall on.
    const Vector2 line = upright ? glm::max(glm::round(width * scale_), Vector2(1)) : width;
    const float across = inner.Width + 2 * line.x;
    const std::uint32_t packed = Pack(color);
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
    Transform2D toScreen = transform_ * Transform2D::Move({area.X, area.Y}) * Transform2D::Scale(Vector2(1 / scale_));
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
    const std::uint32_t packed = Pack(color);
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
                   std::uint32_t color) {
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
    const DrawVertex vertices[] = {{corner, uvLower, color},
                                   {corner + up, {uvLower.x, uvUpper.y}, color},
                                   {corner + up + right, uvUpper, color},
                                   {corner + right, {uvUpper.x, uvLower.y}, color}};
    list_.Vertices.insert(list_.Vertices.end(), std::begin(vertices), std::end(vertices));
}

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
            list_.Indices.insert(list_.Indices.end(), {quad, quad + 1, quad + 2, quad, quad + 2, quad + 3});
        }
        const auto count = static_cast<std::uint32_t>(list_.Indices.size()) - first;
        list_.Commands.push_back({batch.Picture, batch.Clip, first, count});
    }
    batches_.clear();
}

}  // namespace Ordovan::Engine
