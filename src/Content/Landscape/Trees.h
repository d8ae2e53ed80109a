#pragma once

// Trees stand on their origin, a few units tall.

#include <cstdint>

#include "Engine/Render/Mesh.h"

namespace Ordovan::Content {

Engine::MeshData Pine(std::uint32_t seed);
Engine::MeshData Oak(std::uint32_t seed);

}  // namespace Ordovan::Content
