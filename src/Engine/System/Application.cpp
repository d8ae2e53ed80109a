#include "Engine/System/Application.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include "Engine/Audio/AudioMixer.h"
#include "Engine/System/Host.h"
#include "Engine/Ui/Controls/InputField.h"

namespace Ordovan::Engine {

Application::Application(const WindowOptions& options) : Window(options) {
    Scene.Shared<AudioMixer>().Open();
    Ui.Clipboard = {.Read = [this] { return Window.ReadClipboard(); },
                    .Write = [this](const std::string& text) { return Window.WriteClipboard(text); }};
    listening_ = {Window.Closing.Subscribe([this] { Quit(); }),
                  Window.FocusChanged.Subscribe([this](bool focused) { Scene.FocusChanged.Raise(focused); }),
                  Window.PauseChanged.Subscribe([this](bool paused) { Scene.PauseChanged.Raise(paused); })};
}

void Application::Run() {
    while (!quitting_) {
        RunFrame();
    }
    faults_.Guard("quitting", [this] { Scene.Quitting.Raise(); });
}

void Application::RunFrame() {
    SampleDevices();
    const double seconds = TakeFrameTime();
    Scene.BeginFrame(seconds);
    const Vector2 size(Window.Width(), Window.Height());
    faults_.Guard("interface", [&] { Ui.Update(Input(), size, static_cast<float>(seconds)); });
    BringKeyboard();
    Scene.Update();
    Scene.LateUpdate();
    Scene.DrawOverlay();
    Scene.Shared<AudioMixer>().Update();
    Draw();
    Scene.EndFrame();
    WaitForNextFrame();
}

void Application::CatchUp() {
    do {
        RunFrame();
    } while (sampler_.IsBehind());
}

void Application::SampleDevices() {
    sampler_.BeginFrame();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        faults_.Guard("system event", [&] { Window.Handle(event); });
        sampler_.Handle(event);
    }
    sampler_.EndFrame();
    Window.ShowCursor(Input().InUse != Device::Gamepad);
}

void Application::BringKeyboard() {
    const bool isTouched = Input().InUse == Device::Touchscreen;
    Host::BringKeyboard(isTouched ? dynamic_cast<const InputField*>(Ui.Focused()) : nullptr);
}

double Application::TakeFrameTime() {
    const auto now = Clock::now();
    return std::chrono::duration<double>(now - std::exchange(frameStart_, now)).count();
}

void Application::Draw() {
    // Nobody would see it.
    if (!Window.IsPaused()) {
        renderer_.Draw(Scene, Settings, Window.Width(), Window.Height(), &Ui.Draw());
        Drawn.Raise();
        Window.Show();
    }
}

void Application::WaitForNextFrame() const {
    // Without a picture, the screen's rhythm doesn't hold us back. Nor does it where the driver won't wait for it.
    constexpr int PausedFrames = 20;
    const int limit = Window.IsPaused() ? PausedFrames : FrameLimit > 0 ? FrameLimit : Window.MostFrames();
    if (limit > 0) {
        Host::SleepUntil(frameStart_ +
                         std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / limit)));
    }
}

}  // namespace Ordovan::Engine
