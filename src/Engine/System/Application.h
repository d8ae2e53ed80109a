#pragma once

#include <array>
#include <chrono>

#include "Base/Faults.h"
#include "Engine/Input/InputSampler.h"
#include "Engine/Render/OpenGl/OpenGlBackend.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Window.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

/// A window with a scene, an interface and sound, and the order of their frame: devices, clicks and typing, components,
/// their late updates, layout, drawing.
///
///     Application application({.Title = "Gallery"});
///     application.Scene.Root().Add<GalleryDriver>(application);
///     application.Run();
class Application {
public:
    explicit Application(const WindowOptions& options = {});

    /// Frames until the player closes the window or someone calls Quit.
    void Run();
    void Quit() { quitting_ = true; }

    void RunFrame();
    /// Frames until all is heard that the system has reported: a quick tap takes two.
    void CatchUp();
    const InputDevices& Input() const { return sampler_.Devices(); }

    /// The frame is drawn and not yet shown: the moment for a screenshot with Graphics().ReadPixels().
    Event<> Drawn;
    const OpenGlBackend& Graphics() const { return graphics_; }
    OpenGlBackend& Graphics() { return graphics_; }

    Engine::Window Window;
    UserInterface Ui;
    RenderSettings Settings;
    /// Made after these and gone before them: components take down the panels that they have built, and the light that
    /// they have set.
    Engine::Scene Scene;
    /// Frames a second at most; 0 leaves it to the screen.
    int FrameLimit = 0;

private:
    using Clock = std::chrono::steady_clock;

    void SampleDevices();
    void BringKeyboard();
    double TakeFrameTime();
    void Draw();
    void WaitForNextFrame() const;

    InputSampler sampler_{Window};
    OpenGlBackend graphics_;
    Renderer renderer_{graphics_};
    Faults faults_{"OV Application"};
    Clock::time_point frameStart_ = Clock::now();
    bool quitting_ = false;
    std::array<Subscription, 3> listening_;
};

}  // namespace Ordovan::Engine
