/*
 * Turns drawing calls into a draw list that lasts one frame. Begin empties it and sets up a new
 * Painter, the calls add to it in between, and Finish hands it out. Callers count y downwards
 * while the painter counts upwards, so areas pass through Flip first. Rectangles of buttons
 * outlive their frame by one, for HasButtonAt.
 */
#include "Engine/Ui/ImmediateLayer.h"

#include <algorithm>
#include <limits>

#include "Engine/Ui/PointerRouter.h"

namespace Ordovan::Engine {

ImmediateLayer::ImmediateLayer(FontLibrary& fonts, const PointerRouter& pointers) : fonts_(fonts), pointers_(pointers) {
    Begin({0, 0});
}

void ImmediateLayer::Begin(Vector2 screen) {
    drawn_.Vertices.clear();
    drawn_.Indices.clear();
    drawn_.Commands.clear();
    painter_.emplace(drawn_, fonts_, Rectangle{0, 0, screen.x, screen.y});
    screen_ = screen;
    column_.reset();
    // Kept because the new frame may not have drawn its buttons yet when HasButtonAt is asked.
    lastButtons_ = std::exchange(buttons_, {});
}

bool ImmediateLayer::HasButtonAt(Vector2 point) const {
    return std::ranges::any_of(lastButtons_, [&](const Rectangle& button) { return button.Contains(point); });
}

void ImmediateLayer::Box(const Rectangle& area, Color color, Handle<Texture> picture) {
    painter_->Box(Flip(area), color, picture.Get());
}

void ImmediateLayer::Box(const Rectangle& area, const BoxShape& shape, Color color) {
    painter_->Box(Flip(area), shape, color);
}

void ImmediateLayer::Box(const Rectangle& area, const Sprite& picture, Color color) {
    painter_->Box(Flip(area), color, picture.Picture.Get(), picture.Part);
}

void ImmediateLayer::Label(const Rectangle& area, std::string_view text, const TextStyle& style) {
    painter_->Text(Flip(area), text, style);
}

bool ImmediateLayer::Button(const Rectangle& area, std::string_view text, const TextStyle& style,
                            std::optional<Color> hover) {
    const Rectangle flipped = Flip(area);
    // Pointers are taken back into the button's own space, so a turned button is hit in its true
    // shape; buttons_ only keeps the upright box around it.
    const Transform2D toButton = painter_->GetTransform().Inverse();
    buttons_.push_back(painter_->GetTransform().BoundsOf(flipped));
    TextStyle shown = style;
    const std::optional<Vector2> mouse = pointers_.Hovering();
    if (hover && mouse && flipped.Contains(toButton(*mouse))) {
        shown.Color = *hover;
    }
    painter_->Text(flipped, text, shown);
    // Press and release must both lie on the button, so a drag that starts or ends elsewhere
    // doesn't count.
    return std::ranges::any_of(pointers_.Taps(), [&](const Tap& tap) {
        return flipped.Contains(toButton(tap.Down)) && flipped.Contains(toButton(tap.Up));
    });
}

ImmediateLayer::Scope ImmediateLayer::Transform(const Transform2D& transform) {
    const Transform2D before = painter_->GetTransform();
    painter_->SetTransform(before * transform);
    // Scopes must end in the reverse order of their making, as each puts back the transform it
    // found.
    return Scope([this, before] { painter_->SetTransform(before); });
}

ImmediateLayer::Scope ImmediateLayer::Rotate(float degrees, Vector2 about) {
    // On a screen 1080 high, (400, 300) becomes (400, 780). The angle changes sign because y
    // points up here.
    const Vector2 pivot(about.x, screen_.y - about.y);
    return Transform(Transform2D::Move(pivot) * Transform2D::Rotate(-degrees) * Transform2D::Move(-pivot));
}

ImmediateLayer::Scope ImmediateLayer::Scale(Vector2 scale) {
    const Vector2 corner(0, screen_.y);
    return Transform(Transform2D::Move(corner) * Transform2D::Scale(scale) * Transform2D::Move(-corner));
}

ImmediateLayer::Scope ImmediateLayer::Vertical(const Rectangle& area, float spacing) {
    const std::optional<Column> before = std::exchange(column_, Column{area, spacing});
    return Scope([this, before] { column_ = before; });
}

Rectangle ImmediateLayer::NextInColumn(std::string_view text, const TextStyle& style) {
    // Without a column, one over the whole screen starts here and stays for later calls of the
    // frame.
    if (!column_) {
        column_ = Column{{0, 0, screen_.x, screen_.y}, 4};
    }
    Rectangle& rest = column_->Rest;
    const float scale = painter_->Scale();
    SizedFont& font = fonts_.At(style, style.Size * scale);
    const float width = style.Wrap ? rest.Width * scale : std::numeric_limits<float>::infinity();
    const float height = BreakLines(text, font, width).Height(font) / scale;
    const Rectangle area{rest.X, rest.Y, rest.Width, height};
    // A height of 20 and a spacing of 4 move the next area down by 24. The height of the rest
    // isn't counted down, so a column may run past its end.
    rest.Y += height + column_->Spacing;
    return area;
}

void ImmediateLayer::Label(std::string_view text, const TextStyle& style) {
    Label(NextInColumn(text, style), text, style);
}

bool ImmediateLayer::Button(std::string_view text, const TextStyle& style, std::optional<Color> hover) {
    return Button(NextInColumn(text, style), text, style, hover);
}

}  // namespace Ordovan::Engine
