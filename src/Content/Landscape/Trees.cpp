#include "Content/Landscape/Trees.h"

#include "Base/RandomStream.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Bark = Color::Hex(0x6B4F38);

}  // namespace

MeshData Pine(std::uint32_t seed) {
    RandomStream chance(seed + 1);
    MeshData tree;
    tree.Append(MeshData::Cylinder(6, 0.6f), Pose({0, 0.7f, 0}, Rotation({}), {0.42f, 0.7f, 0.42f}), Bark);
    float width = 3.1f;
    float height = 1.3f;
    for (int layer = 0; layer < 4; ++layer) {
        MeshData cone = Shaded(MeshData::Cylinder(8, 0), Color::Hex(0x2F5238), Color::Hex(0x5C8A4C));
        const auto turn = static_cast<float>(chance.Fraction() * 90);
        tree.Append(cone,
                    Pose({0, height + 0.9f, 0}, Rotation({3 * (layer % 2 - 0.5f), turn, 0}), {width, 0.95f, width}));
        width *= 0.74f;
        height += 1.05f;
    }
    tree.Facet();
    return tree;
}

MeshData Oak(std::uint32_t seed) {
    RandomStream chance(seed + 7);
    MeshData tree;
    tree.Append(MeshData::Cylinder(6, 0.55f), Pose({0, 1.1f, 0}, Rotation({0, 0, 3}), {0.6f, 1.1f, 0.6f}), Bark);
    for (int crown = 0; crown < 4; ++crown) {
        MeshData ball = Shaded(MeshData::Sphere(7, 5), Color::Hex(0x48692F), Color::Hex(0x93A94E));
        Roughen(ball, seed * 5 + crown, 0.5f);
        const float angle = static_cast<float>(crown) * 2.2f + static_cast<float>(chance.Fraction());
        const float out = crown == 0 ? 0 : 0.85f;
        const float size = crown == 0 ? 2.7f : 1.7f + static_cast<float>(chance.Fraction()) * 0.5f;
        const float up = crown == 0 ? 3.3f : 2.5f + static_cast<float>(chance.Fraction()) * 0.8f;
        tree.Append(ball, Pose({std::cos(angle) * out, up, std::sin(angle) * out}, Rotation({0, angle * 40, 0}),
                               {size, size * 0.85f, size}));
    }
    tree.Facet();
    return tree;
}

}  // namespace Ordovan::Content
