#pragma once

#include <vector>

#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Presentation {

/// The warm light of a building at night: its windows, and a lamp over its yard. It belongs to the building's node and
/// goes with it.
class BuildingLamps {
public:
    /// `size` is the building's, before it turns.
    BuildingLamps(Engine::Node& building, const Engine::Bounds& size);

    /// `darkness` goes from 0, when all lamps are out, to 1.
    void Shine(float darkness);

private:
    Engine::Light& lamp_;
    std::vector<Engine::MeshRenderer*> windows_;
    /// The part of its full light that a lamp gives now.
    float share_ = 0;
};

}  // namespace Ordovan::Presentation
