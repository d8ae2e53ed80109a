#pragma once

#include <vector>

#include "Engine/Render/DrawList.h"

namespace Ordovan::Engine {

/// Where the interface lets next to nothing of the world through: its large plain boxes, in pixels.
std::vector<Rectangle> HiddenAreas(const DrawList& interface);

}  // namespace Ordovan::Engine
