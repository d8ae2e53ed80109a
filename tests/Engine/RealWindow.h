#pragma once

#include <gtest/gtest.h>

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <chrono>
#include <cstdlib>
#include <memory>
#include <optional>
#include <string>

#include "Engine/Input/InputSampler.h"
#include "Engine/System/Window.h"

namespace Ordovan::Engine {

/// A display has one pointer and one focus: tests in other processes wait for their turn.
class DisplayTurn {
public:
    DisplayTurn() : lock_(open("/tmp/ordovan-display.lock", O_RDWR | O_CREAT | O_CLOEXEC, 0666)) {
        flock(lock_, LOCK_EX);
    }
    ~DisplayTurn() { close(lock_); }
    DisplayTurn(const DisplayTurn&) = delete;
    DisplayTurn& operator=(const DisplayTurn&) = delete;

private:
    int lock_;
};

/// A window on a real display, and a user's hands: xdotool moves the pointer and presses the keys.
class RealWindow : public testing::Test {
protected:
    static constexpr WindowSize Size{640, 480};

    void SetUp() override {
        if (!std::getenv("DISPLAY")) {
            GTEST_SKIP() << "There is no display; ./test starts one.";
        }
        turn.emplace();
        window = std::make_unique<Window>(WindowOptions{.Title = "Test", .Size = Size});
        input = std::make_unique<InputSampler>(*window);
        WaitUntil([&] { return (SDL_GetWindowFlags(SdlWindow()) & SDL_WINDOW_INPUT_FOCUS) != 0; });
    }

    static SDL_Window* SdlWindow() { return SDL_GL_GetCurrentWindow(); }

    /// "key a", "click 1" and so on, as `man xdotool` has it.
    static void Do(const std::string& what) { ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0); }

    /// Moves the pointer to a pixel of the window, counted from its lower left corner.
    static void Point(int x, int y) {
        int left = 0;
        int top = 0;
        SDL_GetWindowPosition(SdlWindow(), &left, &top);
        Do("mousemove " + std::to_string(left + x) + ' ' + std::to_string(top + Size.Height - 1 - y));
    }

    void Frame() {
        input->BeginFrame();
        for (SDL_Event event; SDL_PollEvent(&event);) {
            window->Handle(event);
            input->Handle(event);
        }
        input->EndFrame();
    }

    /// Runs frames until `happened` is true after one of them.
    template <typename Condition>
    void WaitUntil(const Condition& happened) {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        do {
            ASSERT_LT(std::chrono::steady_clock::now(), deadline) << "it never happened";
            SDL_Delay(1);
            Frame();
        } while (!happened());
    }

    const InputDevices& Devices() const { return input->Devices(); }

    std::optional<DisplayTurn> turn;
    std::unique_ptr<Window> window;
    std::unique_ptr<InputSampler> input;
};

}  // namespace Ordovan::Engine
