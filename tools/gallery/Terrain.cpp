/*
 * Lays a square grid of (steps + 1) by (steps + 1) vertices around the origin, raises it by noise
 * outside the middle and joins each cell by two triangles. Normals come last, as they need the
 * final heights.
 */
#include "Terrain.h"

#include "Base/PerlinNoise.h"

namespace Ordovan::Gallery {

using namespace Engine;

MeshData Terrain(float size, int steps) {
    MeshData ground;
    for (int row = 0; row <= steps; ++row) {
        for (int column = 0; column <= steps; ++column) {
            const Vector2 share = Vector2(column, row) / static_cast<float>(steps);
            const Vector2 at = (share - 0.5f) * size;
            // How far the point lies beyond the flat square that reaches 75 units each way. At x =
            // 115, z = 0 it is 40, so the noise is scaled by 10; from 104 on the scale stays at
            // 26.
            const float out = std::max(std::max(std::abs(at.x), std::abs(at.y)) - 75, 0.0f);
            const float hill = PerlinNoise(at.x / 70 + 9, at.y / 70 + 4) * std::min(out * 0.25f, 26.0f);
            ground.Vertices.push_back({{at.x, hill, at.y}, {0, 1, 0}, share});
        }
    }
    const auto width = static_cast<std::uint32_t>(steps + 1);
    for (std::uint32_t row = 0; row + 1 < width; ++row) {
        for (std::uint32_t column = 0; column + 1 < width; ++column) {
            const std::uint32_t at = row * width + column;
            ground.Indices.insert(ground.Indices.end(), {at, at + width, at + 1, at + 1, at + width, at + width + 1});
        }
    }
    ground.RecalculateNormals();
    return ground;
}

}  // namespace Ordovan::Gallery
