#include "Content/Landscape/Crystal.h"

#include "Base/RandomStream.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

struct Tones {
    Color Foot;
    Color Waist;
    Color Tip;
};

/// What makes one kind of crystal unlike the other.
struct Growth {
    int Count;
    int Sides;
    float Height;
    /// As a share of its height.
    float Width;
    /// Degrees, for those farthest out.
    float Lean;
    float Spread;
    /// Where the tip begins, as a share of the height, and how wide it is there.
    float Shoulder;
    float ShoulderWidth;
    Tones Colors;
};

constexpr Growth Toxic{.Count = 7,
                       .Sides = 5,
                       .Height = 4.2f,
                       .Width = 0.3f,
                       .Lean = 46,
                       .Spread = 1.2f,
                       .Shoulder = 0.45f,
                       .ShoulderWidth = 1.05f,
                       .Colors = {Color::Hex(0x0E5C3C), Color::Hex(0x34DE6E), Color::Hex(0xE4FFC4)}};
constexpr Growth Blue{.Count = 8,
                      .Sides = 6,
                      .Height = 5.4f,
                      .Width = 0.15f,
                      .Lean = 13,
                      .Spread = 1.5f,
                      .Shoulder = 0.86f,
                      .ShoulderWidth = 0.95f,
                      .Colors = {Color::Hex(0x2A4FB4), Color::Hex(0x66B4FF), Color::Hex(0xFFFFFF)}};

MeshData Spire(const Growth& growth, float height, float width) {
    const auto sides = static_cast<std::uint32_t>(growth.Sides);
    MeshData spire;
    for (std::uint32_t side = 0; side < sides; ++side) {
        const float angle = glm::radians(360.0f * static_cast<float>(side) / static_cast<float>(sides));
        const Vector3 out = Vector3(std::cos(angle), 0, std::sin(angle)) * (width / 2);
        const float shoulder = height * growth.Shoulder * (side % 2 ? 1 : 0.92f);
        spire.Vertices.push_back({out - Vector3(0, 0.4f, 0), {}, {}, growth.Colors.Foot.Packed()});
        spire.Vertices.push_back(
            {out * growth.ShoulderWidth + Vector3(0, shoulder, 0), {}, {}, growth.Colors.Waist.Packed()});
        const std::uint32_t foot = side * 2;
        const std::uint32_t next = (side + 1) % sides * 2;
        spire.Indices.insert(spire.Indices.end(), {foot, foot + 1, next + 1, foot, next + 1, next});
        spire.Indices.insert(spire.Indices.end(), {foot + 1, sides * 2, next + 1});
    }
    spire.Vertices.push_back({{width * 0.12f, height, 0}, {}, {}, growth.Colors.Tip.Packed()});
    return spire;
}

MeshData Cluster(const Growth& growth, int shape) {
    RandomStream chance(static_cast<std::uint32_t>(shape) * 7919 + 31);
    const auto between = [&](float low, float high) {
        return low + (high - low) * static_cast<float>(chance.Fraction());
    };
    MeshData cluster;
    const int count = growth.Count - shape;
    for (int i = 0; i < count; ++i) {
        // The tallest stands in the middle.
        const float out = i == 0 ? 0 : between(0.45f, 1);
        const float way = 360.0f * static_cast<float>(i) / static_cast<float>(count) + between(-18, 18);
        const float height = growth.Height * (i == 0 ? 1 : between(0.4f, 0.85f) * (1.15f - 0.4f * out));
        const float width = growth.Width * growth.Height * (0.45f + 0.55f * height / growth.Height);
        const float lean = growth.Lean * (out + 0.12f) * between(0.7f, 1.15f);
        const Quaternion turn = Rotation({0, way, 0}) * Rotation({lean, 0, 0}) * Rotation({0, between(0, 90), 0});
        const Vector3 foot = Rotation({0, way, 0}) * Vector3(0, 0, out * growth.Spread);
        cluster.Append(Spire(growth, height, width), Pose(foot, turn));
    }
    cluster.Facet();
    return cluster;
}

}  // namespace

MeshData ToxicCrystal(int shape) {
    return Cluster(Toxic, shape);
}

MeshData BlueCrystal(int shape) {
    return Cluster(Blue, shape);
}

MeshData CrystalBed(int shape) {
    MeshData bed;
    for (int stone = 0; stone < 4; ++stone) {
        const auto number = static_cast<std::uint32_t>(stone + shape * 4);
        MeshData rock = Shaded(MeshData::Sphere(5, 3), Color::Hex(0x1F2421), Color::Hex(0x59635A));
        Roughen(rock, number + 1, 0.5f);
        const float way = static_cast<float>(number * 97 % 360);
        const float size = 0.9f + 0.25f * static_cast<float>(number % 4);
        const Vector3 at = Rotation({0, way, 0}) * Vector3(0, 0, 1.5f + 0.3f * static_cast<float>(number % 3));
        bed.Append(rock, Pose(at, Rotation({0, way * 2, 0}), {1.5f * size, 0.9f * size, size}));
    }
    bed.Facet();
    return bed;
}

}  // namespace Ordovan::Content
