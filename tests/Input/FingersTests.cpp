#include "Engine/Ui/Controls/Button.h"
#include "Input/CommanderFixture.h"

namespace Ordovan::Input {
namespace {

using Engine::TouchPhase;

/// A commander who has nothing but their fingers.
class FingersTests : public CommanderFixture {
protected:
    FingersTests() { devices.InUse = Engine::Device::Touchscreen; }

    void Touch(const std::vector<Engine::Touch>& touches, double seconds = 0.02) {
        devices.Touches = touches;
        ui.Update(devices, {800, 600}, static_cast<float>(seconds));
        scene.RunFrame(seconds);
    }
    void Tap(Vector2 at) {
        Touch({{0, at, TouchPhase::Began}});
        Touch({{0, at, TouchPhase::Ended}});
        Touch({});
    }
    void Rest(Vector2 at) {
        Touch({{0, at, TouchPhase::Began}});
        for (int i = 0; i < 6; ++i) {
            Touch({{0, at, TouchPhase::Stationary}}, 0.1);
        }
        Touch({{0, at, TouchPhase::Ended}});
        Touch({});
    }
};

TEST_F(FingersTests, TheGroundFollowsTheFinger) {
    Touch({{0, {400, 300}, TouchPhase::Began}});
    Touch({{0, {403, 300}, TouchPhase::Moved}});
    EXPECT_EQ(camera.Panned, Vector2(0)) << "it may still be a tap";
    Touch({{0, {430, 320}, TouchPhase::Moved}});
    EXPECT_EQ(camera.Panned, Vector2(-30, -20)) << "the view goes the other way, on both axes";
    Touch({{0, {430, 320}, TouchPhase::Ended}});
    EXPECT_TRUE(commands.empty());
}

TEST_F(FingersTests, TwoFingersComeCloserAndTurn) {
    Touch({{0, {300, 300}, TouchPhase::Began}, {1, {400, 300}, TouchPhase::Began}});
    Touch({{0, {250, 300}, TouchPhase::Moved}, {1, {450, 300}, TouchPhase::Moved}});
    EXPECT_FLOAT_EQ(camera.Zoomed, 2);
    EXPECT_EQ(camera.Turned, 0);
    Touch({{0, {350, 200}, TouchPhase::Moved}, {1, {350, 400}, TouchPhase::Moved}});
    EXPECT_NEAR(std::abs(camera.Turned), 90, 0.1f);
    // The one that stays goes on moving the ground, and never taps.
    Touch({{0, {350, 200}, TouchPhase::Ended}, {1, {350, 400}, TouchPhase::Stationary}});
    Touch({{1, {350, 400}, TouchPhase::Ended}});
    EXPECT_TRUE(commands.empty());
}

TEST_F(FingersTests, TapsSelectAndThenOrder) {
    Add(1, 100, 100);
    Add(2, 300, 100);
    Add(3, 500, 100, Me, "APC");
    Add(4, 500, 300, Enemy);
    Tap({100, 100});
    EXPECT_EQ(Selected(), Ids{1});
    Tap({500, 100});
    EXPECT_EQ(commands.back().Kind, CommandKind::LoadTransport);
    Tap({500, 300});
    EXPECT_EQ(commands.back().Kind, CommandKind::AttackTarget);
    actions.Orders.Next.AttackMove = true;
    Tap({300, 400});
    EXPECT_EQ(commands.back().Kind, CommandKind::AttackMove);
    Tap({300, 400});
    EXPECT_EQ(commands.back().Kind, CommandKind::Move);
    actions.Orders.Next.AttackMove = true;
    Tap({300, 100});
    EXPECT_EQ(Selected(), Ids{2}) << "one's own are never attacked";
    Tap({300, 100});
    EXPECT_EQ(Selected(), (Ids{1, 2})) << "a second tap means all of the kind";
    actions.Selection.Clear();
    Tap({700, 500});
    Tap({700, 500});
    EXPECT_EQ(Selected(), (Ids{1, 2, 3})) << "and on the ground, everybody";
}

TEST_F(FingersTests, AFingerThatRestsAlsoAsks) {
    Add(1, 100, 100);
    Add(4, 500, 300, Enemy);
    Tap({100, 100});
    commands.clear();
    Touch({{0, {500, 300}, TouchPhase::Began}});
    EXPECT_FALSE(actions.PointedAt());
    for (int i = 0; i < 6; ++i) {
        Touch({{0, {500, 300}, TouchPhase::Stationary}}, 0.1);
    }
    ASSERT_TRUE(actions.PointedAt());
    EXPECT_EQ(actions.PointedAt()->Id, 4);
    Touch({{0, {530, 300}, TouchPhase::Moved}});
    EXPECT_FALSE(actions.PointedAt());
    EXPECT_EQ(camera.Panned, Vector2(-30, 0)) << "it can still move the ground";
    Touch({{0, {530, 300}, TouchPhase::Ended}});
    EXPECT_TRUE(commands.empty());
    Rest({500, 300});
    ASSERT_EQ(commands.size(), 1u) << "and still taps";
    EXPECT_EQ(commands[0].Kind, CommandKind::AttackTarget);
}

TEST_F(FingersTests, FingersAddToTheSelectionAndQueueOrders) {
    Add(1, 100, 100);
    Add(2, 300, 100);
    Add(3, 500, 100, Me, "APC");
    Tap({100, 100});
    actions.Touch.Adds = true;
    Tap({300, 100});
    Tap({500, 100});
    EXPECT_EQ(Selected(), (Ids{1, 2, 3}));
    Tap({300, 400});
    EXPECT_EQ(commands.back().Kind, CommandKind::QueueMove);
    actions.Selection.Clear();
    Touch({});
    EXPECT_FALSE(actions.Touch.Adds) << "there is nothing to add to";
}

TEST_F(FingersTests, FingersDrawBoxesUntilTheyMoveTheGroundAgain) {
    Add(1, 100, 100);
    Add(2, 300, 100);
    actions.Touch.DrawsBox = true;
    Touch({{0, {50, 50}, TouchPhase::Began}});
    Touch({{0, {350, 150}, TouchPhase::Moved}});
    EXPECT_TRUE(actions.DragBox().IsActive);
    Touch({{0, {350, 150}, TouchPhase::Ended}});
    EXPECT_EQ(Selected(), (Ids{1, 2}));
    actions.Orders.Next.AttackMove = true;
    Tap({300, 100});
    EXPECT_EQ(Selected(), Ids{2}) << "a tap only selects";
    Touch({{0, {50, 50}, TouchPhase::Began}});
    Touch({{0, {150, 150}, TouchPhase::Moved}});
    Touch({{0, {150, 150}, TouchPhase::Ended}});
    EXPECT_EQ(Selected(), Ids{1});
    EXPECT_EQ(camera.Panned, Vector2(0));
    EXPECT_TRUE(commands.empty());
}

TEST_F(FingersTests, AFingerOnAPanelLeavesTheGroundAlone) {
    Add(1, 100, 100);
    ui.AddCanvas("Panel", 0).Add<Engine::Button>("Button", Engine::Placement::At({0, 0}, {80, 80}, {40, 40}));
    Tap({100, 100});
    EXPECT_TRUE(Selected().empty());
    Touch({{0, {100, 100}, TouchPhase::Began}});
    Touch({{0, {300, 300}, TouchPhase::Moved}});
    EXPECT_EQ(camera.Panned, Vector2(0));
}

/// Something that is placed with care.
class Outline final : public GroundTool {
public:
    void Hover(const std::optional<Vector2>& pointer) override { At = pointer; }
    bool Use(const Vector2& pointer, bool) override {
        Placed = pointer;
        return false;
    }
    void Drop() override {}
    bool WaitsForConsent() const override { return Waits; }
    bool IsFinal() const override { return Strikes; }
    bool IsHeldAt(const Vector2& pixel) const override { return At && glm::distance(pixel, *At) < 50; }

    std::optional<Vector2> At;
    std::optional<Vector2> Placed;
    bool Waits = true;
    bool Strikes = false;
};

TEST_F(FingersTests, AnOutlineIsTappedToItsPlaceCarriedAndConfirmed) {
    Outline tool;
    actions.Take(tool);
    Tap({200, 200});
    EXPECT_EQ(tool.At, Vector2(200, 200));
    Touch({{0, {220, 200}, TouchPhase::Began}});
    Touch({{0, {320, 300}, TouchPhase::Moved}});
    Touch({{0, {320, 300}, TouchPhase::Ended}});
    EXPECT_EQ(tool.At, Vector2(300, 300)) << "as it was taken hold of";
    EXPECT_EQ(camera.Panned, Vector2(0));
    EXPECT_EQ(tool.Placed, std::nullopt);
    Tap({320, 310});
    EXPECT_EQ(tool.At, Vector2(320, 310)) << "a tap on it moves it as well";
    actions.UseTool();
    EXPECT_EQ(tool.Placed, Vector2(320, 310));
    EXPECT_EQ(actions.Tool(), nullptr);

    ui.AddCanvas("Panel", 0).Add<Engine::Button>("Button", Engine::Placement::At({0, 0}, {80, 80}, {40, 40}));
    actions.Take(tool);
    Tap({300, 300});
    Touch({{0, {300, 300}, TouchPhase::Began}});
    Touch({{0, {200, 200}, TouchPhase::Moved}});
    Touch({{0, {100, 100}, TouchPhase::Moved}});
    Touch({{0, {100, 100}, TouchPhase::Ended}});
    EXPECT_EQ(tool.At, Vector2(200, 200)) << "below a panel nobody would see it";
    Rest({600, 500});
    EXPECT_EQ(tool.Placed, Vector2(600, 500)) << "a finger that rests places it there";
}

TEST_F(FingersTests, AFingerThatRestsOnlyTakesAStrikeToItsPlace) {
    Outline tool;
    tool.Strikes = true;
    actions.Take(tool);
    Rest({600, 500});
    EXPECT_EQ(tool.At, Vector2(600, 500));
    EXPECT_EQ(tool.Placed, std::nullopt);
    EXPECT_EQ(actions.Tool(), &tool);
}

TEST_F(FingersTests, WhatNeedsNoConsentGoesWhereverItIsTapped) {
    Outline tool;
    tool.Waits = false;
    actions.Take(tool);
    Touch({});
    EXPECT_EQ(tool.At, std::nullopt) << "it lies nowhere before";
    // A mouse has pointed there.
    tool.At = {200, 200};
    Tap({210, 200});
    EXPECT_EQ(tool.Placed, Vector2(210, 200));
}

class GamepadTests : public CommanderFixture {
protected:
    GamepadTests() {
        devices.InUse = Engine::Device::Gamepad;
        devices.Gamepad.Present = true;
    }
    void Play(double seconds = 0.02) {
        ui.Update(devices, {800, 600}, static_cast<float>(seconds));
        scene.RunFrame(seconds);
        devices.Gamepad.Pressed.reset();
        devices.Gamepad.Released.reset();
    }
    void Press(Engine::PadButton button) {
        devices.Gamepad.Pressed.set(static_cast<std::size_t>(button));
        devices.Gamepad.Released.set(static_cast<std::size_t>(button));
        Play();
    }
};

TEST_F(GamepadTests, SticksMoveViewAndPointerAndButtonsClick) {
    Add(1, 100, 100);
    actions.MovePointer({90, 100});
    devices.Gamepad.LeftStick = {0, 1};
    devices.Gamepad.RightStick = {1, 0};
    Play();
    EXPECT_EQ(camera.Panned, Vector2(0, 1));
    EXPECT_GT(actions.PointerPosition().x, 95);
    devices.Gamepad.LeftStick = devices.Gamepad.RightStick = Vector2(0.15f, 0);
    const Vector2 pointer = actions.PointerPosition();
    Press(Engine::PadButton::South);
    EXPECT_EQ(actions.PointerPosition(), pointer) << "sticks never rest exactly in their middle";
    EXPECT_EQ(Selected(), Ids{1});
    actions.MovePointer({400, 400});
    Press(Engine::PadButton::West);
    EXPECT_EQ(commands.back().Kind, CommandKind::Move);
    actions.Orders.Next.AttackMove = true;
    Press(Engine::PadButton::East);
    EXPECT_FALSE(actions.Orders.IsNextSpecial());
    EXPECT_EQ(Selected(), Ids{1}) << "first what was chosen last";
    Press(Engine::PadButton::East);
    EXPECT_TRUE(Selected().empty());
}

TEST_F(GamepadTests, OneThumbPressesWhileTheOtherStillPushesThePointer) {
    Add(1, 100, 100);
    Add(2, 700, 100);
    Add(3, 400, 400, Enemy);
    devices.Gamepad.RightStick = {1, 0};
    const auto push = [this](Engine::PadButton button, double seconds) {
        const auto place = static_cast<std::size_t>(button);
        devices.Gamepad.Held.set(place);
        devices.Gamepad.Pressed.set(place);
        for (double passed = 0; passed < seconds; passed += 0.02) {
            Play();
        }
        devices.Gamepad.Held.reset(place);
        devices.Gamepad.Released.set(place);
        Play();
    };
    actions.MovePointer({100, 100});
    push(Engine::PadButton::South, 0.1);
    EXPECT_EQ(Selected(), Ids{1});
    push(Engine::PadButton::South, 0.1);
    EXPECT_EQ(Selected(), (Ids{1, 2})) << "twice: all of its kind";
    actions.MovePointer({400, 400});
    push(Engine::PadButton::West, 0.2);
    ASSERT_EQ(commands.size(), 1u);
    EXPECT_EQ(commands[0].Kind, CommandKind::AttackTarget);
    actions.MovePointer({60, 60});
    devices.Gamepad.RightStick = {1, 1};
    push(Engine::PadButton::South, 0.5);
    EXPECT_EQ(Selected(), Ids{1}) << "a box, while it is held";
}

TEST_F(GamepadTests, InTheInterfaceItLeavesTheFieldAlone) {
    ui.AddCanvas("Panel", 0).Add<Engine::Button>("Button", Engine::Placement::At({0, 0}, {80, 80}, {40, 40}));
    Press(Engine::PadButton::Start);
    devices.Gamepad.LeftStick = {0, 1};
    Play();
    EXPECT_TRUE(ui.GamepadFocused());
    EXPECT_EQ(camera.Panned, Vector2(0));
    Press(Engine::PadButton::East);
    Play();
    EXPECT_FALSE(ui.GamepadFocused());
    EXPECT_EQ(camera.Panned, Vector2(0, 1));
}

}  // namespace
}  // namespace Ordovan::Input
