#include "Engine/Input/Gamepads.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <algorithm>
#include <array>
#include <cstdlib>

#include "Engine/Input/ButtonChanges.h"

namespace Ordovan::Engine {

namespace {

PadButton ToPadButton(int button) {
    constexpr std::array<std::pair<SDL_GameControllerButton, PadButton>, 14> Buttons{{
        {SDL_CONTROLLER_BUTTON_A, PadButton::South},
        {SDL_CONTROLLER_BUTTON_B, PadButton::East},
        {SDL_CONTROLLER_BUTTON_X, PadButton::West},
        {SDL_CONTROLLER_BUTTON_Y, PadButton::North},
        {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, PadButton::LeftShoulder},
        {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, PadButton::RightShoulder},
        {SDL_CONTROLLER_BUTTON_LEFTSTICK, PadButton::LeftStick},
        {SDL_CONTROLLER_BUTTON_RIGHTSTICK, PadButton::RightStick},
        {SDL_CONTROLLER_BUTTON_START, PadButton::Start},
        {SDL_CONTROLLER_BUTTON_BACK, PadButton::Select},
        {SDL_CONTROLLER_BUTTON_DPAD_UP, PadButton::Up},
        {SDL_CONTROLLER_BUTTON_DPAD_DOWN, PadButton::Down},
        {SDL_CONTROLLER_BUTTON_DPAD_LEFT, PadButton::Left},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, PadButton::Right},
    }};
    const auto* match = std::ranges::find(Buttons, button, [](const auto& pair) { return pair.first; });
    return match == Buttons.end() ? PadButton::Count : match->second;
}

}  // namespace

void Gamepads::Close::operator()(_SDL_GameController* controller) const {
    SDL_GameControllerClose(controller);
}

bool Gamepads::Handle(const SDL_Event& event) {
    constexpr int Deliberate = 16'000;
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED:
            // An added one is named by its place in the list, all else by its identity.
            Add(event.cdevice.which);
            return false;
        case SDL_CONTROLLERDEVICEREMOVED:
            Remove(event.cdevice.which);
            return false;
        case SDL_CONTROLLERAXISMOTION:
            if (std::abs(event.caxis.value) <= Deliberate) {
                return false;
            }
            ListenTo(event.caxis.which);
            return true;
        default:
            break;
    }
    const PadButton button = ToPadButton(event.cbutton.button);
    if (button == PadButton::Count) {
        return false;
    }
    ListenTo(event.cbutton.which);
    Press(state_, button, event.type == SDL_CONTROLLERBUTTONDOWN);
    return true;
}

void Gamepads::Add(int place) {
    if (Controller controller(SDL_GameControllerOpen(place)); controller) {
        const auto id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller.get()));
        controllers_[id] = std::move(controller);
        if (!state_.Present) {
            ListenTo(id);
        }
    }
}

void Gamepads::Remove(std::int32_t id) {
    controllers_.erase(id);
    if (state_.Id == id) {
        ListenTo(controllers_.empty() ? -1 : controllers_.begin()->first);
    }
}

void Gamepads::ListenTo(std::int32_t id) {
    if (state_.Id != id) {
        ReleaseHeld(state_);
        state_.Id = id;
        state_.Present = id >= 0;
    }
}

void Gamepads::ReadSticks(bool listens) {
    const auto controller = listens ? controllers_.find(state_.Id) : controllers_.end();
    const auto read = [&](SDL_GameControllerAxis axis) {
        const int value =
            controller == controllers_.end() ? 0 : SDL_GameControllerGetAxis(controller->second.get(), axis);
        return std::max(static_cast<float>(value) / SDL_JOYSTICK_AXIS_MAX, -1.0f);
    };
    state_.LeftStick = {read(SDL_CONTROLLER_AXIS_LEFTX), -read(SDL_CONTROLLER_AXIS_LEFTY)};
    state_.RightStick = {read(SDL_CONTROLLER_AXIS_RIGHTX), -read(SDL_CONTROLLER_AXIS_RIGHTY)};
    state_.LeftTrigger = read(SDL_CONTROLLER_AXIS_TRIGGERLEFT);
    state_.RightTrigger = read(SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
}

}  // namespace Ordovan::Engine
