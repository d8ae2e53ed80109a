#pragma once

// What near eyes see on painted things: seams between plates, bolts, scratches, dirt, and bare metal on worn edges. One
// picture holds all of it. It lies over everything solid, so each corner of a mesh says which part of it is its own.

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Content {

enum class Grain : std::uint8_t {
    /// Plates with seams, as vehicles have them.
    Plates,
    /// Larger ones: the walls and roofs of buildings.
    Panels,
    /// Cloth, skin and earth: uneven, but of one piece.
    Cloth,
    /// Each face is broken off by itself, and shows its own part.
    Stone
};

/// Middle grey leaves a surface as it is.
Engine::Texture& GrainPicture();

/// Covers a shape, which then gets `size`. No two of a model look alike if each has its own `seed`. Paint is worn off
/// cut edges, such as a bevelled cube has. The shape has flat faces afterwards.
void Engrain(Engine::MeshData& shape, const Engine::Vector3& size, Grain grain, std::uint32_t seed, bool hasCutEdges);

/// Leaves the colours of a mesh as they are.
void Polish(Engine::MeshData& mesh);

}  // namespace Ordovan::Content
