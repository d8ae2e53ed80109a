#pragma once

#include <span>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

/// Where there is only one sample a pixel, a thin face that is lit otherwise than its neighbours is a row of dots. So
/// it takes their light: the rim of a plate is as bright as the plate. Each triangle of the shape has corners of its
/// own.
void LightThinFaces(std::span<Engine::MeshVertex> shape);

}  // namespace Ordovan::Content
