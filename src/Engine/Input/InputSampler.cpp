#include "Engine/Input/InputSampler.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <algorithm>

#include "Engine/Input/ButtonChanges.h"
#include "Engine/Input/KeyNames.h"
#include "Engine/System/Host.h"
#include "Engine/System/Window.h"

namespace Ordovan::Engine {

namespace {

MouseButton ToMouseButton(int button) {
    switch (button) {
        case SDL_BUTTON_LEFT:
            return MouseButton::Left;
        case SDL_BUTTON_RIGHT:
            return MouseButton::Right;
        case SDL_BUTTON_MIDDLE:
            return MouseButton::Middle;
        default:
            return MouseButton::Count;
    }
}

/// Keys that edit a text instead of writing into it.
bool Edits(Key key) {
    return (key >= Key::Left && key <= Key::Delete) || (key >= Key::Tab && key <= Key::Backspace);
}

}  // namespace

InputSampler::InputSampler(const Window& window) : window_(window) {
    devices_.Keyboard.Present = !Host::HasOnlyFingers();
    devices_.Mouse.Present = devices_.Keyboard.Present && !window.MouseIsFinger();
    devices_.InUse = WithoutGamepad();
}

InputSampler::~InputSampler() = default;

/// The system counts from the upper left corner in its own steps.
Vector2 InputSampler::FromPointer(float x, float y) const {
    return {x * window_.PixelScale(), static_cast<float>(window_.Height()) - (y + 1) * window_.PixelScale()};
}

void InputSampler::BeginFrame() {
    ForgetChanges(devices_.Keyboard);
    ForgetChanges(devices_.Mouse);
    ForgetChanges(devices_.Gamepad);
    devices_.Mouse.Movement = devices_.Mouse.Wheel = Vector2(0);
    devices_.Typed.clear();

    std::erase_if(devices_.Touches, [](const Touch& touch) {
        return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled;
    });
    for (Touch& touch : devices_.Touches) {
        touch.Phase = liftedEarly_.contains(touch.Id) ? TouchPhase::Ended : TouchPhase::Stationary;
    }
    liftedEarly_.clear();
    for (const SDL_Event& event : std::exchange(waiting_, {})) {
        Handle(event);
    }
}

void InputSampler::EndFrame() {
    devices_.TouchscreenPresent = devices_.TouchscreenPresent || SDL_GetNumTouchDevices() > 0;
    devices_.Mouse.Locked = window_.IsCursorLocked();
    gamepads_.ReadSticks(window_.HasFocus());
    if (auto writing = Host::TakeWriting()) {
        // Enter hands over what was written before it.
        devices_.Typed.insert(devices_.Typed.begin(), *std::move(writing));
    }
}

Touch* InputSampler::TouchOf(std::int64_t finger) {
    const auto known = fingers_.find(finger);
    return known == fingers_.end() ? nullptr : &*std::ranges::find(devices_.Touches, known->second, &Touch::Id);
}

bool InputSampler::BelongsToNextFrame(const SDL_Event& event) {
    if (!waiting_.empty() || event.type == SDL_WINDOWEVENT) {
        return event.type != SDL_WINDOWEVENT;
    }
    const MouseState& mouse = devices_.Mouse;
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN: {
            const MouseButton button = ToMouseButton(event.button.button);
            // It goes by what a key has begun, such as an order that waits for its place.
            const bool follows = !window_.IsCursorLocked() && devices_.Keyboard.Pressed.any();
            return button != MouseButton::Count && (follows || mouse.WentDown(button) || mouse.WentUp(button));
        }
        case SDL_KEYDOWN:
            if (const Key key = KeyAtPlace(event.key.keysym.scancode);
                key != Key::Count && devices_.Keyboard.WentUp(key)) {
                return true;
            }
            [[fallthrough]];
        case SDL_MOUSEMOTION:
        case SDL_TEXTINPUT:
            // It goes by what the click has done.
            return !window_.IsCursorLocked() && (mouse.Pressed | mouse.Released).any();
        case SDL_FINGERDOWN:
            // Or else two quick taps would be two fingers.
            return !liftedEarly_.empty();
        case SDL_FINGERMOTION: {
            // What it moves is where it went down.
            const Touch* touch = TouchOf(event.tfinger.fingerId);
            return touch && touch->Phase == TouchPhase::Began;
        }
        default:
            return false;
    }
}

void InputSampler::Handle(const SDL_Event& event) {
    if (BelongsToNextFrame(event)) {
        waiting_.push_back(event);
        return;
    }
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
        case SDL_TEXTINPUT:
            HandleKey(event);
            break;
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
        case SDL_MOUSEWHEEL:
            HandleMouse(event);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            HandleTouch(event);
            break;
        case SDL_CONTROLLERDEVICEADDED:
        case SDL_CONTROLLERDEVICEREMOVED:
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
        case SDL_CONTROLLERAXISMOTION:
            if (gamepads_.Handle(event)) {
                devices_.InUse = Device::Gamepad;
            } else if (devices_.InUse == Device::Gamepad && !devices_.Gamepad.Present) {
                devices_.InUse = WithoutGamepad();
            }
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                ReleaseAll();
                devices_.Mouse.Inside = false;
            } else if (event.window.event == SDL_WINDOWEVENT_LEAVE ||
                       event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                // In another size, the pointer is elsewhere until it tells its place anew.
                devices_.Mouse.Inside = false;
            }
            break;
        default:
            break;
    }
}

void InputSampler::HandleKey(const SDL_Event& event) {
    devices_.Keyboard.Present = true;
    if (devices_.InUse == Device::Gamepad) {
        devices_.InUse = WithoutGamepad();
    }
    if (event.type == SDL_TEXTINPUT) {
        // In a browser, only what is pasted is written beside Ctrl.
        if (!isShortcut_ || Host::Kind() == PlatformKind::Browser) {
            devices_.Typed.push_back({.Text = event.text.text});
        }
        return;
    }
    const SDL_Keysym& symbol = event.key.keysym;
    const bool down = event.type == SDL_KEYDOWN;
    if (const Key key = KeyAtPlace(symbol.scancode); key != Key::Count) {
        Press(devices_.Keyboard, key, down);
    }
    const bool control = (symbol.mod & KMOD_CTRL) != 0;
    isShortcut_ = control && (symbol.mod & (KMOD_RALT | KMOD_MODE)) == 0;
    const Key cap = KeyWithCap(symbol.sym, symbol.scancode);
    if (down && (Edits(cap) || (control && cap <= Key::Z))) {
        devices_.Typed.push_back(
            {.Text = {}, .Pressed = cap, .Shift = (symbol.mod & KMOD_SHIFT) != 0, .Control = control});
    }
}

void InputSampler::HandleMouse(const SDL_Event& event) {
    MouseState& mouse = devices_.Mouse;
    if (window_.MouseIsFinger()) {
        // Its button arrives as a touch; its wheel stands for the two fingers that nobody has there.
        mouse.Wheel.y += event.type == SDL_MOUSEWHEEL ? event.wheel.preciseY : 0;
        return;
    }
    mouse.Present = true;
    devices_.InUse = Device::Mouse;
    if (event.type == SDL_MOUSEMOTION) {
        mouse.Inside = window_.HasFocus();
        mouse.Position = FromPointer(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y));
        mouse.Movement += Vector2(event.motion.xrel, -event.motion.yrel) * window_.PixelScale();
    } else if (event.type == SDL_MOUSEWHEEL) {
        const float direction = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f;
        mouse.Wheel += Vector2(event.wheel.preciseX, event.wheel.preciseY) * direction;
    } else if (const MouseButton button = ToMouseButton(event.button.button); button != MouseButton::Count) {
        mouse.Position = FromPointer(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
        Press(mouse, button, event.type == SDL_MOUSEBUTTONDOWN);
    }
}

void InputSampler::HandleTouch(const SDL_Event& event) {
    devices_.TouchscreenPresent = true;
    devices_.InUse = Device::Touchscreen;
    // Where a mouse was last, nothing points any more.
    devices_.Mouse.Inside = false;
    const Vector2 position(event.tfinger.x * static_cast<float>(window_.Width() - 1),
                           (1 - event.tfinger.y) * static_cast<float>(window_.Height() - 1));
    auto& touches = devices_.Touches;
    if (event.type == SDL_FINGERDOWN) {
        std::int64_t id = 0;
        while (std::ranges::find(touches, id, &Touch::Id) != touches.end()) {
            ++id;
        }
        fingers_[event.tfinger.fingerId] = id;
        touches.push_back({id, position, TouchPhase::Began});
        return;
    }
    Touch* touch = TouchOf(event.tfinger.fingerId);
    if (!touch) {
        return;
    }
    touch->Position = position;
    if (event.type == SDL_FINGERMOTION) {
        touch->Phase = TouchPhase::Moved;
        return;
    }
    if (touch->Phase == TouchPhase::Began) {
        liftedEarly_.insert(touch->Id);
    } else {
        touch->Phase = TouchPhase::Ended;
    }
    fingers_.erase(event.tfinger.fingerId);
}

Device InputSampler::WithoutGamepad() const {
    return devices_.Mouse.Present ? Device::Mouse : Device::Touchscreen;
}

void InputSampler::ReleaseAll() {
    ReleaseHeld(devices_.Keyboard);
    // Nobody has let go of it: that would be a click.
    devices_.Mouse.Held.reset();
    ReleaseHeld(devices_.Gamepad);
    for (Touch& touch : devices_.Touches) {
        touch.Phase = TouchPhase::Cancelled;
    }
    fingers_.clear();
    liftedEarly_.clear();
    waiting_.clear();
}

}  // namespace Ordovan::Engine
