/*
 * Makes the pieces that panels consist of and gives each its colours, spacing and size, so that
 * callers pass only a parent, a key and a callback. The Add methods share one pattern: add the
 * element to its parent, style it, and return a reference for further changes. What they draw on
 * is fixed when the Look is built: the accent, the touch flag and the control height. The parent's
 * layout then places the piece, unless a placement says otherwise.
 */
#include "UI/Look/Look.h"

#include "Engine/Ui/Controls/Toggle.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Gap = 8;
constexpr float Margin = 12;

/// Lighter in the middle, so that what stands there is set off from its ground.
Sprite Vignette() {
    // The texture is made at the first call and never deleted, so each sprite returned here stays
    // valid.
    constexpr int Size = 64;
    static Texture& texture = *[] {
        auto* made = new Texture("[Vignette]", {.Width = Size, .Height = Size, .Format = TextureFormat::R8});
        std::vector<std::uint8_t> pixels;
        for (int i = 0; i < Size * Size; ++i) {
            // Takes the centre of the pixel and maps the square to -1 to 1 on both axes. Pixel 0
            // gives 0.5 / 32 - 1, about -0.98.
            const Vector2 at = (Vector2(i % Size, i / Size) + 0.5f) / (Size / 2.0f) - 1.0f;
            const float outwards = glm::smoothstep(0.2f, 1.0f, glm::length(at) / std::sqrt(2.0f));
            // The stored value rises from 0.42 * 255, or 107, around the middle to about 184 in
            // the corners. Dividing the length by the root of 2 makes a corner count as 1, so the
            // darkening reaches its full strength just there.
            pixels.push_back(static_cast<std::uint8_t>(std::lround(255 * glm::mix(0.42f, 0.72f, outwards))));
        }
        made->Upload(pixels);
        return made;
    }();
    return {.Picture = texture};
}

}  // namespace

// Tries the most specific variant first and ends with the bare key, which is returned without a
// check. For "move" with touch, that is "move_pad" if a gamepad is in use and the text exists,
// then "move_touch", then "move". A missing gamepad text thus falls back to the variant for touch
// or desktop.
std::string ForHands(const UserInterface& ui, bool touch, const std::string& key) {
    if (const std::string pad = key + "_pad"; ui.GamepadInUse() && HasText(pad)) {
        return pad;
    }
    const std::string own = key + (touch ? "_touch" : "_desktop");
    return HasText(own) ? own : key;
}

// Keeps references to the interface and the icons, so both must outlive this object and its
// copies.
Look::Look(UserInterface& ui, UI::Icons& icons, Faction faction, bool touch)
    : Ui(ui),
      Icons(icons),
      Side(faction),
      Touch(touch),
      Accent(Palette::Accent(faction)),
      ControlHeight(touch ? FingerSize : 32.0f) {}

OwnedCanvas Look::AddCanvas(std::string name, Layer layer) const {
    // The layer's number becomes the order of the canvas. Whoever holds the returned pointer owns
    // the canvas: when the pointer goes, DestroyElement calls Destroy() instead of deleting it.
    return OwnedCanvas(&Ui.AddCanvas(std::move(name), static_cast<int>(layer)));
}

Image& Look::AddPanel(Element& parent, const Placement& placement) const {
    auto& panel = parent.Add<Image>("Panel", placement, Palette::Glass);
    panel.SetShape({.Radius = 6, .Line = Palette::Line, .Shadow = 10});
    panel.SetLayout(StackLayout{.Spacing = Gap, .Padding = {Margin, Margin, Margin, Margin}, .ExpandWidth = true});
    // Fits the height to the contents only if the placement leaves it open: no height of its own,
    // and both anchors at the same y. A size of {320, 0} at the top fits, while a panel stretched
    // between two different y anchors keeps the height that its parent gives it.
    panel.SetFit(false, placement.Size.y <= 0 && placement.AnchorMin.y == placement.AnchorMax.y);
    return panel;
}

Image& Look::AddSheet(Element& parent, const Placement& placement) const {
    // AddPanel has already decided whether the height fits the contents, and that stays. Only
    // colour, shape and layout are replaced below, so a change to the fit of panels reaches sheets
    // too.
    Image& sheet = AddPanel(parent, placement);
    sheet.SetColor(Palette::Solid);
    sheet.SetShape({.Radius = 8, .Line = Palette::StrongLine, .Shadow = 28});
    sheet.SetLayout(StackLayout{.Spacing = 14, .Padding = {20, 20, 18, 20}, .ExpandWidth = true});
    return sheet;
}

Element& Look::AddColumn(Element& parent, const Placement& placement) const {
    Element& column = parent.Add("Column", placement);
    column.SetLayout(StackLayout{.Spacing = Gap, .ExpandWidth = true});
    return column;
}

Element& Look::AddRow(Element& parent, const Placement& placement) const {
    Element& row = parent.Add("Row", placement);
    row.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = Gap, .Align = Anchor::Left});
    return row;
}

Image& Look::AddBox(Element& parent) const {
    auto& box = parent.Add<Image>("Box", {}, Palette::Sunken);
    box.SetShape({.Radius = 4, .Line = Palette::Line});
    box.SetLayout(
        StackLayout{.Direction = Axis::Horizontal, .Spacing = Gap, .Padding = {10, 10, 7, 7}, .Align = Anchor::Left});
    return box;
}

ScrollView& Look::AddList(Element& parent, const Placement& placement) const {
    auto& list = parent.Add<ScrollView>("List", placement);
    // Takes up the height that its neighbours leave free. The content below fits its own pieces
    // instead, so it can grow taller than the view, and that is what makes it scroll.
    list.SetSizeHint({.FlexibleHeight = 1});
    list.SetWheelStep(48);
    list.SetMark(Accent.WithAlpha(0.5f));
    list.Content().SetLayout(StackLayout{.Spacing = 4, .ExpandWidth = true});
    list.Content().SetFit(false, true);
    return list;
}

Element& Look::AddScrim(Canvas& canvas) const {
    canvas.SetModal(true);
    // The scrim fills the whole canvas, also outside the safe area, whereas the caller gets the
    // safe area for its own pieces.
    canvas.Add<Image>("Scrim", Placement::Fill(), Vignette(), Palette::Scrim, ImageMode::Stretched);
    return canvas.SafeArea();
}

void Look::AddDivider(Element& parent) const {
    auto& line = parent.Add<Image>("Divider", {}, Palette::Line);
    line.SetPointerTarget(false);
    // Sets only a height; the width has to come from a layout that widens its pieces, as those of
    // AddPanel and AddColumn do with ExpandWidth.
    line.SetSizeHint({.PreferredHeight = 1});
}

Phrase& Look::AddPhrase(Element& parent, Type type, std::string_view key, const Placement& placement) const {
    return parent.Add<Phrase>(std::string(key), placement, std::string(key), StyleOf(type));
}

Label& Look::AddLabel(Element& parent, Type type, const Placement& placement) const {
    return parent.Add<Label>("Label", placement, "", StyleOf(type));
}

Image& Look::AddGlyph(Element& parent, Glyph glyph, float size) const {
    auto& image = parent.Add<Image>("Glyph", {}, SpriteOf(glyph), Palette::Soft, ImageMode::KeepAspect);
    image.SetPointerTarget(false);
    image.SetSizeHint({.MinWidth = size, .PreferredWidth = size, .PreferredHeight = size});
    return image;
}

// One key serves twice: as the name of the element and as its hint.
Figure& Look::AddFigure(Element& parent, Glyph glyph, std::string_view hintKey) const {
    auto& figure = parent.Add<Figure>(std::string(hintKey), {}, glyph, Accent);
    figure.SetHint(std::string(hintKey));
    return figure;
}

Meter& Look::AddMeter(Element& parent, const Placement& placement) const {
    return parent.Add<Meter>("Meter", placement, Accent);
}

PushButton& Look::AddButton(Element& parent, std::string_view key, std::function<void()> onClick, ButtonKind kind,
                            const Placement& placement) const {
    auto& button = parent.Add<PushButton>(std::string(key), placement, kind, Accent, ControlHeight);
    button.SetKey(key);
    button.OnClick = std::move(onClick);
    return button;
}

PushButton& Look::AddButton(Element& parent, Glyph glyph, std::string_view hintKey, std::function<void()> onClick,
                            const Placement& placement) const {
    // With no words to show, the button takes its name from the hint's key, so it can still be
    // found by name.
    auto& button = parent.Add<PushButton>(std::string(hintKey), placement, ButtonKind::Plain, Accent, ControlHeight);
    button.SetGlyph(glyph);
    button.SetHint(std::string(hintKey));
    button.OnClick = std::move(onClick);
    return button;
}

ItemCard& Look::AddCard(Element& parent, std::string_view id, const Sprite& icon, std::function<void()> onClick) const {
    auto& card = parent.Add<ItemCard>(std::string(id), {}, icon, Accent, Touch);
    card.OnClick = std::move(onClick);
    return card;
}

Slider& Look::AddSlider(Element& parent, std::function<void(float)> onChange) const {
    // The slider's own ground is fully transparent. It is as high as a finger needs for touch, or
    // 22 otherwise, while the visible bar is only 4 thick.
    auto& slider = parent.Add<Slider>("Slider", {}, Color{0, 0, 0, 0});
    slider.SetSizeHint({.MinWidth = 60, .PreferredHeight = Touch ? FingerSize : 22.0f, .FlexibleWidth = 1});
    auto& track =
        slider.Add<Image>("Track", Placement::Between({0, 0.5f}, {1, 0.5f}, {0, -2}, {0, 2}), Palette::Raised);
    track.SetPointerTarget(false);
    // The fill and the handle already exist when the track is added, so the track would lie over
    // them if it were not moved behind. Its offsets of -2 and 2 around the middle match the
    // thickness of 4 set below.
    track.MoveToBack();
    for (Image* bar : {&track, &slider.FillImage(), &slider.HandleImage()}) {
        bar->SetShape({.Radius = 2});
    }
    slider.SetThickness(4);
    slider.SetHandleLength(10);
    slider.FillImage().SetColor(Accent);
    slider.HandleImage().SetColor(Palette::Bright);
    slider.OnChange = std::move(onChange);
    return slider;
}

Button& Look::AddSwitch(Element& parent, std::string_view key, bool on, std::function<void(bool)> onChange) const {
    Element& row = AddRow(parent);
    auto& box = row.Add<Toggle>(std::string(key), {}, Palette::Sunken);
    const float size = Touch ? FingerSize : 20.0f;
    box.SetSizeHint({.MinWidth = size, .PreferredWidth = size, .PreferredHeight = size});
    box.SetShape({.Radius = 4, .Line = Palette::StrongLine});
    box.Mark().SetSprite(SpriteOf(Glyph::Check));
    box.Mark().SetPlacement(Placement::Fill(2));
    box.Mark().SetColor(Accent);
    // The starting state is set before the callback is attached, so setting it up cannot reach
    // onChange.
    box.SetOn(on);
    box.OnChange = std::move(onChange);
    // The words take the rest of the row. The caller gets the box and not the row, so hiding the
    // returned button leaves the words in place.
    AddPhrase(row, Type::Body, key).SetSizeHint({.FlexibleWidth = 1});
    return box;
}

InputField& Look::AddField(Element& parent, std::string_view placeholderKey) const {
    auto& field = parent.Add<InputField>(std::string(placeholderKey), {}, Palette::Sunken);
    field.SetShape({.Radius = 4, .Line = Palette::StrongLine});
    field.SetSizeHint({.MinHeight = ControlHeight + 4, .FlexibleWidth = 1});
    field.SetCaretColor(Accent);
    field.SetSelectionColor(Accent.WithAlpha(0.35f));
    field.TextLabel().SetStyle(StyleOf(Type::Body));
    field.SetWrapped(false);
    field.Placeholder().SetText(Text(placeholderKey));
    field.Placeholder().SetStyle(StyleOf(Type::Body));
    field.Placeholder().SetColor(Palette::Muted);
    return field;
}

}  // namespace Ordovan::UI
