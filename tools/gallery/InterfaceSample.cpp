/*
 * Shows the interface toolkit on one canvas of four cards: text, controls, fields and lists. The
 * constructor paints the sprites first, since the cards are built from them, and then fills each
 * card through small helpers that add an element and style it alike everywhere. Controls answer
 * through callbacks that write to a shared status line. The canvas is kept by the toolkit once
 * built, while Update draws the small sweep anew on every call.
 */
#include "InterfaceSample.h"

#include <cmath>

#include "Base/Text.h"
#include "Engine/Ui/Controls/ScrollView.h"
#include "Engine/Ui/Controls/Toggle.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

constexpr Color Glass = Color::Hex(0x0E1317, 0.86f);
constexpr Color Line = Color::Hex(0xBED2C8, 0.16f);
constexpr Color Amber = Color::Hex(0xF2B13C);
constexpr Color Crystal = Color::Hex(0x5EFFC8);
constexpr Color Bright = Color::Hex(0xE9EEF0);
constexpr Color Muted = Color::Hex(0x8B979C);
constexpr Color Dark = Color::Hex(0x16110A);
constexpr Color Track = Color::Hex(0x1E2620);

// Shared by all cards: Rows stacks a card's contents, and Columns sets the parts of one row side
// by side.
constexpr StackLayout Rows{.Spacing = 10, .ExpandWidth = true};
constexpr StackLayout Columns{.Direction = Axis::Horizontal, .Spacing = 8, .ExpandWidth = true, .ExpandHeight = true};

Element& AddRow(Element& parent, float height) {
    Element& row = parent.Add("Row");
    row.SetLayout(Columns);
    row.SetSizeHint({.PreferredHeight = height});
    return row;
}

}  // namespace

// Sprites come first because the cards copy or refer to them. The cards split the width at 34 and
// 68 percent, and the middle column at 45 percent of the height. Insets of 8 on facing sides make
// gaps of 16, the same as at the outer edges. The button and slider callbacks capture this, so the
// object has to stay where it is.
InterfaceSample::InterfaceSample(UserInterface& ui) : ui_(ui), canvas_(ui.AddCanvas("InterfaceSample", 10)) {
    PaintSprites();
    AddText(AddCard("TEXT", Placement::Between({0, 0}, {0.34f, 1}, {16, 16}, {-8, -16})));
    AddControls(AddCard("CONTROLS", Placement::Between({0.34f, 0.45f}, {0.68f, 1}, {8, 8}, {-8, -16})));
    AddFields(AddCard("FIELDS", Placement::Between({0.34f, 0}, {0.68f, 0.45f}, {8, 16}, {-8, -8})));
    AddLists(AddCard("LISTS", Placement::Between({0.68f, 0}, {1, 1}, {8, 16}, {-16, -16})));
}

InterfaceSample::~InterfaceSample() {
    // Runs before the members are torn down, so the canvas is told to go while the textures behind
    // its sprites still exist.
    canvas_.Destroy();
}

// Asks colorAt for every pixel, row by row, and uploads the result as four bytes each. The border
// is the same on all four sides and marks the part that keeps its size when the sprite is
// stretched.
Sprite InterfaceSample::Paint(const char* name, int size, float border,
                              const std::function<Color(int x, int y)>& colorAt) {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < size * size; ++i) {
        const Color color = colorAt(i % size, i / size);
        for (const float channel : {color.R, color.G, color.B, color.A}) {
            // Channels must lie between 0 and 1: 1.2 would become 306 and wrap to 50 in a byte.
            pixels.push_back(static_cast<std::uint8_t>(std::lround(channel * 255)));
        }
    }
    // Each texture has its own allocation, so the sprites handed out earlier stay valid when the
    // list grows.
    textures_.push_back(std::make_unique<Texture>(name, TextureDescription{.Width = size, .Height = size}));
    textures_.back()->Upload(pixels);
    return {*textures_.back(), {border, border, border, border}};
}

void InterfaceSample::PaintSprites() {
    const auto frame = [](Color fill) {
        // The fill is captured by value, because the inner function is used after the outer one
        // has returned.
        return [fill](int x, int y) {
            // The 31 belongs to the size of 32 that both callers pass, so the two have to change
            // together.
            const bool edge = x == 0 || y == 0 || x == 31 || y == 31;
            return edge ? Color::Hex(0x3A4443) : fill;
        };
    };
    glass_ = Paint("[Glass]", 32, 6, frame(Glass));
    outline_ = Paint("[Outline]", 32, 6, frame(Color::Hex(0x05080A, 0.6f)));
    amber_ = Paint("[Amber]", 64, 12, [](int x, int y) {
        // Cuts two opposite corners, 10 pixels along each edge. The border of 12 covers the cuts,
        // so they keep their slant at any button size.
        const bool cut = 63 - y + x < 10 || 63 - x + y < 10;
        const Color color = Mix(Color::Hex(0xC98A1B), Color::Hex(0xFFD27A), static_cast<float>(y) / 63);
        return color.WithAlpha(cut ? 0 : 1);
    });
}

// Returns the body and not the card itself, so that the stacking of the contents leaves the title
// alone. The body starts 44 below the top, 8 under the title's lower edge.
Element& InterfaceSample::AddCard(const char* title, const Placement& placement) {
    auto& card = canvas_.Add<Image>(title, placement, glass_);
    card.Add<Label>("Title", Placement::Between({0, 1}, {1, 1}, {16, -36}, {-16, -12}), title,
                    TextStyle{.Size = 12, .Bold = true, .Color = Muted});
    Element& body = card.Add("Body", Placement::Between({0, 0}, {1, 1}, {16, 16}, {-16, -44}));
    body.SetLayout(Rows);
    return body;
}

void InterfaceSample::AddText(Element& card) {
    card.Add<Label>("Headline", {}, "ORDOVAN",
                    TextStyle{.Size = 44, .Color = Amber, .Shadow = {0, 0, 0, 0.6f}, .ShadowOffset = {0, -3}});
    card.Add<Label>("Body", {},
                    "Text is drawn for the pixels that it covers, so it stays sharp at every scale. Long lines break "
                    "where there is room.",
                    TextStyle{.Size = 14, .Color = Bright});
    card.Add<Label>("Signs", {}, "Se așteaptă gazda… Ușor · Dificil\n— • × → ▸ ◂ ≡ ✕ ă â î ș ț Ă Â Î Ș Ț",
                    TextStyle{.Size = 14, .Color = Crystal});
    for (const float size : {10.0f, 12.0f, 16.0f, 20.0f}) {
        card.Add<Label>("Size", {}, "Harvesters return at " + ToText(static_cast<int>(size)),
                        TextStyle{.Size = size, .Color = Bright});
    }
    Element& styles = AddRow(card, 20);
    styles.Add<Label>("Plain", {}, "Plain", TextStyle{.Color = Bright});
    styles.Add<Label>("Bold", {}, "Bold", TextStyle{.Bold = true, .Color = Bright});
    styles.Add<Label>("Italic", {}, "Italic", TextStyle{.Italic = true, .Color = Bright});

    auto& box = card.Add<Image>("Alignments", {}, outline_);
    // Asks for 84 and may also grow into the height that the other rows leave.
    box.SetSizeHint({.PreferredHeight = 84, .FlexibleHeight = 1});
    for (const Vector2 align : {Anchor::TopLeft, Anchor::Top, Anchor::TopRight, Anchor::Left, Anchor::Center,
                                Anchor::Right, Anchor::BottomLeft, Anchor::Bottom, Anchor::BottomRight}) {
        // All nine labels fill the same box, and the alignment alone keeps them apart.
        box.Add<Label>("Corner", Placement::Fill(8), "align", TextStyle{.Size = 12, .Color = Muted, .Align = align});
    }

    Element& fitted = AddRow(card, 34);
    // The same chip with longer and longer captions shows the text shrinking from 16 towards its
    // lower limit of 8.
    for (const char* caption : {"TRAIN", "TRAIN AN ARMY", "TRAIN AN ARMY OF HEAVY TANKS"}) {
        fitted.Add<Image>("Chip", {}, outline_)
            .Add<Label>("Caption", Placement::Fill(5), caption,
                        TextStyle{.Size = 16, .Color = Bright, .Align = Anchor::Center, .SmallestSize = 8});
    }
}

Button& InterfaceSample::AddButton(Element& parent, const char* caption, const Sprite& sprite, Color textColor) {
    auto& button = parent.Add<Button>(caption, {}, sprite);
    // Without a preferred width of its own, each button gets its share from the row and not from
    // the length of its caption.
    button.SetSizeHint({.PreferredWidth = 0});
    button.Add<Label>(
        "Caption", Placement::Fill(6), caption,
        TextStyle{.Size = 14, .Bold = true, .Color = textColor, .Align = Anchor::Center, .SmallestSize = 9});
    // The callback reads status_ at the time of the click, so buttons may be made before that
    // label exists. The count is shared by all buttons.
    button.OnClick = [this] {
        ++clicks_;
        status_->SetText(ToText(clicks_) + (clicks_ == 1 ? " click" : " clicks"));
    };
    return button;
}

Slider& InterfaceSample::AddSlider(Element& parent) {
    auto& slider = parent.Add<Slider>("Slider", {}, Track);
    slider.SetSizeHint({.PreferredHeight = 16});
    slider.FillImage().SetColor(Color::Hex(0xC98A1B));
    slider.HandleImage().SetColor(Bright);
    return slider;
}

void InterfaceSample::AddControls(Element& card) {
    Element& buttons = AddRow(card, 44);
    AddButton(buttons, "BATTLE", amber_, Dark);
    AddButton(buttons, "SETTINGS", outline_, Bright);
    AddButton(buttons, "LOCKED", amber_, Dark).SetInteractable(false);
    // Must be set before the slider below gets its value, since the slider's callback writes to
    // this label.
    status_ = &card.Add<Label>("Status", {}, "Click, or walk with the arrows of a gamepad", TextStyle{.Color = Muted});

    auto& bar = card.Add<Image>("Bar", {}, Track);
    bar.SetSizeHint({.PreferredHeight = 12});
    bar.SetOutline(Line);
    auto& filled = bar.Add<Image>("Filled", Placement::Fill(), Crystal);
    auto& volume = AddSlider(card);
    // Capturing filled by reference binds to the image itself, not to the local name, so it holds
    // after this method returns for as long as the image exists.
    volume.OnChange = [this, &filled](float value) {
        filled.SetFill(value);
        status_->SetText("Volume " + ToText(static_cast<int>(std::lround(value * 100))) + "%");
    };
    volume.SetValue(0.6f);
    // Sets the bar directly to the same value, so the two agree from the start whether or not
    // SetValue reports a change.
    filled.SetFill(0.6f);

    for (const char* option : {"Ion storms", "Fog of war"}) {
        Element& row = card.Add("Option");
        row.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 10, .Align = Anchor::Left});
        auto& toggle = row.Add<Toggle>("Toggle", {}, outline_);
        toggle.SetSizeHint({.PreferredWidth = 22, .PreferredHeight = 22});
        toggle.Mark().SetColor(Amber);
        toggle.SetOn(true);
        row.Add<Label>("Caption", {}, option, TextStyle{.Color = Bright});
    }

    auto& turned = card.Add<Image>("Turned", {}, Color{0, 0, 0, 0});
    turned.SetSizeHint({.FlexibleHeight = 1});
    for (int i = 0; i < 8; ++i) {
        // Centres are 44 apart. A square of 28 measures about 39.6 from corner to corner, so the
        // pieces don't touch at any angle. The last stands at 328, turned by 105 degrees.
        const Vector2 place(20 + 44 * static_cast<float>(i), 0);
        turned
            .Add<Image>("Piece", Placement{{0, 0.5f}, {0, 0.5f}, Anchor::Center, place, {28, 28}}, amber_, Color{},
                        ImageMode::Stretched)
            .SetRotation(static_cast<float>(i) * 15);
    }
}

// The placeholder text also serves as the element's name. Callers add the limits or modes of their
// field to the returned reference.
InputField& InterfaceSample::AddField(Element& parent, const char* placeholder) {
    auto& field = parent.Add<InputField>(placeholder, {}, outline_);
    field.SetSizeHint({.PreferredHeight = 40});
    field.SetCaretColor(Amber);
    field.SetSelectionColor(Amber.WithAlpha(0.35f));
    field.TextLabel().SetColor(Bright);
    field.Placeholder().SetText(placeholder);
    field.Placeholder().SetColor(Muted.WithAlpha(0.7f));
    return field;
}

void InterfaceSample::AddFields(Element& card) {
    AddField(card, "Username (3-24 characters)").SetCharacterLimit(24);
    AddField(card, "Password").SetPassword(true);
    InputField& code = AddField(card, "Code");
    code.SetText("Only to be copied: 7F3A-19C2");
    code.SetReadOnly(true);
    card.Add<Label>("Hint", {}, "Typing, selecting, whole words with control, and the clipboard.",
                    TextStyle{.Size = 12, .Color = Muted});
}

void InterfaceSample::AddLists(Element& card) {
    auto& list = card.Add<ScrollView>("List", {}, Axis::Vertical, Color{0, 0, 0, 0.35f});
    list.SetSizeHint({.PreferredHeight = 260, .FlexibleHeight = 1});
    list.Content().SetLayout(StackLayout{.Spacing = 4, .Padding = {6, 6, 6, 6}, .ExpandWidth = true});
    // The content keeps the width of the view and takes its height from the rows: 40 of 30, 39
    // gaps of 4 and the padding make 1368, far more than the 260 asked for, so there is something
    // to scroll.
    list.Content().SetFit(false, true);
    for (int i = 1; i <= 40; ++i) {
        auto& row = list.Content().Add<Button>("Row", {}, outline_);
        row.SetSizeHint({.PreferredHeight = 30});
        row.Add<Label>("Name", Placement::Fill(8), "Commander " + ToText(i), TextStyle{.Size = 13, .Color = Bright});
        // Counts down against the names, from 40 in the first row to 1 in the last. Both labels
        // fill the row, and this one is aligned right to keep clear of the name.
        row.Add<Label>("Level", Placement::Fill(8), "Lv " + ToText(41 - i),
                       TextStyle{.Size = 13, .Color = Amber, .Align = Anchor::Right});
    }

    auto& strip = card.Add<ScrollView>("Strip", {}, Axis::Horizontal, Color{0, 0, 0, 0.35f});
    strip.SetSizeHint({.PreferredHeight = 56});
    strip.Content().SetLayout(
        StackLayout{.Direction = Axis::Horizontal, .Spacing = 6, .Padding = {6, 6, 6, 6}, .ExpandHeight = true});
    // The other way round from the list: the width follows the cells, 1006 in all, and the height
    // is that of the strip. Its 56 less the padding leaves 44, which makes the cells square.
    strip.Content().SetFit(true, false);
    for (int i = 1; i <= 20; ++i) {
        strip.Content().Add<Image>("Cell", {}, amber_).SetSizeHint({.PreferredWidth = 44});
    }

    Element& grid = card.Add("Codes");
    // Three columns of 112 with gaps of 8 need a width of 352, and the six codes fill two rows.
    grid.SetLayout(GridLayout{.Cell = {112, 30}, .Spacing = {8, 8}, .Columns = 3, .Align = Anchor::Top});
    for (int i = 1; i <= 6; ++i) {
        auto& cell = grid.Add<Image>("Cell", {}, Color{0, 0, 0, 0.3f});
        cell.SetOutline(Crystal.WithAlpha(0.6f));
        cell.Add<Label>("Code", Placement::Fill(4), "CODE-" + ToText(i * 377),
                        TextStyle{.Size = 13, .Color = Crystal, .Align = Anchor::Center});
    }
}

void InterfaceSample::Update(double now) {
    // The immediate layer is not part of the canvas, so hiding the canvas would not hide what is
    // drawn here.
    if (!canvas_.IsSelfActive()) {
        return;
    }
    // A radar sweep over everything else.
    ImmediateLayer& gui = ui_.Immediate();
    // Multiplying by the scale turns canvas units into those of the immediate layer. The 0.34 is
    // the right edge of the text card, so change it along with the constructor.
    const Vector2 middle(canvas_.Size().x * canvas_.Scale() * 0.34f - 60, 60);
    gui.Label({middle.x - 40, middle.y + 22, 80, 14}, "immediate",
              TextStyle{.Size = 10, .Color = Muted, .Align = Anchor::Center});
    // The label is drawn before this so that it stays upright, and the result is kept in a
    // variable so that it lasts until the box is drawn. One turn takes 4 seconds; the remainder is
    // taken in double, before the narrowing, to keep the motion smooth at large times.
    const auto turned = gui.Rotate(static_cast<float>(std::fmod(now * 90, 360)), middle);
    gui.Box({middle.x - 1, middle.y - 20, 2, 40}, Crystal);
}

}  // namespace Ordovan::Gallery
