#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "Engine/Input/Gamepads.h"

union SDL_Event;

namespace Ordovan::Engine {

class Window;

/// Turns what the system reports into the state of all devices for one frame:
///
///     sampler.BeginFrame();
///     for (each event) sampler.Handle(event);
///     sampler.EndFrame();
///     scene and interface read sampler.Devices()
class InputSampler {
public:
    explicit InputSampler(const Window& window);
    ~InputSampler();

    void BeginFrame();
    void Handle(const SDL_Event& event);
    void EndFrame();

    /// Some of what was reported belongs to the next frame.
    bool IsBehind() const { return !liftedEarly_.empty() || !waiting_.empty(); }

    const InputDevices& Devices() const { return devices_; }

private:
    /// One frame knows only one place of the pointer and one press of each button: what would blur that comes later.
    bool BelongsToNextFrame(const SDL_Event& event);
    /// By the system's name for the finger; null once it is gone.
    Touch* TouchOf(std::int64_t finger);
    Vector2 FromPointer(float x, float y) const;
    void HandleKey(const SDL_Event& event);
    void HandleMouse(const SDL_Event& event);
    void HandleTouch(const SDL_Event& event);
    Device WithoutGamepad() const;
    /// Nobody holds a key of a window that lost the focus.
    void ReleaseAll();

    const Window& window_;
    InputDevices devices_;
    /// The system's name for a finger, and ours.
    std::map<std::int64_t, std::int64_t> fingers_;
    /// Taps that began and ended in one frame: they end in the next one.
    std::set<std::int64_t> liftedEarly_;
    /// In the order in which it came.
    std::vector<SDL_Event> waiting_;
    /// Ctrl is held, without AltGr: Cyrillic and Greek keyboards write letters even then.
    bool isShortcut_ = false;
    Gamepads gamepads_{devices_.Gamepad};
};

}  // namespace Ordovan::Engine
