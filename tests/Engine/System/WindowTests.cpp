/*
 * Tests the Window against a real X server: its size, full screen, cursor lock, clipboard and the
 * facts about the device. The fixture opens a window of 640 by 480, and tests that need other
 * conditions close it with TearDown and open their own. Many changes pass through the server and
 * arrive later, so the tests wait for them. DesktopTests adds a second connection to the server,
 * through which the test itself plays the part of the desktop.
 */
#include <gmock/gmock.h>

#define SDL_MAIN_HANDLED
#include <SDL_syswm.h>
#include <X11/Xatom.h>

#include "Base/Errors.h"
#include "Engine/RealWindow.h"
#include "Engine/System/DeviceFacts.h"
#include "Engine/System/Window.h"

namespace Ordovan::Engine {
namespace {

class WindowTests : public RealWindow {};

TEST_F(WindowTests, TheSizeFollowsTheResolutionAndTheScreen) {
    EXPECT_EQ(window->Width(), Size.Width);
    EXPECT_EQ(window->SafeArea(), (Rectangle{0, 0, 640, 480}));
    window->SetResolution({800, 600});
    WaitUntil([&] { return window->Width() == 800 && window->Height() == 600; });

    EXPECT_FALSE(window->IsFullscreen());
    window->SetFullscreen(true);
    EXPECT_TRUE(window->IsFullscreen());
    // The first resolution in the list is that of the full screen.
    const WindowSize screen = window->Resolutions().front();
    WaitUntil([&] { return window->Width() == screen.Width && window->Height() == screen.Height; });
    window->SetFullscreen(false);
    EXPECT_FALSE(window->IsFullscreen());
}

/// The test is the desktop.
class DesktopTests : public RealWindow {
protected:
    void SetUp() override {
        RealWindow::SetUp();
        // Skipping in the base class does not end this method. Without the return the lines below
        // would use a connection that may be null.
        if (IsSkipped()) {
            return;
        }
        XGetWindowAttributes(desktop.get(), DefaultRootWindow(desktop.get()), &screen);
        // X allows only one client at a time to redirect the root's children, normally the window
        // manager. Where there is one, the test cannot take its place.
        if (screen.all_event_masks & SubstructureRedirectMask) {
            GTEST_SKIP() << "Another one answers here.";
        }
    }

    // Separate from the connection that SDL uses. What is selected on it ends when it is closed.
    const std::unique_ptr<Display, decltype(&XCloseDisplay)> desktop{XOpenDisplay(nullptr), XCloseDisplay};
    XWindowAttributes screen{};
};

TEST_F(DesktopTests, ALargeWindowLeavesRoomForTheTaskbarAndItsOwnTitle) {
    TearDown();
    const Atom room = XInternAtom(desktop.get(), "_NET_WORKAREA", False);
    // Left, top, width and height of the free area: 30 units are taken at the top and 40 at the
    // bottom. Xlib expects an array of long for the format 32, even where long has 64 bits.
    const long free[] = {0, 30, screen.width, screen.height - 70};
    XChangeProperty(desktop.get(), screen.root, room, XA_CARDINAL, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(free), 4);
    // The window reads the property over another connection, so it must have reached the server
    // before the window is made.
    XSync(desktop.get(), False);
    window = std::make_unique<Window>(WindowOptions{.Size = {screen.width, screen.height}});
    XDeleteProperty(desktop.get(), screen.root, room);
    XSync(desktop.get(), False);
    int top = 0;
    SDL_GetWindowPosition(SdlWindow(), nullptr, &top);
    EXPECT_EQ(top, 30);
    EXPECT_EQ(window->Width(), screen.width);
    // A further 40 are kept for the title bar. On a screen 1080 high the window gets 1080 - 70 -
    // 40 = 970.
    EXPECT_EQ(window->Height(), screen.height - 70 - 40);
}

TEST_F(DesktopTests, WhereItKeepsTheSizeNobodyBelievesOtherwise) {
    // It is asked for each new size, and never gives one.
    XSelectInput(desktop.get(), screen.root, SubstructureRedirectMask);
    // The redirection must be in force before the resize is requested. From then on the server
    // passes such requests to this test, which leaves them unanswered.
    XSync(desktop.get(), False);
    window->SetResolution({800, 600});
    // The window reports the size it really has and not the one it asked for.
    EXPECT_EQ(window->Width(), Size.Width);
    EXPECT_EQ(window->Height(), Size.Height);
}

TEST_F(WindowTests, BegunInFullScreenItCanBeEnlargedLater) {
    TearDown();
    window = std::make_unique<Window>(WindowOptions{.Size = Size, .Fullscreen = true});
    window->SetFullscreen(false);
    // A window created in full screen must be made resizable too, or the player could not enlarge
    // it after leaving that mode.
    EXPECT_TRUE(SDL_GetWindowFlags(SdlWindow()) & SDL_WINDOW_RESIZABLE);
}

TEST_F(WindowTests, ALockedCursorIsFreedByEscapeAndByLosingTheFocus) {
    window->SetCursorLocked(true);
    EXPECT_TRUE(window->IsCursorLocked());
    Do("key Escape");
    WaitUntil([&] { return !window->IsCursorLocked(); });

    window->SetCursorLocked(true);
    std::vector<bool> focus;
    const Subscription listening = window->FocusChanged.Subscribe([&](bool focused) { focus.push_back(focused); });
    // Hiding the window takes the focus away without the help of another window.
    SDL_HideWindow(SdlWindow());
    WaitUntil([&] { return !window->HasFocus(); });
    EXPECT_FALSE(window->IsCursorLocked());
    // The loss is reported exactly once.
    EXPECT_THAT(focus, testing::ElementsAre(false));
}

TEST_F(WindowTests, ALockedCursorIsFreedBelowAListOfWindowsButNotBelowANote) {
    SDL_Event leaving{.type = SDL_WINDOWEVENT};
    leaving.window.event = SDL_WINDOWEVENT_LEAVE;
    window->SetCursorLocked(true);
    SDL_PushEvent(&leaving);
    // The pointer leaving the window, as when a note appears above it, does not free the cursor by
    // itself.
    EXPECT_TRUE(window->IsCursorLocked());
    // Sets the modifier state within SDL without a key press. With Alt held, the same event counts
    // as switching between windows. The test does not poll for events before it checks, so the
    // window has to answer without that.
    SDL_SetModState(KMOD_LALT);
    SDL_PushEvent(&leaving);
    EXPECT_FALSE(window->IsCursorLocked());
}

TEST_F(WindowTests, WhereThereIsNoScreenNobodyPlaysUnseen) {
    TearDown();
    const std::string display = std::getenv("DISPLAY");
    // No server is expected under this number. Opening must fail with an error and not fall back
    // to a window that nobody can see. The old value is put back for the tests that follow.
    setenv("DISPLAY", ":9999", 1);
    EXPECT_THROW(Window({.Size = Size}), IoError);
    setenv("DISPLAY", display.c_str(), 1);
}

TEST_F(WindowTests, AScreenThatTellsNoRateHasABoundToo) {
    // Even without a known refresh rate there are limits on both sides, so the game is neither
    // held too slow nor left to run without bound.
    EXPECT_GE(window->MostFrames(), 120);
    EXPECT_LE(window->MostFrames(), 1000);
}

TEST_F(WindowTests, TheClipboardKeepsItsText) {
    // Characters outside ASCII show that the text survives as UTF-8.
    window->WriteClipboard("Ținta ✕");
    EXPECT_EQ(window->ReadClipboard(), "Ținta ✕");
}

TEST_F(WindowTests, TheDeviceIsKnownOnceAWindowIsOpen) {
    // Read while the fixture's window is open, as the graphics facts depend on it.
    const DeviceFacts facts = DeviceFacts::Read();
    EXPECT_GT(facts.Cores, 0);
    EXPECT_GT(facts.MemoryMegabytes, 0);
    EXPECT_FALSE(facts.Graphics.empty());
    EXPECT_THAT(facts.GraphicsInterface, testing::StartsWith("OpenGL "));
}

}  // namespace
}  // namespace Ordovan::Engine
