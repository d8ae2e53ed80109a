#pragma once

// What armies put around their camps, and what they leave lying about. Each thing is either flat or thin, so that units
// may pass over it, or solid, and then it belongs on ground that is blocked anyway.

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

// Flat or thin

/// The foot of a wall that is long gone, 8 units along x.
Engine::MeshData WallFoot(std::uint32_t seed);
/// In coils, 8 units along x.
Engine::MeshData RazorWire();
/// Planks, bricks, pipes and tyres.
Engine::MeshData Litter(std::uint32_t seed);
/// A trench that has fallen in: mud between two low rows of earth, 9 units along x.
Engine::MeshData OldTrench(std::uint32_t seed, const Engine::Color& earth);
/// What is left of a concrete floor, 12 by 12 units.
Engine::MeshData OldFloor();
/// Cracked asphalt with white markings, 64 by 12 units along x.
Engine::MeshData Runway();
/// Its lamp hangs toward -z.
Engine::MeshData LampPost();
/// One stone of it, along x.
Engine::MeshData Kerb();

// Solid

/// Crates, barrels and sacks in a heap three units wide.
Engine::MeshData Stores(std::uint32_t seed);
/// Logs between two posts.
Engine::MeshData Woodpile(std::uint32_t seed);
Engine::MeshData Well();
/// On two wheels, with its shafts on the ground.
Engine::MeshData Cart();

}  // namespace Ordovan::Content
