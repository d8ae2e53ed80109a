#pragma once

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Presentation {

/// A flat ring seen from above, 1 at its outer corners. Four segments make a square frame with its sides along x and z.
Engine::MeshData RingMesh(int segments, float inner);

}  // namespace Ordovan::Presentation
