#pragma once

#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Presentation {

/// The warm light of a building at night: its windows, and a lamp over its yard. They flicker when it is nearly lost,
/// and flash green when it is finished. It belongs to the building's node and goes with it.
class BuildingLamps {
public:
    /// `size` is the building's, before it turns.
    BuildingLamps(Engine::Node& building, const Engine::Bounds& size);

    /// `darkness` goes from 0, when all lamps are out, to 1. `health` is what is left of the building.
    void Shine(float darkness, double health, double now);
    /// It has just been finished.
    void Greet(double now) { finishedAt_ = now; }

private:
    Engine::Light& lamp_;
    Engine::MeshRenderer& windows_;
    /// The part of its full light that a lamp gives now.
    float share_ = 0;
    double finishedAt_ = -100;
    bool greets_ = false;
};

}  // namespace Ordovan::Presentation
