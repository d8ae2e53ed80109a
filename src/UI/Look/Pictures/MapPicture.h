#pragma once

#include <string_view>

#include "Engine/Ui/Sprite.h"
#include "Presentation/World/BiomeLook.h"

namespace Ordovan::UI {

/// Land as every map shows it: in the sun, with rocks that have a bright and a dark side.
struct MapInk {
    explicit MapInk(const Presentation::BiomeLook& look);

    /// `grain` is noise around 0. `rock` tells plain from rock, from 0 to 1, and `slope` is above 0 toward the light.
    Engine::Color LandAt(float grain, float rock, float slope) const;

    Engine::Color Plain;
    Engine::Color Rock;
    Engine::Color Water;
};

/// A small landscape that tells the biomes apart, 2 wide and 1 high. Any other name, such as "random", gives a grid.
/// `height` in pixels.
Engine::Sprite MapPictureOf(std::string_view biome, int height = 128);

}  // namespace Ordovan::UI
