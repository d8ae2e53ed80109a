#pragma once

#include <gmock/gmock.h>

#include "Engine/Ui/Controls/Button.h"
#include "Engine/Ui/Controls/InputField.h"
#include "Engine/Ui/Controls/ScrollView.h"
#include "Engine/Ui/Controls/Slider.h"
#include "Engine/Ui/Controls/Toggle.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

/// An interface on a screen of 800 x 600 pixels, without a window, and a hand on its mouse.
class UiFixture : public testing::Test {
protected:
    UiFixture() {
        input.Mouse.Present = true;
        Frame();
    }

    void Frame(float seconds = 0.02f) {
        ui.Update(input, {800, 600}, seconds);
        input.Mouse.Pressed.reset();
        input.Mouse.Released.reset();
        input.Mouse.Wheel = {0, 0};
        input.Typed.clear();
        input.Touches.clear();
        input.Gamepad.Pressed.reset();
    }

    void MoveMouse(Vector2 point) {
        input.Mouse.Position = point;
        Frame();
    }
    void Press(MouseButton button = MouseButton::Left) {
        input.Mouse.Pressed.set(static_cast<std::size_t>(button));
        input.Mouse.Held.set(static_cast<std::size_t>(button));
        Frame();
    }
    void Release(MouseButton button = MouseButton::Left) {
        input.Mouse.Released.set(static_cast<std::size_t>(button));
        input.Mouse.Held.reset(static_cast<std::size_t>(button));
        Frame();
    }
    void Click(Vector2 point, MouseButton button = MouseButton::Left) {
        MoveMouse(point);
        Press(button);
        Release(button);
    }
    /// Too long for a second click to belong to the first.
    void Wait() {
        for (int i = 0; i < 5; ++i) {
            Frame(0.1f);
        }
    }
    void Type(std::string text) {
        input.Typed.push_back({.Text = std::move(text)});
        Frame();
    }
    void Type(Key key, bool shift = false, bool control = false) {
        input.Typed.push_back({.Text = {}, .Pressed = key, .Shift = shift, .Control = control});
        Frame();
    }

    UserInterface ui;
    InputDevices input;
    Canvas& canvas = ui.AddCanvas("Canvas", 0);
};

inline void PrintTo(const Rectangle& area, std::ostream* out) {
    *out << '(' << area.X << ", " << area.Y << ", " << area.Width << " x " << area.Height << ')';
}

}  // namespace Ordovan::Engine
