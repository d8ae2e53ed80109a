#include "UI/Look/LookFixture.h"
#include "UI/Look/Pieces/HintBox.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::UI {
namespace {

using namespace Engine;
using LookTests = LookFixture;

TEST_F(LookTests, ANumberKeepsItsWidthWhenDigitsGo) {
    Element& row = look.AddRow(canvas, Placement::Fill());
    Figure& credits = look.AddFigure(row, Glyph::Credits, "credits");
    Figure& power = look.AddFigure(row, Glyph::Bolt, "power");
    credits.SetText("1,840");
    const float place = power.Bounds().X;
    credits.SetText("40");
    EXPECT_EQ(power.Bounds().X, place);
    credits.SetText("11,840");
    EXPECT_GT(power.Bounds().X, place);
}

TEST_F(LookTests, EnterGivesTheFirstAnswerAndEscapeChangesNothing) {
    std::string chosen;
    const auto ask = [&](Key key) {
        const Question question(look, "hub_leave_confirm",
                                {{"training_confirm_yes", [&] { chosen += 'y'; }},
                                 {"training_confirm_no", {}},
                                 {"hub_retry", [&] { chosen += 'r'; }}});
        PressKey(Key::Space);
        EXPECT_TRUE(question.IsOpen());
        PressKey(key);
        EXPECT_FALSE(question.IsOpen());
    };
    ask(Key::Enter);
    ask(Key::Escape);
    EXPECT_EQ(chosen, "y");
}

TEST_F(LookTests, AWindowIsAsHighAsItsPiecesAndNeverHigherThanTheScreen) {
    UI::Window window(look, "hub_settings");
    const auto height = [&] {
        window.Open();
        return window.Body().Parent()->Parent()->Size().y;
    };
    const float empty = height();
    look.AddButton(window.Body(), "hub_retry", [] {});
    const float one = height();
    EXPECT_GE(one, empty + look.ControlHeight);
    EXPECT_GE(window.Body().Parent()->Size().y, look.ControlHeight) << "all of it shows";
    for (int i = 0; i < 40; ++i) {
        look.AddButton(window.Body(), "hub_retry", [] {});
    }
    EXPECT_GT(height(), 500);
    EXPECT_LT(height(), 600);
    PressKey(Key::Escape);
    EXPECT_FALSE(window.IsOpen());
}

TEST_F(LookTests, ADockedWindowStandsAtTheRightOfASmallScreenAndFillsANarrowOne) {
    UI::Window window(look, "hub_settings");
    window.Docks = true;
    const auto place = [&] {
        window.Open();
        return window.Body().Parent()->Parent()->Bounds();
    };
    EXPECT_EQ(place(), (Rectangle{352, 8, 440, 584}));
    ui.SetSafeArea({0, 0, 360, 600});
    EXPECT_EQ(place(), (Rectangle{8, 8, 344, 584}));
}

TEST_F(LookTests, WordsFitThePlayersHands) {
    const UI::Look forFingers(ui, icons, Faction::Vanguard, true);
    EXPECT_EQ(look.ForHands("alertJump"), "alertJump");
    EXPECT_EQ(look.ForHands("training_step1"), "training_step1_desktop");
    EXPECT_EQ(forFingers.ForHands("alertJump"), "alertJump_touch");
    EXPECT_EQ(forFingers.ForHands("hub_retry"), "hub_retry") << "the same for all";
    input.Gamepad.Present = true;
    input.InUse = Device::Gamepad;
    Frame();
    EXPECT_EQ(look.ForHands("alertJump"), "alertJump_pad");
    EXPECT_EQ(forFingers.ForHands("takeBackHint"), "takeBackHint_pad");
    EXPECT_EQ(look.ForHands("training_step4"), "training_step4_desktop") << "nothing of its own to say";
}

TEST_F(LookTests, AHintStaysOnTheScreen) {
    HintBox hints(look);
    ui.SetScale(1.5f);
    for (const Vector2 corner : {Anchor::TopLeft, Anchor::TopRight, Anchor::BottomLeft, Anchor::BottomRight}) {
        Element& button = look.AddButton(
            canvas, Glyph::Stop, "hub_friends_unavailable", [] {}, Placement::At(corner, {0, 0}, {32, 32}));
        MoveMouse(corner * Vector2(799, 599));
        const auto box = [&] { return ui.Canvases().back()->Find("SafeArea/Panel"); };
        hints.Update(0.1f);
        EXPECT_FALSE(box()->IsVisible()) << "the mouse may only be passing";
        hints.Update(0.5f);
        ASSERT_TRUE(box()->IsVisible());
        const Rectangle place = box()->ScreenBounds();
        EXPECT_GE(place.X, 0);
        EXPECT_GE(place.Y, 0);
        EXPECT_LE(place.X + place.Width, 800.5f);
        EXPECT_LE(place.Y + place.Height, 600.5f);
        EXPECT_FALSE(place.Contains(input.Mouse.Position));
        button.Destroy();
        Frame();
        hints.Update(0.1f);
    }
}

TEST_F(LookTests, AHintLeavesFreeWhereAPlacementIsCalledOff) {
    HintBox hints(look);
    const OwnedCanvas tools = look.AddCanvas("Place", Layer::Placement);
    const Element& panel = look.AddPanel(tools->SafeArea(), Placement::At(Anchor::Bottom, {0, 40}, {500, 80}));
    look.AddButton(
        canvas, Glyph::Stop, "hub_friends_unavailable", [] {}, Placement::At(Anchor::Bottom, {0, 0}, {32, 32}));
    MoveMouse({400, 10});
    hints.Update(0);
    hints.Update(1);
    const Element& hint = *ui.Canvases().back()->Find("SafeArea/Panel");
    ASSERT_TRUE(hint.IsVisible());
    EXPECT_GE(hint.ScreenBounds().Y, panel.ScreenBounds().Y + panel.ScreenBounds().Height);
}

TEST_F(LookTests, EscapeOrAClickPutsAHintAwayUntilSomethingElseIsPointedAt) {
    HintBox hints(look);
    look.AddButton(
        canvas, Glyph::Stop, "act_stop", [] {}, Placement::At(Anchor::TopLeft, {0, 0}, {32, 32}));
    const auto isShownAt = [&](Vector2 point) {
        MoveMouse(point);
        hints.Update(0);
        hints.Update(1);
        return ui.Canvases().back()->Find("SafeArea/Panel")->IsVisible();
    };
    EXPECT_TRUE(isShownAt({10, 590}));
    for (const auto& act : std::initializer_list<std::function<void()>>{[this] { PressKey(Key::Escape); },
                                                                        [this] {
                                                                            ui.ClickAt({10, 590}, MouseButton::Left);
                                                                        }}) {
        act();
        EXPECT_FALSE(isShownAt({12, 590}));
        EXPECT_FALSE(isShownAt({400, 300}));
        EXPECT_TRUE(isShownAt({10, 590}));
    }
}

TEST_F(LookTests, ForFingersAllThatIsPressedIsLargeEnough) {
    const Look touch(ui, icons, Faction::Vanguard, true);
    Element& row = touch.AddRow(canvas, Placement::Fill());
    for (const Element* control : std::initializer_list<const Element*>{
             &touch.AddButton(row, "play", [] {}), &touch.AddButton(row, Glyph::Stop, "act_stop", [] {}),
             &touch.AddSlider(row, [](float) {}), &touch.AddField(row, "hub_friends_prompt")}) {
        EXPECT_GE(control->Size().x, 44);
        EXPECT_GE(control->Size().y, 44);
    }
}

}  // namespace
}  // namespace Ordovan::UI
