/*
 * Checks where typed text, keys and gamepad steps go. The first tests edit input fields, with one
 * focused from the start and a string in place of the system's clipboard; the later ones move the
 * focus between buttons, by direct calls or through a simulated gamepad. Input is written into the
 * fixture's input state and takes effect when a frame runs, so the order of input, Frame() and
 * expectation matters.
 */
#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

class InputFieldTests : public UiFixture {
protected:
    // The body runs after the members below are built, so the field already exists when it gets
    // the focus. Both functions work on this object's string, which lets a test set what is pasted
    // and read what was copied.
    InputFieldTests() {
        ui.Clipboard = {[this] { return clipboard; },
                        [this](const std::string& text) {
                            clipboard = text;
                            return true;
                        }};
        ui.Focus(field);
    }

    std::string clipboard;
    InputField& field = canvas.Add<InputField>("Field", Placement::At({0, 0}, {100, 100}, {200, 40}));
};

TEST_F(InputFieldTests, EditingKeys) {
    struct Case {
        std::vector<TextEvent> Events;
        std::string Text;
    };
    const auto key = [](Key pressed, bool shift = false, bool control = false) {
        return TextEvent{{}, pressed, shift, control};
    };
    const TextEvent x{"x"};
    // Focusing selects the whole text, so a first Left or Right only drops the selection, at the
    // start or the end. Control works by words: after Home, Control and Right stop behind "două",
    // and Backspace then takes the two-byte ă whole.
    const Case cases[] = {
        {{x}, "x"},  // the focus selected everything
        {{key(Key::End), x}, "două tancurix"},
        {{key(Key::Home), x}, "xdouă tancuri"},
        {{key(Key::Right), key(Key::Backspace)}, "două tancur"},
        {{key(Key::Left), key(Key::Delete)}, "ouă tancuri"},
        {{key(Key::Home), key(Key::Right, false, true), key(Key::Backspace)}, "dou tancuri"},
        {{key(Key::End), key(Key::Backspace, false, true)}, "două "},
        {{key(Key::Home), key(Key::Right, true), key(Key::Right, true), x}, "xuă tancuri"},
        {{key(Key::X, false, true), key(Key::V, false, true), key(Key::V, false, true)}, "două tancuridouă tancuri"},
        {{key(Key::End), key(Key::A, false, true), key(Key::Delete)}, ""},
    };
    for (const Case& row : cases) {
        // Dropping the focus and giving it back selects the new text afresh for each row. The
        // row's events are then handled in one frame, in their order.
        ui.Focus(nullptr);
        field.SetText("două tancuri");
        ui.Focus(field);
        input.Typed = row.Events;
        Frame();
        EXPECT_EQ(field.GetText(), row.Text);
    }
}

TEST_F(InputFieldTests, TheLimitCountsUtf16UnitsAndPastedLinesBecomeOne) {
    std::vector<std::string> heard;
    field.OnChange = [&](const std::string& text) { heard.push_back(text); };
    field.SetCharacterLimit(5);
    // Line breaks and the tab are dropped. Then a, b and ș count one unit each and the rocket two,
    // which makes 5, so "cd" falls away and a later "e" changes nothing.
    clipboard = "ab\r\n\tș🚀cd";
    Type(Key::V, false, true);
    EXPECT_EQ(field.GetText(), "abș🚀");
    Type("e");
    EXPECT_THAT(heard, testing::ElementsAre("abș🚀"));
    field.SetText("1234567");
    EXPECT_EQ(field.GetText(), "12345");
}

TEST_F(InputFieldTests, WhatWasCopiedWithBlanksAroundItIsPastedWithoutThem) {
    field.SetCharacterLimit(5);
    // The text between the blanks is 5 units long, so it fits only if the blanks are cut off
    // before the limit is applied.
    clipboard = "  \n  a b c\r\n ";
    Type(Key::V, false, true);
    EXPECT_EQ(field.GetText(), "a b c");
    clipboard = " \n ";
    Type(Key::A, false, true);
    Type(Key::V, false, true);
    EXPECT_EQ(field.GetText(), "");
}

TEST_F(InputFieldTests, TabGoesFromFieldToFieldAndAround) {
    canvas.Add<Button>("Button");
    InputField& second = canvas.Add<InputField>("Second");
    // Neither the button nor the hidden field is a stop. That leaves two fields, so Tab from the
    // second wraps around, and so does Shift with Tab from the first.
    canvas.Add<InputField>("Hidden").SetActive(false);
    Type(Key::Tab);
    EXPECT_TRUE(second.IsFocused());
    Type("x");
    EXPECT_EQ(second.GetText(), "x");
    Type(Key::Tab);
    EXPECT_TRUE(field.IsFocused());
    Type(Key::Tab, true);
    EXPECT_TRUE(second.IsFocused());
}

TEST_F(InputFieldTests, TheFieldThatIsWrittenInIsSeen) {
    auto& list = canvas.Add<ScrollView>("List", Placement::At({0, 0}, {400, 100}, {200, 80}));
    list.Content().SetLayout(StackLayout{.ExpandWidth = true});
    list.Content().SetFit(false, true);
    InputField* last = nullptr;
    for (int i = 0; i < 4; ++i) {
        last = &list.Content().Add<InputField>("Field");
        last->SetSizeHint({.PreferredHeight = 40});
    }
    Frame();
    ui.Focus(*last);
    Frame();
    EXPECT_GE(last->ScreenBounds().Y, list.ScreenBounds().Y);
}

TEST_F(InputFieldTests, AWrappedTextIsSeenWholeAndEditedInEachLine) {
    field.SetWrapped(true);
    field.SetFit(false, true);
    Type("WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW");
    const Rectangle area = field.TextArea().BoundsIn(canvas);
    const Rectangle end = field.TextLabel().CaretAt(60);
    EXPECT_GE(area.Height, 3 * end.Height);
    EXPECT_GE(end.Y, 0);
    const Rectangle inSecondLine = field.TextLabel().CaretAt(30);
    // Y goes up, so a lower line has the smaller Y. A point 2 units above the foot of the caret
    // must lead back to the same offset.
    EXPECT_LT(inSecondLine.Y, field.TextLabel().CaretAt(0).Y);
    EXPECT_EQ(field.TextLabel().OffsetAt({inSecondLine.X, inSecondLine.Y + 2}), 30u);
}

TEST_F(InputFieldTests, APasswordNeverShowsAndNeverLeaves) {
    field.SetPassword(true);
    Type("pâine");
    // One dot stands for each character, not for each byte: â takes two. The caret still moves by
    // the real text, for two steps from the start put the X behind â.
    EXPECT_EQ(field.TextLabel().GetText(), "•••••");
    Type(Key::A, false, true);
    Type(Key::C, false, true);
    Type(Key::X, false, true);
    EXPECT_EQ(clipboard, "");
    EXPECT_EQ(field.GetText(), "pâine");
    Type(Key::Left);
    Type(Key::Right);
    Type(Key::Right);
    Type("X");
    EXPECT_EQ(field.GetText(), "pâXine");
}

TEST_F(InputFieldTests, AKeyboardThatEditsByItselfHandsOverAll) {
    std::string heard;
    field.OnChange = [&](const std::string& text) { heard = text; };
    field.SetCharacterLimit(4);
    // Whole marks the text as the complete content and not as an insertion. Its selection from 1
    // to 2 covers the "n", which the "l" then replaces.
    input.Typed.push_back({.Text = "Ană", .Whole = TextEvent::Selection{1, 2}});
    Frame();
    EXPECT_EQ(heard, "Ană");
    Type("l");
    EXPECT_EQ(field.GetText(), "Ală") << "its selection is the field's";
    input.Typed.push_back({.Text = "Alabama", .Whole = TextEvent::Selection{7, 7}});
    Frame();
    EXPECT_EQ(field.GetText(), "Alab");
}

TEST_F(InputFieldTests, AReadOnlyFieldIsCopiedFrom) {
    field.SetText("CODE-1");
    field.SetReadOnly(true);
    Type(Key::A, false, true);
    Type("x");
    Type(Key::Backspace);
    Type(Key::V, false, true);
    // The clipboard is empty until here: cutting from a read-only field copies the selection and
    // leaves the text.
    Type(Key::X, false, true);
    EXPECT_EQ(field.GetText(), "CODE-1");
    EXPECT_EQ(clipboard, "CODE-1");
}

TEST_F(InputFieldTests, EnterHandsOverAndKeysOfThisFrameStayWithTheField) {
    std::string submitted;
    field.OnSubmit = [&](const std::string& text) { submitted = text; };
    Type("go");
    EXPECT_TRUE(ui.IsTyping());
    Type(Key::Enter);
    EXPECT_EQ(submitted, "go");
    EXPECT_EQ(ui.Focused(), nullptr);
    EXPECT_TRUE(ui.IsTyping()) << "the same Enter is no hotkey";
    Frame();
    EXPECT_FALSE(ui.IsTyping());
}

TEST_F(InputFieldTests, WhatWasTypedJustBeforeAClickIsKept) {
    auto& other = canvas.Add<InputField>("Other", Placement::At({0, 0}, {500, 500}, {100, 40}));
    ui.Focus(field);
    MoveMouse({550, 520});
    // Text and press arrive in the same frame, so the old field must get the text before the click
    // moves the focus.
    input.Typed.push_back({.Text = "all"});
    Press();
    EXPECT_EQ(ui.Focused(), &other);
    EXPECT_EQ(field.GetText(), "all");
    EXPECT_EQ(other.GetText(), "");
}

TEST_F(InputFieldTests, AClickSetsTheCaretAndADragSelects) {
    field.SetText("iiiiWWWW");
    // Narrow and wide letters side by side show that the caret follows measured widths: the point
    // lies between the last "i" and the first "W".
    Vector2 point(112 + field.TextLabel().Measure("iiii").x, 120);
    Click(point);
    Type("|");
    EXPECT_EQ(field.GetText(), "iiii|WWWW");
    MoveMouse({113, 120});
    Press();
    MoveMouse(point);
    Release();
    // Empty text must leave the selection alone, or the Delete after it would take the "|" as
    // well.
    Type("");
    Type(Key::Delete);
    EXPECT_EQ(field.GetText(), "|WWWW");
    Click({10, 10});
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(InputFieldTests, ALongTextMovesSoThatTheCaretShows) {
    Type("A text that is much longer than the field could ever show at once");
    const Rectangle area = field.TextArea().BoundsIn(canvas);
    const float end = field.TextLabel().BoundsIn(canvas).X + field.TextLabel().CaretAt(field.GetText().size()).X;
    EXPECT_LE(end, area.X + area.Width);
    EXPECT_GT(end, area.X + area.Width - 10);
    Type(Key::Home);
    EXPECT_EQ(field.TextLabel().BoundsIn(canvas).X, area.X);
}

class FocusTests : public UiFixture {
protected:
    Button& AddButton(Vector2 position) {
        return canvas.Add<Button>("Button", Placement::At({0, 0}, position, {40, 40}));
    }
    // The canvas belongs to the base class, so it is ready when these are built. They are added in
    // this order, and the gamepad enters at middle, the first.
    Button& middle = AddButton({200, 200});
    Button& right = AddButton({300, 210});
    Button& farRight = AddButton({400, 200});
    Button& up = AddButton({210, 400});
};

TEST_F(FocusTests, TheFocusMovesToTheNearest) {
    ui.Focus(middle);
    ui.Navigate(Direction::Right);
    EXPECT_EQ(ui.Focused(), &right);
    ui.Navigate(Direction::Left);
    ui.Navigate(Direction::Up);
    EXPECT_EQ(ui.Focused(), &up);
    ui.Navigate(Direction::Up);
    EXPECT_EQ(ui.Focused(), &up) << "nothing lies there";
    up.SetActive(false);
    EXPECT_EQ(ui.Focused(), nullptr);
}

TEST_F(FocusTests, AWideControlIsAsNearAsItsEdge) {
    // The slider ends at 420, only 30 units from the button at 450, but its centre is at 220.
    // Measured between centres, the two buttons at 380 would be nearer.
    auto& slider = canvas.Add<Slider>("Slider", Placement::At({0, 0}, {20, 300}, {400, 20}));
    Button& beside = AddButton({450, 290});
    AddButton({380, 340});
    AddButton({380, 240});
    ui.Focus(beside);
    ui.Navigate(Direction::Left);
    EXPECT_EQ(ui.Focused(), &slider);
}

struct ChosenButton : Button {
    using Button::Button;
    bool IsChosen() const override { return true; }
};

TEST_F(FocusTests, AmongEqualsTheChosenOneGetsTheFocus) {
    // middle, farRight and Tab all begin 140 units above the list and within its width, so
    // distance cannot decide and IsChosen does.
    auto& list = canvas.Add<Button>("List", Placement::At({0, 0}, {180, 20}, {300, 40}));
    auto& chosen = canvas.Add<ChosenButton>("Tab", Placement::At({0, 0}, {420, 200}, {40, 40}));
    ui.Focus(list);
    ui.Navigate(Direction::Up);
    EXPECT_EQ(ui.Focused(), &chosen);
    ui.Navigate(Direction::Down);
    ui.Navigate(Direction::Right);
    EXPECT_EQ(ui.Focused(), &list) << "no button above its end lies to the right of it";
}

class GamepadFocusTests : public FocusTests {
protected:
    GamepadFocusTests() {
        input.Gamepad.Present = true;
        input.InUse = Device::Gamepad;
    }
    void Push(PadButton button) {
        input.Gamepad.Pressed.set(static_cast<std::size_t>(button));
        Frame();
    }
    // The second frame, with nothing held, ends the push, so that the next Walk counts as a new
    // step and not as holding on.
    void Walk(PadButton way) {
        input.Gamepad.Held.set(static_cast<std::size_t>(way));
        Frame();
        input.Gamepad.Held.reset();
        Frame();
    }
};

TEST_F(GamepadFocusTests, ItEntersWalksClicksAndLeaves) {
    int clicks = 0;
    right.OnClick = [&] { ++clicks; };
    Push(PadButton::South);
    EXPECT_EQ(ui.Focused(), nullptr) << "the gamepad belongs to the game at first";
    Push(PadButton::Start);
    EXPECT_EQ(ui.Focused(), &middle);
    EXPECT_EQ(ui.FreePad().Pressed.count(), 0u);
    input.Gamepad.LeftStick = {1, 0.2f};
    Frame();
    Frame();
    EXPECT_EQ(ui.Focused(), &right) << "one step until the stick has been held for a while";
    input.Gamepad.LeftStick = {0, 0};
    Push(PadButton::South);
    EXPECT_EQ(clicks, 1);
    Push(PadButton::East);
    EXPECT_EQ(ui.GamepadFocused(), nullptr);
    Push(PadButton::South);
    EXPECT_TRUE(ui.FreePad().WentDown(PadButton::South));
    EXPECT_EQ(clicks, 1);
}

TEST_F(GamepadFocusTests, TheFocusIsNeverLost) {
    Push(PadButton::Start);
    Walk(PadButton::Right);
    right.SetInteractable(false);
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &right) << "the player may be waiting for it";
    // middle and farRight lie equally far to either side of it, and middle, which was added first,
    // is expected.
    right.Destroy();
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &middle) << "the nearest";

    // A window takes it, keeps it, and gives it back.
    Canvas& window = ui.AddCanvas("Window", 10);
    window.SetModal(true);
    auto& close = window.Add<Button>("Close", Placement::At({0, 0}, {600, 500}, {40, 40}));
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &close);
    for (const PadButton way : {PadButton::Left, PadButton::Down, PadButton::Start}) {
        Walk(way);
        Push(way);
        EXPECT_EQ(ui.GamepadFocused(), &close);
    }
    // East reaches the window as Escape. The window is destroyed while its own handler runs, so
    // after that the handler touches nothing but its parameter.
    window.OnKey = [&](Key key) {
        window.Destroy();
        return key == Key::Escape;
    };
    Push(PadButton::East);
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &middle);
}

TEST_F(GamepadFocusTests, AMenuThatOpensBelowAWindowWaitsForItToClose) {
    Push(PadButton::Start);
    Canvas& window = ui.AddCanvas("Window", 10);
    window.SetModal(true);
    window.Add<Button>("First", Placement::At({0, 0}, {100, 500}, {40, 40}));
    auto& used = window.Add<Button>("Used", Placement::At({0, 0}, {600, 500}, {40, 40}));
    ui.Focus(used);
    // The request for up is kept while the window is open, and then wins over middle, where the
    // gamepad was before.
    ui.BringGamepad(up);
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &used);
    window.Destroy();
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &up);
}

TEST_F(GamepadFocusTests, EachWindowThatClosesGivesItBackToWhereItWasBelow) {
    Push(PadButton::Start);
    Walk(PadButton::Right);
    std::vector<Canvas*> windows;
    // Each window is left on its second button and not where it began, so coming back to "Opens
    // another" shows that the place was remembered. Both have order 10; the later one takes the
    // focus.
    for (const float corner : {20.0f, 500.0f}) {
        windows.push_back(&ui.AddCanvas("Window", 10));
        windows.back()->SetModal(true);
        windows.back()->Add<Button>("First", Placement::At({0, 0}, {corner, corner}, {40, 40}));
        windows.back()->Add<Button>("Opens another", Placement::At({0, 0}, {corner + 50, corner}, {40, 40}));
        Frame();
        Walk(PadButton::Right);
    }
    windows.back()->Destroy();
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), windows.front()->Find("Opens another"));
    windows.front()->Destroy();
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &right);
}

TEST_F(GamepadFocusTests, AWindowThatAMouseOpenedGivesItBackToo) {
    Push(PadButton::Start);
    Walk(PadButton::Right);
    for (const Device opens : {Device::Gamepad, Device::Mouse}) {
        // In the second round the window opens while the mouse is in use, and the gamepad is taken
        // up again just before it closes.
        input.InUse = opens;
        Frame();
        Canvas& window = ui.AddCanvas("Window", 10);
        window.SetModal(true);
        window.Add<Button>("Close", Placement::At({0, 0}, {20, 20}, {40, 40}));
        Frame();
        input.InUse = Device::Gamepad;
        Frame();
        window.Destroy();
        Frame();
        EXPECT_EQ(ui.GamepadFocused(), &right);
    }
}

TEST_F(GamepadFocusTests, AMenuThatOpensByItselfLeavesThePlaceAsItWas) {
    Push(PadButton::Start);
    Walk(PadButton::Right);
    Push(PadButton::Start);
    // Bringing the gamepad to up and releasing it does not change where Start enters next.
    // GuideGamepad does change it: one Start leaves, and the next enters at farRight.
    ui.BringGamepad(up);
    Frame();
    ui.ReleaseGamepad();
    Push(PadButton::Start);
    EXPECT_EQ(ui.GamepadFocused(), &right);
    ui.GuideGamepad(farRight);
    Push(PadButton::Start);
    Push(PadButton::Start);
    EXPECT_EQ(ui.GamepadFocused(), &farRight);
}

TEST_F(GamepadFocusTests, AWindowBeginsInItsListAndNotOnTheButtonThatClosesIt) {
    Push(PadButton::Start);
    Canvas& window = ui.AddCanvas("Window", 10);
    window.SetModal(true);
    window.Add<Button>("Close", Placement::At({0, 0}, {600, 500}, {40, 40}));
    auto& list = window.Add<ScrollView>("List", Placement::At({0, 0}, {200, 20}, {100, 100}));
    list.Content().Add<Button>("Auto", Placement::At({0, 0}, {10, 10}, {40, 40}));
    // Close is the first button in the window and Auto the first in the list, so the order of
    // adding does not explain the focus: the list goes before the loose button, and the chosen
    // entry before its neighbour.
    auto& now = list.Content().Add<ChosenButton>("Low", Placement::At({0, 0}, {50, 10}, {40, 40}));
    Frame();
    EXPECT_EQ(ui.GamepadFocused(), &now) << "pressing it by mistake changes nothing";
}

TEST_F(GamepadFocusTests, StartBeginsWhatAWindowIsThereFor) {
    Canvas& window = ui.AddCanvas("Window", 10);
    window.SetModal(true);
    window.Add<Button>("Close", Placement::At({0, 0}, {600, 500}, {40, 40}));
    std::vector<Key> heard;
    window.OnKey = [&](Key key) {
        heard.push_back(key);
        return true;
    };
    Frame();
    Push(PadButton::Start);
    Push(PadButton::East);
    EXPECT_THAT(heard, testing::ElementsAre(Key::Enter, Key::Escape));
}

TEST_F(GamepadFocusTests, WhatIsCoveredIsPassedOverAndListsScroll) {
    canvas.Add<Image>("Cover", Placement::At({0, 0}, {290, 190}, {70, 70}));
    auto& list = canvas.Add<ScrollView>("List", Placement::At({0, 0}, {200, 20}, {100, 100}));
    list.Content().SetLayout(StackLayout{});
    list.Content().SetFit(false, true);
    std::vector<Button*> rows;
    // Five rows of 40 make 200 units in a list 100 high, so walking down has to scroll. The list's
    // foot is at 20, and the check for 19 leaves one unit of slack.
    for (int i = 0; i < 5; ++i) {
        rows.push_back(&list.Content().Add<Button>("Row"));
        rows.back()->SetSizeHint({.PreferredWidth = 100, .PreferredHeight = 40});
    }
    ui.Focus(nullptr);
    Push(PadButton::Start);
    ui.Focus(middle);
    Walk(PadButton::Right);
    EXPECT_EQ(ui.Focused(), &farRight);
    ui.Focus(rows.front());
    for (int i = 0; i < 4; ++i) {
        Walk(PadButton::Down);
    }
    EXPECT_EQ(ui.Focused(), rows.back());
    EXPECT_GE(rows.back()->ScreenBounds().Y, 19) << "in sight";
}

TEST_F(FocusTests, ASliderKeepsTheFocusAlongItsAxis) {
    Slider& slider = canvas.Add<Slider>("Slider", Placement::At({0, 0}, {200, 100}, {100, 20}));
    ui.Focus(slider);
    // Along its axis the slider turns the step into a change of value, here 0.1; across it the
    // focus moves on, to middle right above.
    ui.Navigate(Direction::Right);
    EXPECT_EQ(slider.Value(), 0.1f);
    EXPECT_EQ(ui.Focused(), &slider);
    ui.Navigate(Direction::Up);
    EXPECT_EQ(ui.Focused(), &middle);
}

}  // namespace
}  // namespace Ordovan::Engine
