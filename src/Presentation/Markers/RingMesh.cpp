#include "Presentation/Markers/RingMesh.h"

#include "Engine/Geometry.h"

namespace Ordovan::Presentation {

using namespace Engine;

MeshData RingMesh(int segments, float inner) {
    MeshData ring;
    const auto count = static_cast<std::uint32_t>(segments);
    for (std::uint32_t i = 0; i < count; ++i) {
        const float angle = (static_cast<float>(i) + 0.5f) / static_cast<float>(count) * FullTurn;
        const Vector3 out(std::cos(angle), 0, std::sin(angle));
        ring.Vertices.push_back({out});
        ring.Vertices.push_back({out * inner});
        const std::uint32_t now = i * 2;
        const std::uint32_t next = (i + 1) % count * 2;
        ring.Indices.insert(ring.Indices.end(), {now, now + 1, next, next, now + 1, next + 1});
    }
    return ring;
}

}  // namespace Ordovan::Presentation
