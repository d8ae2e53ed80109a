#pragma once

// Small low-poly models, made by code and coloured by their vertices, so that one material serves them all.

#include <cstdint>

#include "Engine/Render/Mesh.h"

namespace Ordovan::Gallery {

Engine::MeshData Rock(std::uint32_t seed);
Engine::MeshData Grass();

Engine::MeshData Barracks();
Engine::MeshData Tower();
Engine::MeshData Banners();
Engine::MeshData Windows();

/// Gentle ground of `size` units, flat in the middle.
Engine::MeshData Terrain(float size, int steps);

}  // namespace Ordovan::Gallery
