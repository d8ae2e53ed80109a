#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "Engine/Input/InputDevices.h"

union SDL_Event;
struct _SDL_GameController;

namespace Ordovan::Engine {

/// The gamepads that are plugged in. The game listens to one: the one used last.
class Gamepads {
public:
    /// `state` is that of the one that the game listens to, and must outlive this.
    explicit Gamepads(GamepadState& state) : state_(state) {}

    /// Takes an event of a gamepad. True when the player has used one.
    bool Handle(const SDL_Event& event);
    /// Reads sticks and triggers, which rest while nobody `listens`.
    void ReadSticks(bool listens);

private:
    struct Close {
        void operator()(_SDL_GameController* controller) const;
    };
    using Controller = std::unique_ptr<_SDL_GameController, Close>;

    void Add(int place);
    void Remove(std::int32_t id);
    void ListenTo(std::int32_t id);

    GamepadState& state_;
    std::map<std::int32_t, Controller> controllers_;
};

}  // namespace Ordovan::Engine
