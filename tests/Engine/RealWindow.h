/*
 * Opens a window with an input sampler for each test and passes SDL's events through both, one
 * frame at a time.
 */
#pragma once

#include <memory>

#include "Engine/Input/InputSampler.h"
#include "Engine/RealDisplay.h"

namespace Ordovan::Engine {

/// A window and its devices.
class RealWindow : public RealDisplay {
protected:
    void SetUp() override {
        RealDisplay::SetUp();
        // GTEST_SKIP only leaves the base class's SetUp, so without this check a window would be
        // opened where there is no display.
        if (!IsSkipped()) {
            window = std::make_unique<Window>(WindowOptions{.Title = "Test", .Size = Size});
            input = std::make_unique<InputSampler>(*window);
            WaitUntil(HasKeyboard);
        }
    }
    void TearDown() override {
        // The sampler was made from the window, so it goes first.
        input.reset();
        window.reset();
    }

    void Frame() {
        input->BeginFrame();
        for (SDL_Event event; SDL_PollEvent(&event);) {
            window->Handle(event);
            input->Handle(event);
        }
        input->EndFrame();
    }

    template <typename Condition>
    void WaitUntil(const Condition& happened) {
        Repeat([this] { Frame(); }, happened);
    }

    const InputDevices& Devices() const { return input->Devices(); }

    std::unique_ptr<Window> window;
    std::unique_ptr<InputSampler> input;
};

}  // namespace Ordovan::Engine
