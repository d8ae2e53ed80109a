#pragma once

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

/// The concrete that a base stands on, in slabs with yellow markings. `top` is its height.
Engine::MeshData Apron(float width, float depth, float top);

}  // namespace Ordovan::Content
