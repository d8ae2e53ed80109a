/*
 * Draws a rectangle that can be tinted, partly filled, outlined or covered by a sprite, and tells
 * how much room it would like. The setters store state for Draw, which lays the outline first and
 * then takes one of three paths: nine slices, a shaped box or a single quad. Border lengths pass
 * through BorderScale both when drawn and when measured, so the two agree.
 */
#include "Engine/Ui/Image.h"

#include <algorithm>
#include <array>

#include "Engine/Ui/Painter.h"

namespace Ordovan::Engine {

namespace {

constexpr float UsualPixelsPerUnit = 100;

// At 200 pixels per unit a border of 20 pixels takes 10 units. Values below 1 count as 1, which
// also keeps a zero from dividing.
float BorderScale(const Sprite& sprite) {
    return UsualPixelsPerUnit / std::max(1.0f, sprite.PixelsPerUnit);
}

/// Both borders, made shorter together when there is no room for them.
std::pair<float, float> FitBorders(float before, float after, float length) {
    // Borders of 30 and 10 in a length of 20 shrink by 0.5 to 15 and 5, so the middle slice gets
    // no negative size.
    const float shrink = before + after > length ? length / (before + after) : 1;
    return {before * shrink, after * shrink};
}

/// From a place in the sprite to one in its texture.
Rectangle Within(const Sprite& sprite, const Rectangle& uv) {
    const Rectangle& part = sprite.Part;
    return {part.X + uv.X * part.Width, part.Y + uv.Y * part.Height, uv.Width * part.Width, uv.Height * part.Height};
}

void DrawSliced(Painter& painter, const Sprite& sprite, Vector2 size, Color color) {
    Texture& texture = *sprite.Picture;
    const float scale = BorderScale(sprite);
    const Sprite::Edges& border = sprite.Border;
    const auto [left, right] = FitBorders(border.Left * scale, border.Right * scale, size.x);
    const auto [bottom, top] = FitBorders(border.Bottom * scale, border.Top * scale, size.y);
    const Vector2 pixels = sprite.Size();
    const std::array x{0.0f, left, size.x - right, size.x};
    const std::array y{0.0f, bottom, size.y - top, size.y};
    // The cuts in the sprite use the full borders, even where FitBorders shortened the ones on
    // screen, so corners are squeezed and not cropped.
    const std::array u{0.0f, border.Left / pixels.x, 1 - border.Right / pixels.x, 1.0f};
    const std::array v{0.0f, border.Bottom / pixels.y, 1 - border.Top / pixels.y, 1.0f};
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            painter.Box({x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]}, color, &texture,
                        Within(sprite, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}));
        }
    }
}

Rectangle KeepAspect(Vector2 shape, Vector2 size) {
    // A shape of 200 by 100 in a size of 100 by 100 scales by 0.5 to 100 by 50 and starts at (0,
    // 25).
    const Vector2 fitted = shape * std::min(size.x / shape.x, size.y / shape.y);
    const Vector2 corner = (size - fitted) * 0.5f;
    return {corner.x, corner.y, fitted.x, fitted.y};
}

bool HasBorder(const Sprite& sprite) {
    return sprite.Border != Sprite::Edges{};
}

}  // namespace

Image::Image(const Sprite& sprite, Color color, ImageMode mode) : sprite_(sprite), color_(color), mode_(mode) {
    SetPointerTarget(true);
}

void Image::SetColor(Color color) {
    Change(color_, color);
}

void Image::SetTint(Color tint) {
    Change(tint_, tint);
}

void Image::SetSprite(const Sprite& sprite) {
    if (sprite_ != sprite) {
        sprite_ = sprite;
        Redraw();
        Remeasure();
    }
}

void Image::SetShape(const BoxShape& shape) {
    Change(shape_, shape);
}

void Image::SetFill(float share) {
    Change(fill_, std::clamp(share, 0.0f, 1.0f));
}

void Image::SetOutline(Color color, Vector2 width) {
    Change(outline_, color);
    Change(outlineWidth_, glm::abs(width));
}

void Image::Draw(Painter& painter) const {
    const Vector2 size = Size();
    const Color color{color_.R * tint_.R, color_.G * tint_.G, color_.B * tint_.B, color_.A * tint_.A};
    if (outlineWidth_ != Vector2(0)) {
        painter.Ring({0, 0, size.x, size.y}, outlineWidth_, outline_);
    }

    Texture* texture = sprite_.Picture.Get();
    // Slices are only for a full image; a partly filled one falls through to the single quad
    // below.
    if (texture && mode_ == ImageMode::Sliced && fill_ == 1 && HasBorder(sprite_)) {
        DrawSliced(painter, sprite_, size, color);
        return;
    }
    if (!texture && shape_ != BoxShape{}) {
        painter.Box({0, 0, size.x * fill_, size.y}, shape_, color);
        return;
    }
    Rectangle area{0, 0, size.x, size.y};
    if (texture && mode_ == ImageMode::KeepAspect) {
        area = KeepAspect(sprite_.Size(), size);
    }
    // Area and sprite are cut by the same share, so a fill of 0.3 uncovers the left 30% and
    // squeezes nothing.
    painter.Box({area.X, area.Y, area.Width * fill_, area.Height}, color, texture, Within(sprite_, {0, 0, fill_, 1}));
}

float Image::ContentWidth() const {
    if (!sprite_) {
        return 0;
    }
    const Sprite::Edges& border = sprite_.Border;
    const bool sliced = mode_ == ImageMode::Sliced && HasBorder(sprite_);
    // The middle slice can shrink to nothing, so a sliced image asks only for its borders.
    return (sliced ? border.Left + border.Right : sprite_.Size().x) * BorderScale(sprite_);
}

float Image::ContentHeight(float) const {
    if (!sprite_) {
        return 0;
    }
    const Sprite::Edges& border = sprite_.Border;
    const bool sliced = mode_ == ImageMode::Sliced && HasBorder(sprite_);
    return (sliced ? border.Bottom + border.Top : sprite_.Size().y) * BorderScale(sprite_);
}

}  // namespace Ordovan::Engine
