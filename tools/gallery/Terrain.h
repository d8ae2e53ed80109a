#pragma once

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Gallery {

/// Gentle ground of `size` units, flat in the middle.
Engine::MeshData Terrain(float size, int steps);

}  // namespace Ordovan::Gallery
