#pragma once

#include <string>
#include <vector>

#include "Base/Event.h"
#include "Engine/Math.h"

struct SDL_Window;
union SDL_Event;
struct SDL_WindowEvent;

namespace Ordovan::Engine {

struct WindowSize {
    int Width = 0;
    int Height = 0;
    bool operator==(const WindowSize&) const = default;
};

struct WindowOptions {
    std::string Title = "Ordovan";
    WindowSize Size{1280, 720};
    bool Fullscreen = false;
    /// To try on a desktop what is meant for touchscreens: the left button touches, and there is no pointer.
    bool MouseIsFinger = false;
};

/// The window, ready for OpenGL 3.3 core or else for OpenGL ES 3.0, and the screen that it is on. Sizes are pixels of
/// the drawable area. Only one exists at a time.
///
///     Window window({.Title = "Gallery"});
///     window.SetVerticalSync(true);
///     ...                                     // draw
///     window.Show();
class Window {
public:
    /// Throws IoError where no window with either can be had.
    explicit Window(const WindowOptions& options = {});
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    int Width() const { return size_.Width; }
    int Height() const { return size_.Height; }
    /// Pixels for each step of the system's pointer; above 1 on dense screens.
    float PixelScale() const { return pixelScale_; }
    /// Pixels per inch; 0 when unknown.
    float Dpi() const;
    /// Pixels in one of the points that a system lays out its own programs in, when a finger is to hit them; 0 when
    /// unknown. In a browser, a pixel of the page.
    float Density() const;
    /// What no notch or rounded corner covers, from the lower left corner.
    Rectangle SafeArea() const;
    bool MouseIsFinger() const { return mouseIsFinger_; }

    /// Not everywhere: iPhones keep their bars around a page.
    static bool CanFullscreen();
    bool IsFullscreen() const;
    /// Full screen, and nobody has chosen another size for it.
    bool HasDesktopSize() const;
    /// Full screen without a border, in the size of the desktop.
    void SetFullscreen(bool on);
    /// What the screen supports, largest first; each size once for every refresh rate.
    std::vector<WindowSize> Resolutions() const;
    /// Stays a window, or stays full screen.
    void SetResolution(WindowSize size);

    /// Finished frames wait for the screen. On at first.
    void SetVerticalSync(bool on);
    /// A second, beyond which nobody sees a difference. 0 in a browser, which calls for each frame by itself.
    int MostFrames() const;
    /// Puts what was drawn on the screen.
    void Show();

    /// Hidden, and moving only the view. The player's Escape, Alt+Tab and a loss of focus free it. It comes back in the
    /// middle, whatever it pointed at before.
    void SetCursorLocked(bool locked);
    /// In full screen, it doesn't slip past the edge to another screen. Each frame.
    void HoldCursor(bool held);
    /// Players with a gamepad have no use for it.
    void ShowCursor(bool shown);
    bool IsCursorLocked() const { return cursorLocked_; }

    std::string ReadClipboard() const;
    /// False when the system refuses.
    bool WriteClipboard(const std::string& text);

    bool HasFocus() const { return focused_; }
    /// Minimised, a hidden page, or in the background of a mobile device: nobody sees what is drawn.
    bool IsPaused() const { return paused_; }
    Event<bool> FocusChanged;
    Event<bool> PauseChanged;
    /// The player wants to leave.
    Event<> Closing;

    /// What the system reports; see Application.
    void Handle(const SDL_Event& event);

private:
    void Close();
    void Measure();
    /// Holds the pointer without a grab, which would keep it from all other programs.
    void RaiseBarrier();
    void HandleWindow(const SDL_WindowEvent& event);
    void SetFocused(bool focused);
    void SetPaused(bool paused);

    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    /// Where the desktop has put it. In full screen, SDL itself only tells where it believes the screen to be.
    int left_ = 0;
    int top_ = 0;
    WindowSize size_;
    float pixelScale_ = 1;
    const bool mouseIsFinger_;
    bool cursorLocked_ = false;
    bool focused_ = true;
    bool paused_ = false;
};

}  // namespace Ordovan::Engine
