#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

class PointerTests : public UiFixture {
protected:
    Button& AddButton(Element& parent, Rectangle area) {
        auto& button = parent.Add<Button>("Button", Placement::At({0, 0}, {area.X, area.Y}, {area.Width, area.Height}));
        button.OnClick = [this] { ++clicks; };
        return button;
    }

    int clicks = 0;
};

TEST_F(PointerTests, AClickGoesDownAndUpOnTheSameButton) {
    Button& button = AddButton(canvas, {100, 100, 50, 50});
    button.Add<Image>("Icon", Placement::Fill());
    Click({120, 120});
    EXPECT_EQ(clicks, 1) << "through its icon";
    Click({120, 120}, MouseButton::Right);
    EXPECT_EQ(clicks, 1);

    MoveMouse({120, 120});
    Press();
    MoveMouse({10, 10});
    Release();
    EXPECT_EQ(clicks, 1);

    input.Mouse.Position = {120, 120};
    input.Mouse.Pressed.set(0);
    input.Mouse.Released.set(0);
    Frame();
    EXPECT_EQ(clicks, 2) << "quicker than a frame";
}

TEST_F(PointerTests, WhatCoversAButtonTakesItsClicks) {
    AddButton(canvas, {100, 100, 50, 50});
    Canvas& above = ui.AddCanvas("Above", 5);
    Image& blocker = above.Add<Image>("Blocker", Placement::Fill(), Color{0, 0, 0, 0});
    EXPECT_EQ(ui.HitsAt({120, 120}), (std::vector<Element*>{&blocker, canvas.Children().front().get()}));
    Click({120, 120});
    EXPECT_EQ(clicks, 0);
    Wait();
    blocker.SetPointerTarget(false);
    Click({120, 120});
    EXPECT_EQ(clicks, 1);
    ui.AddCanvas("Below", -1).Add<Image>("Blocker", Placement::Fill(), Color{0, 0, 0, 0});
    Click({120, 120});
    EXPECT_EQ(clicks, 2);
}

TEST_F(PointerTests, AMouseThatLosesItsWindowClicksNothing) {
    AddButton(canvas, {100, 100, 50, 50});
    MoveMouse({120, 120});
    Press();
    input.Mouse.Held.reset();
    Frame();
    EXPECT_EQ(clicks, 0);
}

TEST_F(PointerTests, WhoeverPressesAgainAtOnceMeansWhatLayThereBefore) {
    auto& above = canvas.Add<Button>("Place", Placement::At({0, 0}, {100, 100}, {50, 50}));
    above.OnClick = [&] { above.SetActive(false); };
    auto& below = canvas.Add<Button>("Sell", Placement::At({0, 0}, {100, 100}, {50, 50}));
    below.MoveToBack();
    below.OnClick = [&] { ++clicks; };
    for (const Vector2 tap : {Vector2(120, 120), {125, 115}, {112, 120}}) {
        Click(tap);
        Frame(0.2f);
    }
    EXPECT_EQ(clicks, 0);
    below.SetActive(false);
    EXPECT_TRUE(ui.IsOverInterface({120, 120})) << "nor does it mean the ground";
    Wait();
    EXPECT_FALSE(ui.IsOverInterface({120, 120}));

    Click({120, 120});
    below.SetActive(true);
    EXPECT_FALSE(ui.IsOverInterface({120, 120})) << "it was the ground that was pressed";
    Click({120, 120});
    EXPECT_EQ(clicks, 0);
    Wait();
    Click({120, 120});
    EXPECT_EQ(clicks, 1);

    Wait();
    above.SetActive(true);
    above.OnClick = nullptr;
    Click({120, 120});
    canvas.OnKey = [&](Key) {
        above.SetActive(false);
        return true;
    };
    input.Keyboard.Pressed.set(static_cast<std::size_t>(Key::F3));
    Frame();
    Click({120, 120});
    EXPECT_EQ(clicks, 2) << "whoever has opened another menu means that";
}

TEST_F(PointerTests, QuickClicksOnTheSameOnNeighborsAndOnListsMadeAnewAllCount) {
    Element& list = canvas.Add("List", Placement::At({0, 0}, {100, 100}, {60, 40}));
    const std::function<void()> fill = [&] {
        list.DestroyChildren();
        for (int row = 0; row < 2; ++row) {
            AddButton(list, {0, 20.0f * row, 60, 20}).OnClick = [&] {
                ++clicks;
                fill();
            };
        }
    };
    fill();
    for (const float y : {110, 110, 125, 125, 110}) {
        Click({120, y});
    }
    EXPECT_EQ(clicks, 5);
}

TEST_F(PointerTests, ADisabledPageDisablesItsButtons) {
    Element& page = canvas.Add("Page", Placement::Fill());
    Button& button = AddButton(page, {100, 100, 50, 50});
    page.SetInteractable(false);
    Click({120, 120});
    EXPECT_EQ(clicks, 0);
    EXPECT_FALSE(button.IsInteractable());
    page.SetInteractable(true);
    Click({120, 120});
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTests, AHandlerMayDestroyItsButtonAndCanvas) {
    Button& button = AddButton(canvas, {100, 100, 50, 50});
    button.OnClick = [&] {
        canvas.Destroy();
        ++clicks;
    };
    Click({120, 120});
    EXPECT_EQ(clicks, 1);
    ui.Draw();
    Click({120, 120});
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTests, ElementsHearOfPointersOverThemAndOverTheirChildren) {
    std::string heard;
    Element& card = canvas.Add("Card", Placement::At({0, 0}, {100, 100}, {100, 100}));
    card.OnPointer().Enter = [&](const PointerEvent&) { heard += "enter "; };
    card.OnPointer().Leave = [&](const PointerEvent&) { heard += "leave "; };
    card.OnPointer().Down = [&](const PointerEvent& event) {
        heard += event.Button == MouseButton::Right ? "right " : "down ";
    };
    card.OnPointer().Drag = [&](const PointerEvent& event) {
        heard += "drag" + std::to_string(int(event.Movement.x)) + " ";
    };
    card.OnPointer().Up = [&](const PointerEvent&) { heard += "up "; };
    AddButton(card, {50, 50, 50, 50});

    MoveMouse({110, 110});
    MoveMouse({160, 160});
    Click({160, 160});
    EXPECT_EQ(std::exchange(heard, ""), "enter ") << "the button takes the click";
    MoveMouse({110, 110});
    Press();
    MoveMouse({300, 110});
    Release();
    EXPECT_EQ(std::exchange(heard, ""), "down leave drag190 up ");
    Click({110, 110}, MouseButton::Right);
    EXPECT_EQ(heard, "enter right up ");
}

TEST_F(PointerTests, AButtonTellsOfHoveringEvenWhileDisabled) {
    Button& button = AddButton(canvas, {100, 100, 50, 50});
    std::string tip;
    button.OnPointer().Enter = [&](const PointerEvent&) { tip = "Needs a power plant"; };
    button.OnPointer().Leave = [&](const PointerEvent&) { tip.clear(); };
    button.SetInteractable(false);
    MoveMouse({120, 120});
    EXPECT_EQ(tip, "Needs a power plant");
    button.SetActive(false);
    Frame();
    EXPECT_EQ(tip, "");
}

TEST_F(PointerTests, ALockedCursorPointsAtNothing) {
    AddButton(canvas, {100, 100, 50, 50});
    input.Mouse.Locked = true;
    Click({120, 120});
    EXPECT_EQ(clicks, 0);
}

TEST_F(PointerTests, FingersTapAndACancelledOneDoesNot) {
    AddButton(canvas, {100, 100, 50, 50});
    for (const TouchPhase end : {TouchPhase::Cancelled, TouchPhase::Ended}) {
        input.Touches = {{7, {120, 120}, TouchPhase::Began}, {8, {10, 10}, TouchPhase::Began}};
        Frame();
        input.Touches = {{7, {121, 120}, end}, {8, {10, 10}, TouchPhase::Ended}};
        Frame();
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTests, TurnedAndScaledElementsAreHitWhereTheyAreSeen) {
    Image& bar = canvas.Add<Image>("Bar", Placement::At(Anchor::Center, {0, 0}, {200, 10}));
    EXPECT_TRUE(ui.IsOverInterface({480, 300}));
    bar.SetRotation(90);
    EXPECT_FALSE(ui.IsOverInterface({480, 300}));
    EXPECT_TRUE(ui.IsOverInterface({400, 380}));
    bar.SetScale({0.5f, 1});
    EXPECT_FALSE(ui.IsOverInterface({400, 380}));
    bar.SetScale({0, 0});
    EXPECT_FALSE(ui.IsOverInterface({400, 300}));
}

class ScrollTests : public PointerTests {
protected:
    ScrollTests() {
        view.Content().SetSize({0, 500});
        view.SetWheelStep(40);
    }

    ScrollView& view = canvas.Add<ScrollView>("View", Placement::At({0, 0}, {100, 100}, {200, 100}));
};

TEST_F(ScrollTests, TheWheelStopsAtTheEnds) {
    EXPECT_EQ(view.Position(), 1);
    input.Mouse.Wheel = {0, -1};
    MoveMouse({150, 150});
    EXPECT_FLOAT_EQ(view.Position(), 0.9f);
    EXPECT_EQ(view.Content().Bounds().Y, -360);
    for (const float notches : {-50.0f, 50.0f}) {
        input.Mouse.Wheel = {0, notches};
        Frame();
        EXPECT_EQ(view.Position(), notches > 0 ? 1 : 0);
    }
    view.SetPosition(0);
    view.Content().SetSize({0, 40});
    EXPECT_EQ(view.Content().Bounds().Y, 60) << "short content stays at the top";
}

TEST_F(ScrollTests, AFingerScrollsPastFieldsAndATapChoosesOne) {
    auto& field = view.Content().Add<InputField>("Field", Placement::At({0, 0}, {0, 360}, {200, 60}));
    const auto touch = [&](Vector2 place, TouchPhase phase) {
        input.Touches = {{7, place, phase}};
        Frame();
    };
    touch({150, 110}, TouchPhase::Began);
    EXPECT_FALSE(ui.Focused()) << "nobody knows yet what it wants";
    touch({150, 112}, TouchPhase::Moved);
    touch({150, 112}, TouchPhase::Ended);
    EXPECT_EQ(ui.Focused(), &field);
    EXPECT_LT(view.Position(), 1) << "what was hidden of it comes to sight";
    ui.Focus(nullptr);
    const float before = view.Position();
    touch({150, 120}, TouchPhase::Began);
    touch({150, 150}, TouchPhase::Moved);
    touch({150, 180}, TouchPhase::Moved);
    EXPECT_LT(view.Position(), before);
    touch({150, 180}, TouchPhase::Ended);
    EXPECT_FALSE(ui.Focused());
}

TEST_F(ScrollTests, ATapOnWhatIsHalfHiddenMovesNothing) {
    AddButton(view.Content(), {0, 360, 200, 60});
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        input.Touches = {{7, {150, 110}, phase}};
        Frame();
    }
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(view.Position(), 1);
}

TEST_F(ScrollTests, ADragScrollsInPlaceOfTheClickAndRollsOut) {
    AddButton(view.Content(), {0, 400, 200, 100});
    MoveMouse({150, 120});
    Press();
    MoveMouse({150, 122});
    EXPECT_EQ(view.Position(), 1) << "a click may tremble";
    for (float y = 130; y < 190; y += 10) {
        MoveMouse({150, y});
    }
    Release();
    EXPECT_EQ(clicks, 0);
    const float released = view.Position();
    EXPECT_LT(released, 1);
    Frame();
    EXPECT_LT(view.Position(), released);
    Press();
    const float stopped = view.Position();
    Release();
    EXPECT_EQ(clicks, 0) << "whoever stops it means nothing below";
    EXPECT_EQ(view.Position(), stopped);
    view.SetPosition(0.5f);
    Frame();
    EXPECT_EQ(view.Position(), 0.5f);
}

TEST_F(ScrollTests, AMouseMaySlipWhileItClicksAndClickRightAfterTheWheel) {
    AddButton(view.Content(), {0, 430, 200, 70});
    view.Content().Add<Button>("Next", Placement::At({0, 0}, {0, 360}, {200, 70})).OnClick = [this] { clicks += 10; };
    MoveMouse({150, 145});
    Press();
    MoveMouse({162, 150});
    Release();
    EXPECT_EQ(clicks, 1);
    Click({162, 150});
    input.Mouse.Wheel = {0, -2};
    Frame();
    Click({162, 150});
    EXPECT_EQ(clicks, 12);
}

TEST_F(ScrollTests, ClippedPartsAreOutOfReachUntilRevealed) {
    Button& button = AddButton(view.Content(), {0, 0, 50, 50});
    EXPECT_TRUE(ui.HitsAt({110, -280}).empty());
    view.Reveal(button);
    EXPECT_EQ(view.Position(), 0);
    Click({110, 110});
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTests, AFingerThatRestsClicksRightInPlaceOfLeft) {
    std::vector<MouseButton> heard;
    auto& button = canvas.Add<Button>("Held", Placement::At({0, 0}, {100, 100}, {50, 50}));
    button.OnClick = [&] { heard.push_back(MouseButton::Left); };
    button.OnPointer().Click = [&](const PointerEvent& event) {
        if (event.Button == MouseButton::Right) {
            heard.push_back(event.Button);
        }
    };
    const auto hold = [&](Vector2 slip) {
        input.Touches = {{7, {120, 120}, TouchPhase::Began}};
        Frame();
        input.Touches = {{7, Vector2(120, 120) + slip, TouchPhase::Moved}};
        Frame(0.05f);
        for (int i = 0; i < 6; ++i) {
            input.Touches = {{7, Vector2(120, 120) + slip, TouchPhase::Stationary}};
            Frame(0.1f);
        }
        input.Touches = {{7, Vector2(120, 120) + slip, TouchPhase::Ended}};
        Frame();
    };
    hold({2, 0});
    EXPECT_THAT(heard, testing::ElementsAre(MouseButton::Right));
    hold({15, 0});
    EXPECT_THAT(heard, testing::ElementsAre(MouseButton::Right, MouseButton::Left)) << "it did not rest";
}

TEST_F(PointerTests, ASlowFingerPressesAButtonThatHasNothingToExplain) {
    auto& button = canvas.Add<Button>("Yes", Placement::At({0, 0}, {100, 100}, {50, 50}));
    button.OnClick = [this] { ++clicks; };
    for (const char* hint : {"", "What it is for"}) {
        button.SetHint(hint);
        input.Touches = {{7, {120, 120}, TouchPhase::Began}};
        Frame();
        for (int i = 0; i < 7; ++i) {
            input.Touches = {{7, {120, 120}, TouchPhase::Stationary}};
            Frame(0.1f);
        }
        EXPECT_EQ(ui.Explained() != nullptr, !button.Hint().empty());
        input.Touches = {{7, {120, 120}, TouchPhase::Ended}};
        Frame();
        EXPECT_EQ(clicks, 1) << hint;
    }
}

TEST_F(PointerTests, ASliderFollowsThePointerAndTheHandleKeepsItsGrip) {
    Slider& slider = canvas.Add<Slider>("Slider", Placement::At({0, 0}, {100, 100}, {216, 20}));
    std::vector<float> heard;
    slider.OnChange = [&](float value) { heard.push_back(value); };
    slider.SetValue(0.5f);
    EXPECT_TRUE(heard.empty());
    EXPECT_EQ(slider.HandleImage().Bounds(), (Rectangle{100, 0, 16, 20}));
    EXPECT_EQ(slider.FillImage().Bounds(), (Rectangle{0, 0, 108, 20}));

    MoveMouse({212, 110});
    Press();
    EXPECT_TRUE(heard.empty()) << "taken 4 off its middle";
    MoveMouse({232, 300});
    MoveMouse({1000, 110});
    Release();
    EXPECT_THAT(heard, testing::ElementsAre(testing::FloatEq(0.6f), 1));
    Click({108, 110});
    EXPECT_EQ(slider.Value(), 0);
    slider.SetInteractable(false);
    Click({200, 110});
    EXPECT_EQ(slider.Value(), 0);
}

TEST_F(PointerTests, AFingerScrollsPastASliderUnlessItFollowsIt) {
    auto& list = canvas.Add<ScrollView>("List", Placement::At({0, 0}, {100, 100}, {200, 100}));
    list.Content().SetSize({0, 300});
    auto& slider = list.Content().Add<Slider>("Slider", Placement::At(Anchor::Top, {0, -40}, {200, 20}));
    slider.SetValue(0.5f);
    const auto swipe = [&](Vector2 way) {
        const Vector2 start(140, 150);
        input.Touches = {{7, start, TouchPhase::Began}};
        Frame();
        for (const float part : {0.3f, 0.6f, 1.0f}) {
            input.Touches = {{7, start + part * way, TouchPhase::Moved}};
            Frame();
        }
        input.Touches = {{7, start + way, TouchPhase::Ended}};
        Frame();
    };
    swipe({10, 50});
    EXPECT_EQ(slider.Value(), 0.5f);
    EXPECT_LT(list.Position(), 1);
    list.SetPosition(1);
    swipe({50, 20});
    EXPECT_NEAR(slider.Value(), 0.45, 0.05);
    EXPECT_EQ(list.Position(), 1);
    swipe({0, 0});
    EXPECT_NEAR(slider.Value(), 0.17, 0.05) << "a tap";
}

TEST_F(PointerTests, AToggleSwitches) {
    Toggle& toggle = canvas.Add<Toggle>("Toggle", Placement::At({0, 0}, {0, 0}, {20, 20}));
    std::vector<bool> heard;
    toggle.OnChange = [&](bool on) { heard.push_back(on); };
    Click({10, 10});
    Click({10, 10});
    EXPECT_THAT(heard, testing::ElementsAre(true, false));
}

}  // namespace
}  // namespace Ordovan::Engine
