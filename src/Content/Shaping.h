#pragma once

// What makes plain shapes look made by hand.

#include <cstdint>
#include <span>
#include <vector>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

/// A box whose edges catch the light.
inline Engine::MeshData Box(const Engine::Vector3& size, float bevel = 0.06f) {
    return Engine::MeshData::BeveledCube(size, bevel);
}

/// Stands on its outline, whose corners follow each other from +x to +z. `top` is the size of its upper end, as a
/// share.
Engine::MeshData Prism(std::span<const Engine::Vector2> outline, float height, float top = 1);

/// One ring of what stands along y: how high it lies, how wide and deep it is, and how far forward of the middle, which
/// is -z.
struct Ring {
    float Up;
    float Width;
    float Depth;
    float Forward = 0;
};
/// Round things whose width changes as they rise, such as a sleeve with its folds: a skin over rings, from the lowest.
Engine::MeshData Turned(std::span<const Ring> rings, int sides);

/// Pushes each corner in or out, so that no two rocks or crowns are alike.
void Roughen(Engine::MeshData& mesh, std::uint32_t seed, float amount);

/// Coloured by height, from its foot to its top.
Engine::MeshData Shaded(Engine::MeshData mesh, const Engine::Color& low, const Engine::Color& high);

/// Which closed solid each corner belongs to, told by the number of one of its corners. Corners at the same place
/// belong together, and so do those of a triangle.
std::vector<std::uint32_t> SolidsOf(const Engine::MeshData& mesh);

}  // namespace Ordovan::Content
