#pragma once

#include <filesystem>
#include <functional>
#include <utility>

#include "Engine/System/Application.h"
#include "Engine/System/Host.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "UI/Screens/Website.h"

namespace Ordovan::Bootstrap {

/// What the game needs of the machine. All of it outlives the game. A test puts one together without a window.
struct Stage {
    const Engine::InputDevices& Input;
    Engine::UserInterface& Ui;
    Engine::IGraphicsBackend& Backend;
    Presentation::GraphicsSetup Graphics;
    /// Null in a test.
    Engine::Window* Window = nullptr;
    /// Where the player's profile is kept. Only the game itself needs it.
    std::filesystem::path Folder{};
    /// Ends the game after this frame. Empty where the game can't.
    std::function<void()> Quit = [] {};
    /// Whether to tell how fast the game draws, whatever the player chose last.
    bool ShowsPerformance = false;
    /// Whether usage reports may be sent, if the player has allowed them.
    bool MayReport = true;
    UI::Website Website{};

    /// Where the player chooses its size and kind: a browser decides that for a page.
    Engine::Window* OwnWindow() const { return Graphics.Platform == Engine::PlatformKind::Browser ? nullptr : Window; }

    static Stage Of(Engine::Application& application, Engine::StoredSettings& stored,
                    std::filesystem::path folder = {}) {
        const Engine::PlatformKind platform = Engine::Host::Kind();
        return {.Input = application.Input(),
                .Ui = application.Ui,
                .Backend = application.Graphics(),
                .Graphics = {.Settings = application.Settings,
                             .FrameLimit = application.FrameLimit,
                             .Stored = stored,
                             .Platform = platform,
                             .IsHandheld = Engine::Host::HasOnlyFingers(),
                             .DrawsInSoftware = application.Graphics().DrawsInSoftware()},
                .Window = &application.Window,
                .Folder = std::move(folder),
                // A page can't close itself.
                .Quit = platform == Engine::PlatformKind::Browser ? std::function<void()>()
                                                                  : [&application] { application.Quit(); }};
    }
};

}  // namespace Ordovan::Bootstrap
