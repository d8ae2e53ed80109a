#include "UI/Look/InterfaceKit.h"

#include <memory>

#include "Engine/System/Window.h"

namespace Ordovan::UI {

namespace {

/// The interface with its fonts, which must be there before anything is written.
Engine::UserInterface& WithFont(Engine::UserInterface& ui) {
    // The second is what browsers are given of it: cut down, it may not keep its name.
    for (const std::string name : {"Play", "Ordovan"}) {
        ui.Fonts().SetUsual({.Regular = name + "-Regular.ttf", .Bold = name + "-Bold.ttf"});
    }
    return ui;
}

}  // namespace

InterfaceKit::InterfaceKit(Engine::UserInterface& ui, Engine::IGraphicsBackend& graphics,
                           Engine::StoredSettings& stored, Engine::PlatformKind platform, bool touch)
    : Pictures(graphics),
      Scale(WithFont(ui), stored, platform),
      Edges(stored),
      Touch(touch),
      ui_(ui),
      hints_(LookOf(Faction::Vanguard)),
      focus_(LookOf(Faction::Vanguard)) {}

void InterfaceKit::UseTouch(Look& look) {
    Touch = true;
    FitLetters();
    std::construct_at(&look, LookOf(look.Side));
}

void InterfaceKit::FitLetters() {
    // Nobody holds a desktop's screen before their nose, but phones are read on the way.
    constexpr float Smallest = 11;
    ui_.Fonts().SetSmallest(Touch ? Smallest * Scale.OfScreen() : 0);
}

void InterfaceKit::Update(const Engine::Window& window, float seconds) {
    const Engine::Rectangle safe = Edges.Within(window.SafeArea());
    ui_.SetSafeArea(safe);
    Scale.FitScreen(window.Density(), {safe.Width, safe.Height}, Touch);
    FitLetters();
    hints_.Update(seconds);
    focus_.Update();
    Pictures.Update();
}

}  // namespace Ordovan::UI
