#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "Engine/Input/InputDevices.h"

union SDL_Event;
struct _SDL_GameController;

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
    struct CloseController {
        void operator()(_SDL_GameController* controller) const;
    };
    using Controller = std::unique_ptr<_SDL_GameController, CloseController>;

    /// One frame knows only one place of the pointer and one press of each button: what would blur that comes later.
    bool BelongsToNextFrame(const SDL_Event& event);
    /// By the system's name for the finger; null once it is gone.
    Touch* TouchOf(std::int64_t finger);
    Vector2 FromPointer(float x, float y) const;
    void HandleKey(const SDL_Event& event);
    void HandleMouse(const SDL_Event& event);
    void HandleTouch(const SDL_Event& event);
    void HandleController(const SDL_Event& event);
    void UseController(std::int32_t id);
    Device WithoutGamepad() const;
    void SampleSticks();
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
    std::map<std::int32_t, Controller> controllers_;
};

}  // namespace Ordovan::Engine
