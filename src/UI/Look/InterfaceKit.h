#pragma once

#include "UI/Look/Look.h"
#include "UI/Look/Pictures/Icons.h"
#include "UI/Look/Pieces/FocusRing.h"
#include "UI/Look/Pieces/HintBox.h"
#include "UI/Look/ScreenEdges.h"
#include "UI/Look/UiScale.h"

namespace Ordovan::Engine {
class Window;
}

namespace Ordovan::UI {

/// Whom the player brings to a sandbox next. It stays when the scene is set up anew.
struct SpawnChoice {
    /// The place of the kind among those that the panel shows.
    std::size_t Unit = 0;
    int Amount = 1;
};

/// What all panels share, as long as the application runs. Whoever opens panels asks it for their look:
///
///     InterfaceKit kit(application.Ui, application.Graphics(), stored, DeviceFacts::Read().Kind, false);
///     BuildPanel panel(kit.LookOf(faction), ...);
///     kit.Update(application.Window, seconds);        // once a frame
class InterfaceKit {
public:
    InterfaceKit(Engine::UserInterface& ui, Engine::IGraphicsBackend& graphics, Engine::StoredSettings& stored,
                 Engine::PlatformKind platform, bool touch);

    Look LookOf(Faction faction) { return Look(ui_, Pictures, faction, Touch); }

    /// The first finger on the screen makes everything its size. What was built before is built anew by whoever
    /// built it: `look` has its new shape in the same place.
    void UseTouch(Look& look);

    void Update(const Engine::Window& window, float seconds);

    Icons Pictures;
    UiScale Scale;
    ScreenEdges Edges;
    /// Larger controls, for fingers.
    bool Touch;
    SpawnChoice Spawning;

private:
    /// Whatever a panel would like: so large that they can be read.
    void FitLetters();

    Engine::UserInterface& ui_;
    HintBox hints_;
    FocusRing focus_;
};

}  // namespace Ordovan::UI
