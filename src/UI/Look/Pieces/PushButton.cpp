#include "UI/Look/Pieces/PushButton.h"

#include "UI/Look/HudLayout.h"
#include "UI/Look/Palette.h"
#include "UI/Look/Type.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Radius = 4;
constexpr float GlyphSize = 16;
constexpr float TouchGlyphSize = 24;
constexpr float SmallCaption = 11;
constexpr Tints Fades{.Normal = {0.88f, 0.88f, 0.88f},
                      .Highlighted = {1.12f, 1.12f, 1.12f},
                      .Pressed = {1.6f, 1.6f, 1.6f},
                      .Selected = {1, 1, 1},
                      .Disabled = {0.6f, 0.6f, 0.6f, 0.6f}};

TextStyle CaptionStyle() {
    TextStyle style = StyleOf(Type::Heading);
    style.Align = Anchor::Center;
    style.Wrap = false;
    return style;
}

}  // namespace

PushButton::PushButton(ButtonKind kind, Color accent, float height)
    : kind_(kind),
      accent_(accent),
      height_(height),
      glyph_(Add<Image>("Glyph", {}, Sprite{}, Color{}, ImageMode::KeepAspect)),
      caption_(Add<Phrase>("Caption", {}, "", CaptionStyle())) {
    glyph_.SetPointerTarget(false);
    glyph_.SetActive(false);
    const float size = height >= FingerSize ? TouchGlyphSize : GlyphSize;
    glyph_.SetSizeHint({.MinWidth = size, .PreferredWidth = size, .PreferredHeight = size});
    ShowCaption(false);
    SetSizeHint({.MinWidth = height, .MinHeight = height});
    SetTints(Fades);
    Restyle();
}

void PushButton::SetKind(ButtonKind kind) {
    kind_ = kind;
    Restyle();
}

void PushButton::SetGlyph(Glyph glyph) {
    glyph_.SetSprite(SpriteOf(glyph));
    glyph_.SetActive(true);
    ShowCaption(caption_.IsSelfActive());
}

void PushButton::SetKey(std::string_view key) {
    caption_.SetKey(key);
    ShowCaption(!key.empty());
}

void PushButton::SetCaption(std::string_view text) {
    caption_.SetText(text);
    ShowCaption(!text.empty());
}

void PushButton::SetKeyBelow(std::string_view key) {
    if (height_ >= FingerSize) {
        SetKey(key);
        return;
    }
    constexpr float Line = 10;
    TextStyle style = CaptionStyle();
    style.Size = 9;
    style.Tracking = 0;
    style.SmallestSize = 7;
    caption_.SetStyle(style);
    caption_.SetKey(key);
    caption_.SetActive(true);
    height_ += Line;
    SetSizeHint({.MinWidth = height_, .MinHeight = height_});
    SetLayout(StackLayout{.Spacing = 3, .Padding = {3, 3, 3, 3}, .Align = Anchor::Center, .ExpandWidth = true});
}

void PushButton::ShowCaption(bool shown) {
    caption_.SetActive(shown);
    // A button for fingers has room for words below the sign.
    const bool isTall = height_ >= FingerSize && glyph_.IsSelfActive();
    const float side = shown && !isTall ? 10 : 2;
    SetLayout(StackLayout{.Direction = isTall ? Axis::Vertical : Axis::Horizontal,
                          .Spacing = isTall ? 3.0f : 7.0f,
                          .Padding = {side, side, 0, 0},
                          .Align = Anchor::Center});
    TextStyle style = caption_.Style();
    style.Size = isTall ? SmallCaption : StyleOf(Type::Heading).Size;
    style.Tracking = isTall ? 0 : StyleOf(Type::Heading).Tracking;
    // Without a sign, a sentence has room for a second line.
    style.Wrap = height_ >= FingerSize && !isTall;
    caption_.SetStyle(style);
}

void PushButton::SetChosen(bool chosen) {
    if (chosen_ != chosen) {
        chosen_ = chosen;
        Restyle();
    }
}

void PushButton::Share() {
    SetSizeHint({.MinHeight = height_, .PreferredWidth = height_, .FlexibleWidth = 1});
}

void PushButton::InteractableChanged() {
    Button::InteractableChanged();
    Restyle();
}

Color PushButton::TextColor() const {
    if (!IsInteractable()) {
        return Palette::Muted.WithAlpha(0.6f);
    }
    if (kind_ == ButtonKind::Primary) {
        return Palette::Dark;
    }
    return chosen_ ? Mix(accent_, Palette::Bright, 0.45f) : Palette::Bright;
}

void PushButton::Restyle() {
    const bool primary = kind_ == ButtonKind::Primary && IsInteractable();
    BoxShape shape{.Radius = Radius, .Line = Palette::Line, .Shade = {0.82f, 0.82f, 0.84f}};
    Color fill = Palette::Raised;
    if (primary) {
        fill = accent_;
        shape.Line = Palette::Bright.WithAlpha(0.25f);
    } else if (chosen_) {
        fill = Mix(Palette::Raised, accent_, 0.28f);
        shape.Line = accent_.WithAlpha(0.85f);
    } else if (kind_ == ButtonKind::Quiet) {
        fill = Palette::Raised.WithAlpha(0.35f);
        shape.Line = {0, 0, 0, 0};
    }
    SetColor(fill);
    SetShape(shape);
    glyph_.SetColor(TextColor());
    caption_.SetColor(TextColor());
}

}  // namespace Ordovan::UI
