#include "Content/Shaping.h"

#include "Base/PerlinNoise.h"

namespace Ordovan::Content {

using namespace Engine;

void Roughen(MeshData& mesh, std::uint32_t seed, float amount) {
    const float shift = static_cast<float>(seed % 977) * 3.1f;
    for (MeshVertex& vertex : mesh.Vertices) {
        const Vector3 at = vertex.Position * 1.9f + shift;
        const float push = PerlinNoise(at.x + at.y * 0.7f, at.z - at.y * 0.6f) - 0.5f;
        vertex.Position *= 1 + push * amount * 2;
    }
}

MeshData Shaded(MeshData mesh, const Color& low, const Color& high) {
    Bounds box;
    for (const MeshVertex& vertex : mesh.Vertices) {
        box.Grow(vertex.Position);
    }
    for (MeshVertex& vertex : mesh.Vertices) {
        vertex.Color = Mix(low, high, (vertex.Position.y - box.Min.y) / box.Size().y).Packed();
    }
    return mesh;
}

}  // namespace Ordovan::Content
