/*
 * Drives FpsHands with hand-made device states and checks the movement, turn of the view and fire
 * that it reads from them. Devices and hands last for one test, so what one Read leaves behind,
 * such as a swallowed click or a turn that builds up, shapes what the next one returns. The tests
 * of sticks and mouse lock the pointer first, because a free pointer lets no movement through.
 */
#include <gtest/gtest.h>

#include "Presentation/FirstPerson/FpsHands.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

class FpsHandsTests : public testing::Test {
protected:
    // Reads one frame of a sixtieth of a second, then clears Pressed, which stands for a single
    // frame. Held stays until a test resets it.
    FpsInput Read() {
        const FpsInput input = hands.Read(devices, 1.0f / 60);
        devices.Mouse.Pressed.reset();
        return input;
    }
    void Press() {
        devices.Mouse.Pressed.set(Left);
        devices.Mouse.Held.set(Left);
    }

    static constexpr auto Left = static_cast<std::size_t>(MouseButton::Left);
    InputDevices devices;
    FpsHands hands;
};

TEST_F(FpsHandsTests, TheClickThatCatchesThePointerDoesNotFire) {
    devices.Keyboard.Held.set(static_cast<std::size_t>(Key::W));
    EXPECT_EQ(Read().Move, Vector2(0)) << "the pointer is free";
    EXPECT_TRUE(hands.IsPaused());
    Press();
    EXPECT_FALSE(Read().Fires);
    EXPECT_TRUE(hands.WantsPointer());
    devices.Mouse.Locked = true;
    EXPECT_FALSE(Read().Fires) << "still the same click";
    EXPECT_FALSE(hands.WantsPointer());
    devices.Mouse.Held.reset();
    EXPECT_FALSE(Read().Fires);
    Press();
    EXPECT_TRUE(Read().Fires);
}

TEST_F(FpsHandsTests, StickAndKeysPushTogetherOnlyAsFarAsOne) {
    devices.Mouse.Locked = true;
    devices.Keyboard.Held.set(static_cast<std::size_t>(Key::W));
    // W and the stick both push forward, yet y stops at exactly 1. The sideways part survives
    // beside it, so the whole is not scaled down to length 1.
    devices.Gamepad.LeftStick = {0.59f, 1};
    const FpsInput input = Read();
    EXPECT_EQ(input.Move.y, 1);
    EXPECT_GT(input.Move.x, 0.3f);
    EXPECT_EQ(FpsHands::StickOf({0.18f, 0}), Vector2(0));
    // (0.59 - 0.18) / (1 - 0.18) = 0.5: what lies past the dead zone is stretched over the full
    // range.
    EXPECT_NEAR(FpsHands::StickOf({0.59f, 0}).x, 0.5f, 1e-5f);
}

TEST_F(FpsHandsTests, FourPixelsOfTheMouseAreADegree) {
    devices.Mouse.Locked = true;
    devices.Mouse.Movement = {4, -8};
    EXPECT_EQ(Read().Look, Vector2(1, -2));
}

TEST_F(FpsHandsTests, AHeldStickTurnsTheViewFasterUntilItIsAtFullPace) {
    devices.Mouse.Locked = true;
    devices.Gamepad.RightStick = {1, 0};
    const float first = Read().Look.x;
    float last = first;
    for (int frame = 0; frame < 30; ++frame) {
        const float now = Read().Look.x;
        EXPECT_GE(now, last);
        last = now;
    }
    EXPECT_LT(first, last / 10);
    EXPECT_NEAR(last, 220.0f / 60, 0.01f);
}

TEST_F(FpsHandsTests, HalfAPushTurnsTheViewAtAQuarterOfThePaceAndSoon) {
    devices.Mouse.Locked = true;
    devices.Gamepad.RightStick = {0.59f, 0};
    float look = 0;
    for (int frame = 0; frame < 8; ++frame) {
        look = Read().Look.x;
    }
    // Half a push, squared, is a quarter: 220 / 4 = 55 degrees a second, reached within 8 frames.
    EXPECT_NEAR(look, 55.0f / 60, 0.01f);
}

}  // namespace
}  // namespace Ordovan::Presentation
