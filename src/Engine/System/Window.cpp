#include "Engine/System/Window.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <optional>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/System/Host.h"

namespace Ordovan::Engine {

namespace {

constexpr std::string_view LogTag = "OV Window";
constexpr float PointsPerInch = 160;

/// Another value for a variable of the environment, until this goes: what the game opens later, such as a browser, is
/// to find the player's own.
class Override {
public:
    Override(const char* name, const char* value) : name_(name) {
        if (const char* own = std::getenv(name)) {
            own_ = own;
        }
        setenv(name_, value, /*overwrite=*/1);
    }
    ~Override() { own_ ? setenv(name_, own_->c_str(), /*overwrite=*/1) : unsetenv(name_); }
    Override(const Override&) = delete;
    Override& operator=(const Override&) = delete;

private:
    const char* name_;
    std::optional<std::string> own_;
};

void StartVideo(const WindowOptions& options) {
    // An input method, as people have for Chinese or Vietnamese, would get each key first, also in a battle: it keeps
    // the letters, and older ones have each key count twice. Names here are Latin, and SDL looks for one just once.
    const Override withoutFcitx("SDL_IM_MODULE", "none");
    const Override withoutIbus("IBUS_ADDRESS", "/dev/null");
    const Override withoutOthers("XMODIFIERS", "@im=none");
    SDL_SetMainReady();
    // A tap is a tap and a click a click: whoever reads both devices must not see one of them twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, options.MouseIsFinger ? "1" : "0");
    // Desktops tell who keeps the screen awake.
    SDL_SetHint(SDL_HINT_APP_NAME, options.Title.c_str());
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) {
        throw IoError(std::string("No screen can be used: ") + SDL_GetError());
    }
    // Without a screen, SDL draws where nobody sees it, and is content.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
        throw IoError("No screen can be used");
    }
    // With the 16 bits that are usual otherwise, the ground swallows what lies flat on it.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
}

/// In the middle of what the desktop leaves free, and no larger: the screen may be another one than last time.
SDL_Rect Fitting(const WindowSize& wanted) {
    SDL_Rect screen{};
    SDL_Rect room{};
    SDL_GetDisplayBounds(0, &screen);
    SDL_GetDisplayUsableBounds(0, &room);
    // How high a desktop makes the title, it tells only once there is a window. Where all is free, there may be no
    // desktop, and no title.
    const int title = SDL_RectEquals(&screen, &room) ? 0 : 40;
    if (room.h <= title) {
        return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, wanted.Width, wanted.Height};
    }
    const int width = std::min(wanted.Width, room.w);
    const int height = std::min(wanted.Height, room.h - title);
    return {room.x + (room.w - width) / 2, room.y + (room.h - title - height) / 2, width, height};
}

/// Beside other screens, X11 ends a game that asks for more room than its own screen has. It also does when all others
/// would fit into that one, unless it lies in the upper left: SDL then cuts the whole desktop down to it.
/// For programs of X11, Wayland only pretends to change the mode: most desktops then show the picture in a corner, or
/// as it was.
bool HasRoom(int display, const SDL_DisplayMode& mode) {
    const int count = SDL_GetNumVideoDisplays();
    const bool isPretended = SDL_getenv("WAYLAND_DISPLAY");
    SDL_DisplayMode own;
    if (SDL_GetCurrentVideoDriver() == std::string_view("wayland") || (count < 2 && !isPretended) ||
        SDL_GetDesktopDisplayMode(display, &own) != 0) {
        return true;
    }
    if (isPretended) {
        return mode.w == own.w && mode.h == own.h;
    }
    bool isSafe = false;
    for (int i = 0; i < count; ++i) {
        SDL_Rect place{};
        SDL_GetDisplayBounds(i, &place);
        isSafe |= i == display ? place.x == 0 && place.y == 0 : place.x + place.w > own.w || place.y + place.h > own.h;
    }
    return isSafe && mode.w <= own.w && mode.h <= own.h;
}

/// With Alt+Tab, or whatever else the desktop has for it.
bool IsChangingWindows() {
    return (SDL_GetModState() & (KMOD_ALT | KMOD_GUI)) != 0;
}

/// The desktop lists its windows above a locked pointer. As soon as they are gone, SDL would grab it again, and raise
/// the game above the one that the player has chosen: a slow frame would be too late.
int SDLCALL FreeCursor(void* window, SDL_Event* event) {
    if (event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_LEAVE && IsChangingWindows()) {
        static_cast<Window*>(window)->SetCursorLocked(false);
    }
    return 0;
}

}  // namespace

Window::Window(const WindowOptions& options) : mouseIsFinger_(options.MouseIsFinger) {
    StartVideo(options);
    const auto mode = SDL_WINDOW_RESIZABLE | (options.Fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    const SDL_Rect place = Fitting(options.Size);
    const auto open = [&](SDL_GLprofile profile, int minorVersion) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minorVersion);
        window_ = SDL_CreateWindow(options.Title.c_str(), place.x, place.y, place.w, place.h,
                                   static_cast<Uint32>(SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | mode));
        context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    };
    if (Host::Kind() == PlatformKind::Desktop) {
        open(SDL_GL_CONTEXT_PROFILE_CORE, 3);
    }
    if (!context_) {
        // Browsers, phones and small machines such as a Raspberry Pi have no other.
        if (window_) {
            SDL_DestroyWindow(window_);
            SDL_FlushEvent(SDL_WINDOWEVENT);  // it was hidden, not the next one
        }
        open(SDL_GL_CONTEXT_PROFILE_ES, 0);
    }
    if (!context_) {
        const std::string reason = SDL_GetError();
        Close();
        throw IoError("No window for OpenGL 3.3 or OpenGL ES 3.0 can be opened: " + reason);
    }
    SDL_GetWindowPosition(window_, &left_, &top_);
    SetVerticalSync(true);
    Measure();
}

Window::~Window() {
    Close();
}

void Window::Close() {
    if (context_) {
        SDL_GL_DeleteContext(context_);
    }
    if (window_) {
        // SDL would look for the barrier in what it has just freed.
        SDL_SetWindowMouseRect(window_, nullptr);
        SetCursorLocked(false);
        SDL_DestroyWindow(window_);
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
}

void Window::Measure() {
    SDL_GL_GetDrawableSize(window_, &size_.Width, &size_.Height);
    int points = 0;
    SDL_GetWindowSize(window_, &points, nullptr);
    pixelScale_ = points > 0 ? static_cast<float>(size_.Width) / static_cast<float>(points) : 1;
}

float Window::Dpi() const {
    if (Host::Kind() == PlatformKind::Browser && Host::HasOnlyFingers()) {
        // Browsers keep it to themselves, but every phone makes about so many of its points an inch.
        return PointsPerInch * pixelScale_;
    }
    float dpi = 0;
    return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), &dpi, nullptr, nullptr) == 0 ? dpi : 0;
}

float Window::Density() const {
    return Host::Kind() == PlatformKind::Browser ? pixelScale_ : Dpi() / PointsPerInch;
}

Rectangle Window::SafeArea() const {
    return {0, 0, static_cast<float>(size_.Width), static_cast<float>(size_.Height)};
}

bool Window::CanFullscreen() {
    return Host::CanFillScreen();
}

bool Window::IsFullscreen() const {
    return Host::FillsScreen(window_);
}

bool Window::HasDesktopSize() const {
    return (SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP) == SDL_WINDOW_FULLSCREEN_DESKTOP;
}

void Window::SetFullscreen(bool on) {
    const bool wasFullscreen = IsFullscreen();
    if (!Host::FillScreen(window_, on)) {
        Log::Warning(LogTag, std::string("The screen mode stays: ") + SDL_GetError());
    }
    if (!wasFullscreen) {
        // A desktop that moves it tells so later. Where there is none, it stays.
        SDL_GetWindowPosition(window_, &left_, &top_);
    }
    Measure();
}

std::vector<WindowSize> Window::Resolutions() const {
    const int display = SDL_GetWindowDisplayIndex(window_);
    std::vector<WindowSize> sizes;
    SDL_DisplayMode mode;
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
        if (SDL_GetDisplayMode(display, i, &mode) == 0 && (!IsFullscreen() || HasRoom(display, mode))) {
            sizes.push_back({mode.w, mode.h});
        }
    }
    return sizes;
}

void Window::SetResolution(WindowSize size) {
    if (!IsFullscreen()) {
        SDL_RestoreWindow(window_);  // enlarged to the whole screen, it would keep its size
        if (Host::Resize(window_, static_cast<int>(static_cast<float>(size.Width) / pixelScale_),
                         static_cast<int>(static_cast<float>(size.Height) / pixelScale_))) {
            SDL_SetWindowPosition(window_, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
        }
        Measure();
        return;
    }
    const int display = SDL_GetWindowDisplayIndex(window_);
    SDL_DisplayMode desktop;
    SDL_DisplayMode closest;
    const SDL_DisplayMode wanted{0, size.Width, size.Height, 0, nullptr};
    if (SDL_GetDesktopDisplayMode(display, &desktop) == 0 && WindowSize{desktop.w, desktop.h} == size) {
        SetFullscreen(true);
    } else if (SDL_GetClosestDisplayMode(display, &wanted, &closest) && HasRoom(display, closest) &&
               SDL_SetWindowDisplayMode(window_, &closest) == 0) {
        SDL_SetWindowFullscreen(window_, SDL_WINDOW_FULLSCREEN);
        Measure();
    }
}

void Window::SetVerticalSync(bool on) {
    SDL_GL_SetSwapInterval(on ? 1 : 0);
}

int Window::MostFrames() const {
    if (Host::Kind() == PlatformKind::Browser) {
        return 0;
    }
    // Virtual screens tell any rate, or none.
    constexpr int Fewest = 120;
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window_), &mode);
    return std::max(2 * mode.refresh_rate, Fewest);
}

void Window::Show() {
    SDL_GL_SwapWindow(window_);
}

void Window::SetCursorLocked(bool locked) {
    // A finger has to reach every place of the screen.
    locked = locked && !mouseIsFinger_;
    if (locked == cursorLocked_) {
        return;
    }
    cursorLocked_ = SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE) == 0 && locked;
    (cursorLocked_ ? SDL_AddEventWatch : SDL_DelEventWatch)(FreeCursor, this);
    if (!locked && focused_) {
        int width = 0;
        int height = 0;
        SDL_GetWindowSize(window_, &width, &height);
        SDL_WarpMouseInWindow(window_, width / 2, height / 2);
    }
}

void Window::HoldCursor(bool held) {
    held = held && IsFullscreen() && SDL_GetMouseFocus() == window_;
    if (SDL_getenv("WAYLAND_DISPLAY")) {
        // It knows no barriers. While the pointer is grabbed, some desktops don't answer Alt+Tab, and each tap on a
        // touchscreen is also a click.
        held = held && !IsChangingWindows() && SDL_GetNumTouchDevices() == 0;
        SDL_SetWindowMouseGrab(window_, held ? SDL_TRUE : SDL_FALSE);
    } else if (!held || !focused_ || cursorLocked_) {
        SDL_SetWindowMouseRect(window_, nullptr);
    } else if (!SDL_GetWindowMouseRect(window_)) {
        RaiseBarrier();
    }
}

void Window::RaiseBarrier() {
    int left = 0;
    int top = 0;
    SDL_GetWindowPosition(window_, &left, &top);
    // Where screens were arranged anew, SDL would raise it in the middle of the picture.
    if (left == left_ && top == top_) {
        SDL_Rect whole{};
        SDL_GetWindowSize(window_, &whole.w, &whole.h);
        SDL_SetWindowMouseRect(window_, &whole);
    }
}

void Window::ShowCursor(bool shown) {
    SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE);
}

std::string Window::ReadClipboard() const {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

bool Window::WriteClipboard(const std::string& text) {
    return Host::Copy(text);
}

void Window::SetFocused(bool focused) {
    const bool changes = std::exchange(focused_, focused) != focused;
    if (!focused) {
        SetCursorLocked(false);
    }
    if (changes) {
        FocusChanged.Raise(focused);
    }
}

void Window::SetPaused(bool paused) {
    if (std::exchange(paused_, paused) != paused) {
        PauseChanged.Raise(paused);
    }
}

void Window::Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            Closing.Raise();
            break;
        case SDL_APP_DIDENTERBACKGROUND:
            SetPaused(true);
            break;
        case SDL_APP_WILLENTERFOREGROUND:
            SetPaused(false);
            break;
        case SDL_KEYDOWN:
            if (event.key.keysym.scancode == SDL_SCANCODE_ESCAPE) {
                SetCursorLocked(false);
            }
            break;
        case SDL_WINDOWEVENT:
            HandleWindow(event.window);
            break;
        default:
            break;
    }
}

void Window::HandleWindow(const SDL_WindowEvent& event) {
    // The barrier stays where the window was, and goes with the focus. The next frame raises it anew.
    SDL_SetWindowMouseRect(window_, nullptr);
    switch (event.event) {
        case SDL_WINDOWEVENT_MOVED:
            left_ = event.data1;
            top_ = event.data2;
            break;
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            Measure();
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            SetFocused(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            SetFocused(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            SetPaused(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
            SetPaused(false);
            break;
        default:
            break;
    }
}

}  // namespace Ordovan::Engine
