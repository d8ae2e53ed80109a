#pragma once

#include <vector>

#include "Content/Model.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Presentation/World/Ground/Lot.h"

namespace Ordovan::Presentation {

/// Where a building was.
struct BaseRuin {
    Lot Ground;
    /// From 0 to 1.
    float Overgrown;
};

/// What is left of a base's buildings: their cracked floors among bricks, until the land has taken them back.
class BaseRuins {
public:
    /// `weed` is what grows first.
    BaseRuins(Engine::Node& root, const Content::Model& weed);

    /// In place of the former ones.
    void Show(const std::vector<BaseRuin>& ruins);

private:
    Engine::InstancedRenderer& floors_;
    Engine::InstancedRenderer& bricks_;
    Engine::InstancedRenderer& weeds_;
};

}  // namespace Ordovan::Presentation
