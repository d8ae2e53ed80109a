#pragma once

#include "Engine/System/Application.h"
#include "Presentation/Quality/RenderQualityController.h"

namespace Ordovan::Bootstrap {

/// What the game needs of the machine. All of it outlives the game. A test puts one together without a window.
struct Stage {
    const Engine::InputDevices& Input;
    Engine::UserInterface& Ui;
    Engine::IGraphicsBackend& Backend;
    Presentation::GraphicsSetup Graphics;
    /// Null in a test.
    const Engine::Window* Window = nullptr;

    static Stage Of(Engine::Application& application, Engine::StoredSettings& stored) {
        return {.Input = application.Input(),
                .Ui = application.Ui,
                .Backend = application.Graphics(),
                .Graphics = {.Settings = application.Settings,
                             .FrameLimit = application.FrameLimit,
                             .Stored = stored,
                             .DrawsInSoftware = application.Graphics().DrawsInSoftware()},
                .Window = &application.Window};
    }
};

}  // namespace Ordovan::Bootstrap
