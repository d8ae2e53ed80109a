/*
 * Runs a whole Application on a real display, with its window, input, interface, scene and
 * graphics together. The tests follow a click to a component, read a finished frame and end the
 * main loop through an SDL event. Some steps drive RunFrame by hand until the window has caught
 * up, and others leave the loop to Run, which returns only after something has asked it to end.
 */
#include <gmock/gmock.h>

#include "Engine/RealDisplay.h"
#include "Engine/System/Application.h"
#include "Engine/Ui/Controls/Button.h"
#include "Engine/Ui/Image.h"

namespace Ordovan::Engine {
namespace {

class ApplicationTests : public RealDisplay {};

/// Leaves the game in the frame in which it sees that the button was clicked.
class Leaver : public Component {
public:
    Leaver(Node& node, Application& application) : Component(node), application_(application) {}
    void Update() override {
        const std::int64_t frame = GetScene().Time().Frame;
        // Holds only if the click was handled earlier in the same frame. One frame too late the
        // numbers would differ, Quit would not be called and Run would not return.
        if (ClickedIn == frame) {
            LeftIn = frame;
            application_.Quit();
        }
    }
    // Frame numbers are not negative, so -1 stands for "not yet".
    std::int64_t ClickedIn = -1;
    std::int64_t LeftIn = -1;

private:
    Application& application_;
};

TEST_F(ApplicationTests, AClickReachesComponentsInItsOwnFrame) {
    Application application({.Title = "Test", .Size = Size});
    auto& leaver = application.Scene.Root().Add<Leaver>(application);
    auto& button =
        application.Ui.AddCanvas("Canvas", 0).Add<Button>("Leave", Placement::At(Anchor::Center, {0, 0}, {50, 50}));
    button.OnClick = [&] { leaver.ClickedIn = application.Scene.Time().Frame; };
    bool told = false;
    const Subscription listening = application.Scene.Quitting.Subscribe([&] { told = true; });

    Repeat([&] { application.RunFrame(); }, HasKeyboard);
    Point(Size.Width / 2, Size.Height / 2);
    // The pointer's move takes time to arrive. Frames go on until the application sees it at 320,
    // half of the width of 640, so that the click meets the button in the center.
    Repeat([&] { application.RunFrame(); }, [&] { return application.Input().Mouse.Position.x == 320; });
    Do("click 1");
    application.Run();
    EXPECT_GT(leaver.LeftIn, 0);
    EXPECT_TRUE(told);
}

TEST_F(ApplicationTests, AFrameCanBeReadBeforeItIsShown) {
    Application application({.Title = "Test", .Size = Size});
    application.Ui.AddCanvas("Canvas", 0).Add<Image>("White", Placement::Fill(0));
    std::vector<std::uint8_t> pixels;
    const Subscription listening = application.Drawn.Subscribe([&] { pixels = application.Graphics().ReadPixels(); });
    application.RunFrame();
    // Four bytes for each pixel give 1228800 bytes for the whole frame.
    ASSERT_EQ(pixels.size(), 640u * 480 * 4);
    // The first byte of the pixel in column 320 of row 240, the middle of the picture, which the
    // image covers.
    EXPECT_EQ(pixels[(240 * 640 + 320) * 4], 255);
}

TEST_F(ApplicationTests, ClosingTheWindowEndsTheRun) {
    Application application({.Title = "Test", .Size = Size});
    SDL_Event event{};
    // The event is already waiting when Run begins. The frame that finds it is still counted,
    // hence the 1 below.
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
    application.Run();
    EXPECT_EQ(application.Scene.Time().Frame, 1);
}

}  // namespace
}  // namespace Ordovan::Engine
