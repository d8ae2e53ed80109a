/*
 * Builds a pressable card out of a picture, three texts, a corner badge and a bar, then recolours
 * it as its state changes. The constructor lays everything out once from the card's height. State
 * and choice meet in Restyle, which sets each colour that depends on them anew, so it does not
 * matter in which order the two are set.
 */
#include "UI/Look/ItemCard.h"

#include "Base/Text.h"
#include "UI/Look/Palette.h"
#include "UI/Look/Type.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Inset = 4;

TextStyle With(Type type, Vector2 align, float size) {
    TextStyle style = StyleOf(type);
    style.Align = align;
    style.Size = size;
    style.SmallestSize = 8;
    style.Wrap = false;
    return style;
}

/// A row of the card, counted from the top, right of the picture.
Placement RowAt(float left, float top, float height) {
    // Offsets count upwards from the top edge, hence the minus signs. On a card 60 high the name
    // has top 10 and height 19, so it spans 10 to 29 below the edge; the detail spans 31 to 49.
    return Placement::Between({0, 1}, {1, 1}, {left, -top - height}, {-8, -top});
}

}  // namespace

// Members initialise in the order of their declaration, so height_, picture_ and badge_ must be
// declared before the pieces that are built from them.
ItemCard::ItemCard(const Sprite& icon, Color accent, bool touch)
    : Button(Palette::Raised),
      accent_(accent),
      height_(touch ? 72.0f : 60.0f),
      picture_(Add<Image>("Picture", Placement::At(Anchor::Left, {Inset, 0}, Vector2(height_ - 2 * Inset)),
                          Palette::Sunken)),
      icon_(picture_.Add<Image>("Icon", Placement::Fill(1), icon, Color{}, ImageMode::KeepAspect)),
      name_(Add<Label>("Name", RowAt(height_ + 4, height_ / 2 - 20, 19), "", With(Type::Body, Anchor::Left, 14))),
      detail_(
          Add<Label>("Detail", RowAt(height_ + 4, height_ / 2 + 1, 18), "", With(Type::SmallFigure, Anchor::Left, 13))),
      note_(Add<Label>("Note", RowAt(height_ + 74, height_ / 2 + 1, 18), "", With(Type::Caption, Anchor::Right, 12))),
      badge_(picture_.Add<Image>("Badge", Placement::At(Anchor::TopRight, {3, 3}, {20, 18}), accent)),
      number_(badge_.Add<Label>("Number", Placement::Fill(), "", With(Type::SmallFigure, Anchor::Center, 13))),
      meter_(Add<Meter>("Progress", Placement::Between({0, 0}, {1, 0}, {height_ + 4, 5}, {-8, 9}), accent)) {
    for (Image* image : {&picture_, &icon_, &badge_}) {
        image->SetPointerTarget(false);
    }
    picture_.SetShape({.Radius = 3});
    badge_.SetShape({.Radius = 4});
    number_.SetColor(Palette::Dark);
    badge_.SetActive(false);
    meter_.SetActive(false);
    SetSizeHint({.MinHeight = height_, .PreferredHeight = height_});
    Restyle();
}

void ItemCard::SetState(State state) {
    if (state_ != state) {
        state_ = state;
        Restyle();
    }
}

void ItemCard::SetChosen(bool chosen) {
    if (chosen_ != chosen) {
        chosen_ = chosen;
        Restyle();
    }
}

void ItemCard::SetProgress(std::optional<float> share) {
    // Without a share the bar is hidden and also set back to 0, so no old progress is left in it.
    meter_.SetActive(share.has_value());
    meter_.SetShare(share.value_or(0));
}

void ItemCard::SetCount(int count) {
    if (count_ != count) {
        count_ = count;
        badge_.SetActive(count > 0);
        number_.SetText(ToText(count));
    }
}

void ItemCard::Restyle() {
    const bool available = state_ == State::Available;
    // For the ground, being chosen outranks being unavailable: a chosen card that is too dear
    // keeps its accent tint, while its icon and name are still dimmed.
    SetColor(chosen_     ? Mix(Palette::Raised, accent_, 0.28f)
             : available ? Palette::Raised
                         : Palette::Raised.WithAlpha(0.45f));
    SetShape({.Radius = 4, .Line = chosen_ ? accent_ : Palette::Line, .Shade = {0.82f, 0.82f, 0.84f}});
    icon_.SetColor(Color{}.WithAlpha(available ? 1 : 0.4f));
    name_.SetColor(available ? Palette::Bright : Palette::Muted);
    detail_.SetColor(available ? Palette::Soft : state_ == State::TooDear ? Palette::Bad : Palette::Muted);
}

}  // namespace Ordovan::UI
