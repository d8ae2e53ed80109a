#pragma once

#include <string_view>

#include "Engine/Ui/Sprite.h"

namespace Ordovan::UI {

/// A small landscape that tells the biomes apart, 2 wide and 1 high. Any other name, such as "random", gives a grid.
Engine::Sprite MapPictureOf(std::string_view biome);

}  // namespace Ordovan::UI
