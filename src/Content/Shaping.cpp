/*
 * Builds indexed meshes and reworks finished ones. Prism and Turned lay out their corners in a
 * fixed order and derive the triangles from that order alone, so the two steps must change
 * together. Roughen moves corners, Shaded colours them, and SolidsOf groups them by shared places
 * and triangles.
 */
#include "Content/Shaping.h"

#include <map>
#include <numeric>
#include <tuple>

#include "Base/PerlinNoise.h"

namespace Ordovan::Content {

using namespace Engine;

MeshData Prism(std::span<const Vector2> outline, float height, float top) {
    MeshData prism;
    const auto count = static_cast<std::uint32_t>(outline.size());
    Vector2 middle(0);
    for (const Vector2& corner : outline) {
        prism.Vertices.push_back({{corner.x, 0, corner.y}});
        prism.Vertices.push_back({{corner.x * top, height, corner.y * top}});
        middle += corner / static_cast<float>(count);
    }
    // The middles come after the corner pairs: a square has its corners at 0 to 7, low ones even
    // and high ones odd, and its middles at 8 and 9. `top` scales towards the origin, not towards
    // this middle.
    prism.Vertices.push_back({{middle.x, 0, middle.y}});
    prism.Vertices.push_back({{middle.x * top, height, middle.y * top}});
    for (std::uint32_t corner = 0; corner < count; ++corner) {
        const std::uint32_t low = 2 * corner;
        const std::uint32_t next = 2 * ((corner + 1) % count);
        prism.Indices.insert(prism.Indices.end(), {low, low + 1, next, next, low + 1, next + 1,  //
                                                   low + 1, 2 * count + 1, next + 1, low, next, 2 * count});
    }
    return prism;
}

MeshData Turned(std::span<const Ring> rings, int sides) {
    MeshData skin;
    const auto count = static_cast<std::uint32_t>(sides);
    for (const Ring& ring : rings) {
        for (int side = 0; side < sides; ++side) {
            // The half step turns flat sides towards the axes: with 8 sides the first corner is at
            // 22.5 degrees.
            const float angle = glm::radians(360 * (static_cast<float>(side) + 0.5f) / static_cast<float>(sides));
            skin.Vertices.push_back({{std::cos(angle) * ring.Width / 2, ring.Up,  //
                                      std::sin(angle) * ring.Depth / 2 - ring.Forward}});
        }
    }
    // Where the uppermost ring starts, so at least one ring is needed.
    const auto last = static_cast<std::uint32_t>(skin.Vertices.size()) - count;
    for (std::uint32_t corner = 0; corner < last; ++corner) {
        // Closes each ring on itself: with 8 sides, corner 15 is followed by 8, not by 16.
        const std::uint32_t next = corner % count + 1 == count ? corner + 1 - count : corner + 1;
        skin.Indices.insert(skin.Indices.end(), {corner, corner + count, next, next, corner + count, next + count});
    }
    for (std::uint32_t corner = 2; corner < count; ++corner) {
        skin.Indices.insert(skin.Indices.end(), {0, corner - 1, corner, last, last + corner, last + corner - 1});
    }
    return skin;
}

void Roughen(MeshData& mesh, std::uint32_t seed, float amount) {
    const float shift = static_cast<float>(seed % 977) * 3.1f;
    for (MeshVertex& vertex : mesh.Vertices) {
        // Depends on place and seed alone, so corners that share a place move together and no gap
        // opens between them.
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
        // Divides by the height, so the mesh must not be flat. From -1 to 3, a corner at 0 takes a
        // quarter of `high`.
        vertex.Color = Mix(low, high, (vertex.Position.y - box.Min.y) / box.Size().y).Packed();
    }
    return mesh;
}

std::vector<std::uint32_t> SolidsOf(const MeshData& mesh) {
    std::vector<std::uint32_t> leader(mesh.Vertices.size());
    std::iota(leader.begin(), leader.end(), 0);
    const auto find = [&](std::uint32_t corner) {
        while (leader[corner] != corner) {
            // Halves the path on the way up, which keeps later searches short.
            corner = leader[corner] = leader[leader[corner]];
        }
        return corner;
    };
    std::map<std::tuple<int, int, int>, std::uint32_t> places;
    for (std::uint32_t i = 0; i < leader.size(); ++i) {
        // Places are compared in steps of 1/64, so that tiny rounding differences do not split a
        // solid.
        const glm::ivec3 place(glm::round(mesh.Vertices[i].Position * 64.0f));
        const auto [known, isNew] = places.try_emplace({place.x, place.y, place.z}, i);
        leader[find(i)] = find(known->second);
    }
    for (std::size_t i = 0; i + 2 < mesh.Indices.size(); i += 3) {
        leader[find(mesh.Indices[i])] = find(mesh.Indices[i + 1]);
        leader[find(mesh.Indices[i + 2])] = find(mesh.Indices[i + 1]);
    }
    // Until here a corner may point to another that has since been joined elsewhere; afterwards
    // each names its final leader.
    for (std::uint32_t& corner : leader) {
        corner = find(corner);
    }
    return leader;
}

}  // namespace Ordovan::Content
