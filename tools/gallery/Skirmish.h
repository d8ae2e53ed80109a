#pragma once

#include <optional>

#include "Bootstrap/Battle.h"
#include "Page.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "UI/Screens/LoadingScreen.h"

namespace Ordovan::Gallery {

/// A short match against an easy opponent, under the compact HUD. It is a real one: it goes on until somebody wins, or
/// until the visitor leaves.
class Skirmish : public Page {
public:
    Skirmish(Engine::Application& application, Engine::StoredSettings& stored, UI::InterfaceKit& kit);

    void Show(bool shown, Faction side);
    void Update(double now, float night) override;

private:
    void Begin();
    void End();
    Gradual Load();

    Bootstrap::Stage stage_;
    UI::InterfaceKit& kit_;
    Presentation::RenderQualityController& quality_;
    Presentation::AudioManager& audio_;
    std::optional<UI::LoadingScreen> screen_;
    std::optional<Gradual> loading_;
    Engine::Handle<Bootstrap::Battle> battle_;
    Subscription restarts_;
    /// Played again from the next frame on: the battle itself asks for it.
    bool isOver_ = false;
    Faction side_ = Faction::Vanguard;
};

}  // namespace Ordovan::Gallery
