#pragma once

// Small low-poly models, made by code and coloured by their vertices, so that one material serves them all.

#include <cstdint>

#include "Engine/Render/Mesh.h"

namespace Ordovan::Gallery {

Engine::MeshData Rock(std::uint32_t seed);
Engine::MeshData Grass();

// A tank in its moving parts; hull and turret are white, for the team's colour.
Engine::MeshData TankHull();
Engine::MeshData TankTracks();
Engine::MeshData TankTurret();
Engine::MeshData TankBarrel();

Engine::MeshData Soldier();
Engine::MeshData Barracks();
Engine::MeshData Tower();
Engine::MeshData Banners();
Engine::MeshData Windows();

/// Gentle ground of `size` units, flat in the middle.
Engine::MeshData Terrain(float size, int steps);

}  // namespace Ordovan::Gallery
