#pragma once

#include "Engine/System/Application.h"
#include "Page.h"
#include "Rules/Navigation/PilotSimulation.h"

namespace Ordovan::Gallery {

/// One tank that drives where the visitor clicks, and around a barracks: for looking at models in motion, and at a
/// clock of fixed steps that drops what a slow frame leaves over.
class Pilot : public Page {
public:
    explicit Pilot(Engine::Application& application);

    void Update(double now, float night) override;

private:
    void Steer();
    void Tell();

    Engine::Application& application_;
    Rules::PilotSimulation simulation_;
    Engine::Node* tank_;
    double seconds_ = 0;
};

}  // namespace Ordovan::Gallery
