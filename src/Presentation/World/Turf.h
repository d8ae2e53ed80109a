#pragma once

#include <optional>
#include <vector>

#include "Engine/Render/Components/InstancedRenderer.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/Ground/ClearGround.h"
#include "Presentation/World/Ground/Lot.h"

namespace Ordovan::Presentation {

/// Grass and pebbles around an eye that is close to the ground. From above nobody would see them, and there are none.
class Turf {
public:
    Turf(Engine::Node& root, const BiomeLook& look, ClearGround ground, std::uint32_t seed);

    /// As far out as `reach`. None lets it vanish. It keeps off the lots.
    void Follow(const std::optional<Engine::Vector2>& eye, float reach, const std::vector<Lot>& lots);

    /// Nothing grows there any more.
    void Burn(const Engine::Vector2& center, float radius);

private:
    struct Burnt {
        Engine::Vector2 Center;
        float Radius;
    };

    ClearGround ground_;
    float share_;
    float stony_;
    std::uint32_t seed_;
    Engine::InstancedRenderer& blades_;
    Engine::InstancedRenderer& pebbles_;
    std::optional<Engine::Vector2> middle_;
    std::vector<Burnt> burnt_;
};

}  // namespace Ordovan::Presentation
