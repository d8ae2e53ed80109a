/*
 * Checks what InputSampler reports in each frame, using keys and clicks pressed by xdotool and SDL
 * events made by hand. A test gives input, runs Frame or WaitUntil, and reads Devices(). The main
 * rule is that input faster than the frames is spread over several of them, in order, so that no
 * press, click or tap is lost. Positions are counted from the lower left corner, although SDL
 * counts from the top.
 */
#include <gmock/gmock.h>

#include "Engine/Input/InputSampler.h"
#include "Engine/RealWindow.h"

namespace Ordovan::Engine {
namespace {

using testing::ElementsAre;
using testing::Field;

class InputSamplerTests : public RealWindow {
protected:
    /// What no tool can press for us is reported as the system would.
    void Report(SDL_Event event) { SDL_PushEvent(&event); }

    // Takes x and y as SDL does for fingers: parts of the window from 0 to 1, with y growing
    // downwards.
    void Finger(SDL_EventType type, std::int64_t id, float x, float y) {
        SDL_Event event{};
        // The values follow the order of SDL's fields: type, time, touch device, finger, place,
        // movement, pressure and window.
        event.tfinger = {type, 0, 1, id, x, y, 0, 0, 1, 0};
        Report(event);
    }

    // Keeps the order of the touches, which the tests compare as well.
    std::vector<TouchPhase> Phases() const {
        std::vector<TouchPhase> phases;
        for (const Touch& touch : Devices().Touches) {
            phases.push_back(touch.Phase);
        }
        return phases;
    }
};

TEST_F(InputSamplerTests, AKeyGoesDownIsHeldAndGoesUpOnceEach) {
    Do("keydown w");
    // WaitUntil stops in the very frame that saw the press, so the next lines look at that frame,
    // and one more Frame must clear WentDown but not the held state.
    WaitUntil([&] { return Devices().Keyboard.WentDown(Key::W); });
    EXPECT_TRUE(Devices().Keyboard.IsHeld(Key::W));
    Frame();
    EXPECT_FALSE(Devices().Keyboard.WentDown(Key::W));
    EXPECT_TRUE(Devices().Keyboard.IsHeld(Key::W));
    Do("keyup w");
    WaitUntil([&] { return Devices().Keyboard.WentUp(Key::W); });
    EXPECT_FALSE(Devices().Keyboard.IsHeld(Key::W));
    Frame();
    EXPECT_FALSE(Devices().Keyboard.WentUp(Key::W));
}

TEST_F(InputSamplerTests, TypingGivesTextAndEditingKeysInTheirOrder) {
    Do("type aB");
    Do("key BackSpace shift+Left ctrl+v");
    std::string typed;
    // The condition also collects: the events may be spread over several frames, and each frame's
    // are read as it passes.
    WaitUntil([&] {
        for (const TextEvent& event : Devices().Typed) {
            // Key::Count marks an event that carries text rather than an editing key.
            if (event.Pressed == Key::Count) {
                typed += event.Text;
            } else {
                // '<' is Backspace, '-' is Left and '^' is another key; S or C follows for Shift
                // or Ctrl. So Shift+Left gives "-S" and Ctrl+V gives "^C".
                typed += event.Pressed == Key::Backspace ? '<' : event.Pressed == Key::Left ? '-' : '^';
                typed += event.Shift ? "S" : event.Control ? "C" : "";
            }
        }
        return typed.ends_with("C");
    });
    EXPECT_EQ(typed, "aB<-S^C");
}

TEST_F(InputSamplerTests, WhatAKeyWritesBesideCtrlIsLeftOut) {
    struct Letter {
        SDL_EventType Before;
        int Held;
        const char* Text;
    };
    // Each row is a key event with its modifiers, then the text that follows it. Ctrl alone drops
    // the text, while the right Alt key, or Ctrl and Alt together, may write a character such as €
    // or @. The last text comes after a key was released and must be kept although the key press
    // before it had Ctrl.
    for (const auto& [before, held, text] : {Letter{SDL_KEYDOWN, KMOD_LCTRL, "м"},
                                             {SDL_KEYDOWN, KMOD_RALT, "€"},
                                             {SDL_KEYDOWN, KMOD_RCTRL, "ф"},
                                             {SDL_KEYDOWN, KMOD_LCTRL | KMOD_RALT, "@"},
                                             {SDL_KEYDOWN, KMOD_NONE, "я"},
                                             {SDL_KEYDOWN, KMOD_LCTRL, "с"},
                                             // Input methods write without a key.
                                             {SDL_KEYUP, KMOD_NONE, "語"}}) {
        SDL_Event event{};
        event.key.type = before;
        event.key.keysym.mod = held;
        Report(event);
        // SDL_Event is a union, so the key's fields are cleared before the same memory serves as a
        // text event.
        event = {};
        event.text.type = SDL_TEXTINPUT;
        // SDL's text buffer has a fixed size; SDL_strlcpy keeps within it and ends the text with a
        // zero.
        SDL_strlcpy(event.text.text, text, sizeof(event.text.text));
        Report(event);
    }
    Frame();
    std::string written;
    for (const TextEvent& event : Devices().Typed) {
        written += event.Text;
    }
    EXPECT_EQ(written, "€@я語");
}

TEST_F(InputSamplerTests, WhereThePointerWasBeforeTheWindowChangedItsSizeCountsNoMore) {
    Point(320, 240);
    WaitUntil([&] { return Devices().Mouse.Inside; });
    window->SetResolution({800, 600});
    WaitUntil([&] { return !Devices().Mouse.Inside; });
    // The pointer goes to another height because setting it where it already stands need not give
    // a motion event.
    Point(320, 250);
    WaitUntil([&] { return Devices().Mouse.Inside; });
}

TEST_F(InputSamplerTests, TheMouseCountsFromTheLowerLeftCorner) {
    Point(10, 20);
    WaitUntil([&] { return Devices().Mouse.Position == Vector2(10, 20); });
    // xdotool counts downwards, so -7 moves the pointer up, from 20 to 27.
    Do("mousemove_relative 5 -7");
    Vector2 moved(0);
    WaitUntil([&] {
        // The way may arrive in several frames, so the parts are added up.
        moved += Devices().Mouse.Movement;
        return Devices().Mouse.Position == Vector2(15, 27);
    });
    EXPECT_EQ(moved, Vector2(5, 7));

    // Button 3 is the right one, and button 4 is a turn of the wheel upwards.
    Do("click 3");
    Do("click 4");
    bool pressed = false;
    bool released = false;
    WaitUntil([&] {
        // The press and the release may fall in frames before the wheel turns, so they are
        // remembered on the way.
        pressed |= Devices().Mouse.WentDown(MouseButton::Right);
        released |= Devices().Mouse.WentUp(MouseButton::Right);
        return Devices().Mouse.Wheel.y == 1;
    });
    EXPECT_TRUE(pressed && released);
}

TEST_F(InputSamplerTests, ASlowPictureSeesWhereAButtonWentDownAndEachClick) {
    // Takes in what opening the window has left in the queue, so the frames below see only the
    // events made here.
    Frame();
    const auto button = [this](SDL_EventType type, int x) {
        SDL_Event event{};
        event.button.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        Report(event);
    };
    SDL_Event motion{};
    motion.motion.type = SDL_MOUSEMOTION;
    motion.motion.x = 100;
    button(SDL_MOUSEBUTTONDOWN, 10);
    Report(motion);
    button(SDL_MOUSEBUTTONUP, 100);
    button(SDL_MOUSEBUTTONDOWN, 100);

    // All four events are waiting. The first frame stops at the press, at 10, though the motion to
    // 100 is already there; the second has the motion and the release; the third has the second
    // press.
    Frame();
    EXPECT_TRUE(Devices().Mouse.WentDown(MouseButton::Left));
    EXPECT_EQ(Devices().Mouse.Position.x, 10);
    Frame();
    EXPECT_TRUE(Devices().Mouse.WentUp(MouseButton::Left));
    EXPECT_EQ(Devices().Mouse.Position.x, 100);
    Frame();
    EXPECT_TRUE(Devices().Mouse.WentDown(MouseButton::Left));
    // After three frames nothing is left waiting.
    EXPECT_FALSE(input->IsBehind());
}

TEST_F(InputSamplerTests, ASlowPictureSeesAKeyPressedTwiceAndAClickAfterIt) {
    Frame();
    const auto key = [this](SDL_EventType type) {
        SDL_Event event{};
        event.key.type = type;
        event.key.keysym.scancode = SDL_SCANCODE_1;
        Report(event);
    };
    key(SDL_KEYDOWN);
    key(SDL_KEYUP);
    key(SDL_KEYDOWN);
    key(SDL_KEYUP);
    SDL_Event click{};
    click.button.type = SDL_MOUSEBUTTONDOWN;
    click.button.button = SDL_BUTTON_LEFT;
    Report(click);

    // Each press of the key gets a frame of its own, and the click stays behind both because it
    // was made after them.
    for (int press = 0; press < 2; ++press) {
        Frame();
        EXPECT_TRUE(Devices().Keyboard.WentDown(Key::Digit1));
        EXPECT_FALSE(Devices().Mouse.WentDown(MouseButton::Left));
    }
    Frame();
    EXPECT_FALSE(Devices().Keyboard.WentDown(Key::Digit1));
    EXPECT_TRUE(Devices().Mouse.WentDown(MouseButton::Left));
}

TEST_F(InputSamplerTests, LosingTheFocusReleasesEverythingAndClicksNothing) {
    Point(10, 20);
    Do("keydown w mousedown 1");
    WaitUntil([&] { return Devices().Keyboard.IsHeld(Key::W) && Devices().Mouse.IsHeld(MouseButton::Left); });
    Finger(SDL_FINGERDOWN, 1, 0, 0);
    Frame();
    // Hiding the window takes its focus away while a key, a button and a finger are down.
    SDL_HideWindow(SdlWindow());
    WaitUntil([&] { return !window->HasFocus(); });
    EXPECT_TRUE(Devices().Keyboard.Held.none());
    EXPECT_TRUE(Devices().Mouse.Held.none());
    // The button is let go without WentUp, as that would look like a finished click.
    EXPECT_FALSE(Devices().Mouse.WentUp(MouseButton::Left));
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Cancelled));
    // xdotool's presses last on the display beyond the window, so they are undone for whatever
    // runs there next.
    Do("keyup w mouseup 1");
}

TEST_F(InputSamplerTests, AFingerKeepsItsIdAndLeavesAfterItsEnd) {
    Finger(SDL_FINGERDOWN, 77, 0, 1);
    Finger(SDL_FINGERDOWN, 99, 0, 0);
    Frame();
    EXPECT_TRUE(Devices().TouchscreenPresent);
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Began, TouchPhase::Began));
    // SDL's y of 1 is the bottom and becomes 0; its y of 0 is the top and becomes 479 in a window
    // 480 high.
    EXPECT_EQ(Devices().Touches[0].Position, Vector2(0, 0));
    EXPECT_EQ(Devices().Touches[1].Position, Vector2(0, 479));

    Finger(SDL_FINGERUP, 77, 0, 1);
    Finger(SDL_FINGERMOTION, 99, 0, 1);
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended, TouchPhase::Moved));
    Frame();
    // SDL's finger 99 came second and has the id 1. It keeps that id when the first finger has
    // left the list.
    EXPECT_THAT(Devices().Touches, ElementsAre(Field(&Touch::Id, 1)));
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Stationary));
}

TEST_F(InputSamplerTests, AQuickTapBeginsInOneFrameAndEndsInTheNext) {
    Finger(SDL_FINGERDOWN, 5, 0, 0);
    Finger(SDL_FINGERUP, 5, 0, 0);
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Began));
    // A tap must not count as a click of the mouse too.
    EXPECT_FALSE(Devices().Mouse.WentDown(MouseButton::Left));
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
    Frame();
    EXPECT_THAT(Phases(), ElementsAre());
}

TEST_F(InputSamplerTests, TwoTapsInOneFrameComeOneAfterTheOther) {
    for (int tap = 0; tap < 2; ++tap) {
        Finger(SDL_FINGERDOWN, 5, 0, 0);
        Finger(SDL_FINGERUP, 5, 0, 0);
    }
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Began));
    Frame();
    // Both taps have the same SDL finger, yet the first one's end and the second one's beginning
    // are two entries in one frame, so two taps take three frames.
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended, TouchPhase::Began));
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
}

TEST_F(InputSamplerTests, ASlowPictureSeesWhereADragBegan) {
    Finger(SDL_FINGERDOWN, 5, 0, 1);
    Finger(SDL_FINGERMOTION, 5, 0, 0.5f);
    Finger(SDL_FINGERMOTION, 5, 0, 0);
    Finger(SDL_FINGERUP, 5, 0, 0);
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Began));
    // The place is that of the first touch, not of the motions already waiting.
    EXPECT_EQ(Devices().Touches[0].Position, Vector2(0, 0));
    Frame();
    EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
    // The second frame skips the halfway point and goes straight to the last place, with the end
    // as its phase.
    EXPECT_EQ(Devices().Touches[0].Position, Vector2(0, 479));
}

TEST_F(InputSamplerTests, AGamepadIsReadWithItsSticksUp) {
    const int place = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(place, 0) << SDL_GetError();
    WaitUntil([&] { return Devices().Gamepad.Present; });
    SDL_Joystick* pad = SDL_JoystickFromInstanceID(Devices().Gamepad.Id);
    // SDL's lowest value on this axis means up, which the sampler turns into +1.
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, SDL_JOYSTICK_AXIS_MIN);
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_DPAD_UP, 1);
    WaitUntil([&] { return Devices().Gamepad.WentDown(PadButton::Up); });
    EXPECT_EQ(Devices().Gamepad.LeftStick, Vector2(0, 1));
    // SDL detaches by the device index that attaching returned, not by the instance id used to
    // find the pad.
    SDL_JoystickDetachVirtual(place);
    WaitUntil([&] { return !Devices().Gamepad.Present; });
    EXPECT_TRUE(Devices().Gamepad.Held.none());
}

}  // namespace
}  // namespace Ordovan::Engine
