/*
 * A button with a picture, name, detail, note, count and progress, laid out by its width and
 * state. The setters store what changed and then ask for a new arrangement, new colors or both;
 * OnArranged places the parts, and Restyle derives the colors from state_ and chosen_ together.
 * Locked cards drop the note, and narrow ones also change their layout to give the detail the full
 * width.
 */
#include "UI/Look/Pieces/ItemCard.h"

#include <algorithm>

#include "Base/Text.h"
#include "UI/Look/Palette.h"
#include "UI/Look/Type.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Inset = 4;

// Text wraps and may shrink from `size` down to 8 to fit its bounds.
TextStyle With(Type type, Vector2 align, float size) {
    TextStyle style = StyleOf(type);
    style.Align = align;
    style.Size = size;
    style.SmallestSize = 8;
    style.Wrap = true;
    return style;
}

}  // namespace

ItemCard::ItemCard(const Sprite& icon, Color accent, bool touch)
    : Button(Palette::Raised),
      accent_(accent),
      height_(touch ? 74.0f : 60.0f),
      picture_(Add<Image>("Picture", {}, Palette::Sunken)),
      icon_(picture_.Add<Image>("Icon", Placement::Fill(1), icon, Color{}, ImageMode::KeepAspect)),
      letters_(picture_.Add<Label>("Letters", Placement::Fill(1), "", With(Type::SmallFigure, Anchor::Center, 11))),
      name_(Add<Label>("Name", {}, "", With(Type::Body, Anchor::Left, 14))),
      detail_(Add<Label>("Detail", {}, "", With(Type::SmallFigure, Anchor::Left, 13))),
      note_(Add<Label>("Note", {}, "", With(Type::Caption, touch ? Anchor::Left : Anchor::Right, 12))),
      badge_(picture_.Add<Image>("Badge", Placement::At(Anchor::TopRight, {3, 3}, {20, 18}), accent)),
      number_(badge_.Add<Label>("Number", Placement::Fill(), "", With(Type::SmallFigure, Anchor::Center, 13))),
      meter_(Add<Meter>("Progress", Placement{}, accent)) {
    for (Image* image : {&picture_, &icon_, &badge_}) {
        image->SetPointerTarget(false);
    }
    picture_.SetShape({.Radius = 3});
    badge_.SetShape({.Radius = 4});
    number_.SetColor(Palette::Dark);
    icon_.SetActive(static_cast<bool>(icon));
    badge_.SetActive(false);
    note_.SetActive(false);
    meter_.SetActive(false);
    SetSizeHint({.MinHeight = height_, .PreferredHeight = height_});
    Restyle();
}

void ItemCard::HearPointer(PointerPhase phase, const PointerEvent& event) {
    Button::HearPointer(phase, event);
    // A finger that rests only wants to read.
    const bool isMeant = phase == PointerPhase::Click && event.Button == MouseButton::Right && event.Touch < 0;
    // Calls a copy, so the handler may replace OnTakeBack while it runs.
    if (const auto call = isMeant ? OnTakeBack : nullptr) {
        call();
    }
}

void ItemCard::OnArranged() {
    const Rectangle& card = BoundsNow(*this);
    const bool narrow = card.Width < 180;
    if (narrow && state_ == State::Locked) {
        ArrangeLocked(card);
        return;
    }
    // A wide card 60 high has a picture of 52, so text starts at 64. Name and detail take 19 + 18,
    // which leaves 11.5 below and above them.
    const float side = narrow ? 40 : card.Height - 2 * Inset;
    const float left = side + 3 * Inset;
    const float width = card.Width - left - Inset;
    // Lines of text, each of which may need two itself. Narrow cards have the facts below the price.
    const float note = note_.IsSelfActive() && narrow ? 15 : 0;
    const float name = narrow ? 28 : 19;
    float detail = state_ == State::Locked ? 26 : 18;
    if (narrow && note == 0) {
        // The detail takes as many lines as it needs within the card: 18 to 38 on one that is 74
        // high. Locked narrow cards have returned by now, so the lower limit is 18, and the card
        // must be at least 54 high for the limits not to cross.
        detail = std::clamp(detail_.PreferredHeight(width), detail, card.Height - 2 * Inset - name);
    }
    const float low = (card.Height - name - detail - note) / 2;
    SetBounds(picture_, {Inset, (card.Height - side) / 2, side, side});
    SetBounds(name_, {left, low + note + detail, width, name});
    SetBounds(detail_, {left, low + note, width, detail});
    // On a wide card the note shares the row of the detail; on a narrow one it has its own row
    // below.
    SetBounds(note_, {left, low, width - (narrow ? 0 : Inset), narrow ? note : detail});
    SetBounds(meter_, {left, 2, width - Inset, 4});
}

// Picture and name share the top row, and the detail gets the rest: at a height of 74, the row
// starts at 42 and leaves 38 beneath it.
void ItemCard::ArrangeLocked(const Rectangle& card) {
    constexpr float Side = 28;
    const float top = card.Height - Inset - Side;
    const float left = Side + 3 * Inset;
    SetBounds(picture_, {Inset, top, Side, Side});
    SetBounds(name_, {left, top, card.Width - left - Inset, Side});
    SetBounds(detail_, {2 * Inset, Inset, card.Width - 3 * Inset, top - Inset});
}

void ItemCard::SetDetail(std::string_view text) {
    // The height of the detail can depend on its words, so new text needs a new arrangement. The
    // same text costs nothing, even if it is set in every frame.
    if (detail_.GetText() != text) {
        detail_.SetText(text);
        NeedArrange();
    }
}

void ItemCard::SetDetailIsSentence() {
    name_.SetStyle(With(Type::SmallFigure, Anchor::Left, 14));
    detail_.SetStyle(With(Type::Body, Anchor::Left, 13));
    Restyle();
}

void ItemCard::SetNote(std::string_view text) {
    note_.SetText(text);
    ShowNote();
}

void ItemCard::ShowNote() {
    // The text stays in the label while the card is locked, so the note comes back by itself with
    // the next state.
    const bool isShown = state_ != State::Locked && !note_.GetText().empty();
    if (note_.IsSelfActive() != isShown) {
        note_.SetActive(isShown);
        NeedArrange();
    }
}

void ItemCard::SetState(State state) {
    if (state_ != state) {
        // Stored first, because ShowNote and Restyle read it.
        state_ = state;
        ShowNote();
        NeedArrange();
        Restyle();
    }
}

void ItemCard::SetChosen(bool chosen) {
    if (chosen_ != chosen) {
        chosen_ = chosen;
        Restyle();
    }
}

void ItemCard::SetProgress(std::optional<float> share, bool isStuck) {
    // No value hides the meter, while a share of 0 shows it empty.
    meter_.SetActive(share.has_value());
    meter_.SetShare(share.value_or(0));
    meter_.SetTone(isStuck ? Palette::Warning : accent_);
}

void ItemCard::SetCount(int count) {
    if (count_ != count) {
        count_ = count;
        // A count of 0 hides the badge and the number in it.
        badge_.SetActive(count > 0);
        number_.SetText(ToText(count));
    }
}

void ItemCard::Restyle() {
    const bool available = state_ == State::Available;
    // Being chosen outranks the state for the background and line only: a chosen card that isn't
    // available has the accent, but its icon and words stay dim.
    SetColor(chosen_     ? Mix(Palette::Raised, accent_, 0.28f)
             : available ? Palette::Raised
                         : Palette::Raised.WithAlpha(0.45f));
    SetShape({.Radius = 4, .Line = chosen_ ? accent_ : Palette::Line, .Shade = {0.82f, 0.82f, 0.84f}});
    icon_.SetColor(Color{}.WithAlpha(available ? 1 : 0.4f));
    for (Label* words : {&letters_, &name_}) {
        words->SetColor(available ? Palette::Bright : Palette::Muted);
    }
    // When the item is too dear, only the detail turns to the bad color; the name is muted as for
    // any state but Available.
    detail_.SetColor(available ? Palette::Soft : state_ == State::TooDear ? Palette::Bad : Palette::Muted);
}

}  // namespace Ordovan::UI
