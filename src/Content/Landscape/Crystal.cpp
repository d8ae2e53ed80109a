#include "Content/Landscape/Crystal.h"

#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

struct Spire {
    Vector3 Foot;
    Vector3 Angles;
    float Height;
    float Width;
};

constexpr float Scale = 4 / 4.8f;

}  // namespace

MeshData CrystalSpires() {
    constexpr std::uint32_t Sides = 6;
    const Spire spires[] = {{{0, 0, 0}, {4, 15, 3}, 4.8f, 1.25f},
                            {{1.1f, 0, 0.4f}, {-18, 45, 15}, 3.2f, 0.9f},
                            {{-1, 0, -0.5f}, {16, 130, -12}, 2.6f, 0.8f},
                            {{0.4f, 0, -1}, {-14, -60, 20}, 2.2f, 0.7f},
                            {{-0.7f, 0, 0.8f}, {20, -40, -15}, 1.9f, 0.65f}};
    const std::uint32_t low = Color::Hex(0x6FA884).Packed();
    const std::uint32_t high = Color::Hex(0xD6FFDF).Packed();
    MeshData all;
    for (const Spire& spire : spires) {
        MeshData shape;
        for (std::uint32_t side = 0; side < Sides; ++side) {
            const float angle = glm::radians(360.0f * static_cast<float>(side) / Sides);
            const Vector3 out = Vector3(std::cos(angle), 0, std::sin(angle)) * (spire.Width / 2);
            shape.Vertices.push_back({out, {}, {}, low});
            shape.Vertices.push_back({out * 0.85f + Vector3(0, 0.65f * spire.Height, 0), {}, {}, high});
            const std::uint32_t foot = side * 2;
            const std::uint32_t next = (side + 1) % Sides * 2;
            shape.Indices.insert(shape.Indices.end(), {foot, foot + 1, next + 1, foot, next + 1, next});
            shape.Indices.insert(shape.Indices.end(), {foot + 1, Sides * 2, next + 1});
        }
        shape.Vertices.push_back({{0, spire.Height, 0}, {}, {}, 0xFFFFFFFF});
        all.Append(shape, Pose(spire.Foot * Scale, Rotation(spire.Angles), Vector3(Scale)));
    }
    all.Facet();
    return all;
}

MeshData CrystalBed() {
    const std::pair<Vector3, Vector3> rocks[] = {{{1.1f, 25, -0.3f}, {1.5f, 0.7f, 1.1f}},
                                                 {{-0.9f, 140, 0.9f}, {1.4f, 0.6f, 1.0f}},
                                                 {{-0.3f, 250, -1.1f}, {1.7f, 0.8f, 1.3f}},
                                                 {{0.1f, 60, 0.3f}, {2.6f, 0.5f, 2.3f}}};
    MeshData bed;
    std::uint32_t seed = 0;
    for (const auto& [place, size] : rocks) {
        MeshData rock = Shaded(MeshData::Sphere(6, 4), Color::Hex(0x2E332F), Color::Hex(0x59655C));
        Roughen(rock, ++seed, 0.5f);
        bed.Append(rock, Pose({place.x, 0.1f, place.z}, Rotation({0, place.y, 0}), size));
    }
    bed.Facet();
    return bed;
}

}  // namespace Ordovan::Content
