#pragma once

#include <gtest/gtest.h>

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <cstdlib>
#include <fcntl.h>
#include <optional>
#include <stdexcept>
#include <string>
#include <sys/file.h>
#include <unistd.h>

#include "Base/WaitUntil.h"
#include "Engine/System/Window.h"

namespace Ordovan::Engine {

/// A display has one pointer and one focus: tests in other processes wait for their turn there.
class DisplayTurn {
public:
    explicit DisplayTurn(const std::string& display)
        : lock_(open(("/tmp/ordovan-display" + display + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666)) {
        flock(lock_, LOCK_EX);
    }
    ~DisplayTurn() { close(lock_); }
    DisplayTurn(const DisplayTurn&) = delete;
    DisplayTurn& operator=(const DisplayTurn&) = delete;

private:
    int lock_;
};

/// For tests that open a window on a real display, and use it as a player would: xdotool moves the pointer and presses
/// the keys. Tests are skipped where there is no display.
class RealDisplay : public testing::Test {
protected:
    static constexpr WindowSize Size{640, 480};

    void SetUp() override {
        const char* display = std::getenv("DISPLAY");
        if (!display) {
            GTEST_SKIP() << "There is no display; ./test starts one.";
        }
        turn.emplace(display);
    }

    /// The window that the test has opened.
    static SDL_Window* SdlWindow() { return SDL_GL_GetCurrentWindow(); }
    static bool HasKeyboard() { return (SDL_GetWindowFlags(SdlWindow()) & SDL_WINDOW_INPUT_FOCUS) != 0; }

    /// "key a", "click 1" and so on, as `man xdotool` has it.
    static void Do(const std::string& what) {
        if (std::system(("xdotool " + what).c_str()) != 0) {
            throw std::runtime_error("xdotool could not: " + what);
        }
    }

    /// Moves the pointer to a pixel of the window, counted from its lower left corner.
    static void Point(int x, int y) {
        int left = 0;
        int top = 0;
        SDL_GetWindowPosition(SdlWindow(), &left, &top);
        Do("mousemove " + std::to_string(left + x) + ' ' + std::to_string(top + Size.Height - 1 - y));
    }

    /// Runs `frame` until `happened` is true after it.
    template <typename Frame, typename Condition>
    static void Repeat(const Frame& frame, const Condition& happened) {
        frame();
        if (!WaitUntil(happened, frame)) {
            throw std::runtime_error("it never happened");
        }
    }

private:
    std::optional<DisplayTurn> turn;
};

}  // namespace Ordovan::Engine
