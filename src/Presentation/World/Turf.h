#pragma once

#include <optional>
#include <vector>

#include "Engine/Render/Components/InstancedRenderer.h"
#include "Presentation/World/BaseGround.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/Ground/ClearGround.h"

namespace Ordovan::Presentation {

/// Grass around an eye that is close to the ground. From above nobody would see it, and there is none.
class Turf {
public:
    Turf(Engine::Node& root, const BiomeLook& look, ClearGround ground, std::uint32_t seed);

    /// None lets it vanish. It keeps off the lots.
    void Follow(const std::optional<Engine::Vector2>& eye, const std::vector<Lot>& lots);

private:
    ClearGround ground_;
    float share_;
    std::uint32_t seed_;
    Engine::InstancedRenderer& blades_;
    std::optional<Engine::Vector2> middle_;
};

}  // namespace Ordovan::Presentation
