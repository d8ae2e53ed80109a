#pragma once

// Rocks that fill a box of 1 x 1 x 1 standing on the ground, to be stretched to whatever they stand for.

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

struct Stone {
    Engine::Color Side;
    /// Moss, dust or snow on what faces the sky.
    Engine::Color Top;
    /// How far a face must look up to bear it, from 0 to 1.
    float Steepest = 0.45f;
    /// Of which large rocks are made. Sand leaves many, fire few.
    int Beds = 3;
    /// From 0 to 1: how much of the moss, dust or snow is missing in patches.
    float Bare = 0;
};

/// Round-shouldered, cut in large faces.
Engine::MeshData Boulder(std::uint32_t seed, const Stone& stone);
/// Steep and split, taller than wide.
Engine::MeshData Crag(std::uint32_t seed, const Stone& stone);
/// As large as a house, of ledges that the weather has worn back one by one.
Engine::MeshData Outcrop(std::uint32_t seed, const Stone& stone);
/// Lies flat on the ground, and is thick enough to stumble over.
Engine::MeshData Slab(std::uint32_t seed, const Stone& stone);

/// Small enough for a pocket, and plain enough for hundreds of them.
Engine::MeshData Pebble(std::uint32_t seed, const Stone& stone);

}  // namespace Ordovan::Content
