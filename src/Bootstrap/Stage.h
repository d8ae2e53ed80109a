#pragma once

#include "Engine/System/Application.h"
#include "Presentation/Quality/RenderQualityController.h"

namespace Ordovan::Bootstrap {

/// What a battle needs beside its scene: devices, panels, and where to say how it is drawn. All of it outlives the
/// battle. A test puts one together without a window.
struct Stage {
    const Engine::InputDevices& Input;
    Engine::UserInterface& Ui;
    Presentation::GraphicsSetup Graphics;
    /// Pixels per inch; 0 when unknown.
    float Dpi = 0;

    static Stage Of(Engine::Application& application, Engine::StoredSettings& stored) {
        return {.Input = application.Input(),
                .Ui = application.Ui,
                .Graphics = {.Settings = application.Settings,
                             .FrameLimit = application.FrameLimit,
                             .Stored = stored,
                             .DrawsInSoftware = application.Graphics().DrawsInSoftware()},
                .Dpi = application.Window.Dpi()};
    }
};

}  // namespace Ordovan::Bootstrap
