#pragma once

#include "UI/Look/HintBox.h"
#include "UI/Look/Icons.h"
#include "UI/Look/Look.h"
#include "UI/Look/UiScale.h"

namespace Ordovan::Engine {
class Window;
}

namespace Ordovan::UI {

/// What all panels share, as long as the application runs. Whoever opens panels asks it for their look:
///
///     InterfaceKit kit(application.Ui, application.Graphics(), stored, DeviceFacts::Read().Kind);
///     BuildPanel panel(kit.LookOf(faction), ...);
///     kit.Update(application.Window, seconds);        // once a frame
class InterfaceKit {
public:
    InterfaceKit(Engine::UserInterface& ui, Engine::IGraphicsBackend& graphics, Engine::StoredSettings& stored,
                 Engine::PlatformKind platform);

    /// Panels that are built with it keep it as it is: after a change of `Touch` they are built anew.
    Look LookOf(Faction faction) { return Look(ui_, Pictures, faction, Touch); }

    void Update(const Engine::Window& window, float seconds);

    Icons Pictures;
    UiScale Scale;
    /// Larger controls, for fingers.
    bool Touch;

private:
    Engine::UserInterface& ui_;
    HintBox hints_;
};

}  // namespace Ordovan::UI
