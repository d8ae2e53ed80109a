/*
 * Grows crystals and the rock around them as faceted meshes. Spire makes one tapered column from a
 * Growth, the set of proportions and colours for a kind; CrystalCluster poses several of them
 * around a middle one, and CrystalSpike returns a single upright one. Both then call Facet and
 * afterwards Cut, which gives each face its own brightness and finish, and that order matters.
 * Random numbers come from a stream seeded by the shape or number, so equal arguments give equal
 * meshes. CrystalBed uses no stream and derives its stones from plain arithmetic.
 */
#include "Content/Landscape/Crystal.h"

#include "Base/RandomStream.h"
#include "Content/Grain.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

// Colours of the foot ring, the shoulder ring and the tip of a spire, in that order from the
// ground up.
struct Tones {
    Color Foot;
    Color Waist;
    Color Tip;
};

/// What makes one kind of crystal unlike the other.
struct Growth {
    // Spires in shape 0; CrystalCluster takes one away for each higher shape.
    int Count;
    int Sides;
    float Height;
    /// As a share of its height.
    float Width;
    /// Degrees, for those farthest out.
    float Lean;
    // Distance from the centre, in units, at which the outermost spires stand.
    float Spread;
    /// Where the tip begins, as a share of the height, and how wide it is there.
    float Shoulder;
    float ShoulderWidth;
    Tones Colors;
};

constexpr Growth Toxic{.Count = 6,
                       .Sides = 6,
                       .Height = 5.8f,
                       .Width = 0.25f,
                       .Lean = 23,
                       .Spread = 1.5f,
                       .Shoulder = 0.74f,
                       .ShoulderWidth = 1.04f,
                       .Colors = {Color::Hex(0x067A30), Color::Hex(0x1CFF4F), Color::Hex(0xC4FFD2)}};
constexpr Growth Blue{.Count = 8,
                      .Sides = 6,
                      .Height = 6,
                      .Width = 0.16f,
                      .Lean = 13,
                      .Spread = 1.5f,
                      .Shoulder = 0.86f,
                      .ShoulderWidth = 0.95f,
                      .Colors = {Color::Hex(0x1A4CC0), Color::Hex(0x3CC8FF), Color::Hex(0xFFFFFF)}};

// Lays out two vertices per side, foot at side * 2 and shoulder at side * 2 + 1, and a single tip
// at the end. The foot is sunk 0.4 below the ground so that a leaning spire shows no gap; the
// underside stays open.
MeshData Spire(const Growth& growth, float height, float width) {
    const auto sides = static_cast<std::uint32_t>(growth.Sides);
    MeshData spire;
    for (std::uint32_t side = 0; side < sides; ++side) {
        const float angle = glm::radians(360.0f * static_cast<float>(side) / static_cast<float>(sides));
        const Vector3 out = Vector3(std::cos(angle), 0, std::sin(angle)) * (width / 2);
        // Every other edge ends a little lower, so the cut around the tip is uneven.
        const float shoulder = height * growth.Shoulder * (side % 2 ? 1 : 0.92f);
        spire.Vertices.push_back({out - Vector3(0, 0.4f, 0), {}, {}, growth.Colors.Foot.Packed()});
        spire.Vertices.push_back(
            {out * growth.ShoulderWidth + Vector3(0, shoulder, 0), {}, {}, growth.Colors.Waist.Packed()});
        const std::uint32_t foot = side * 2;
        // Wraps around to the first side: with 6 sides, side 5 gives 6 % 6 * 2 = 0.
        const std::uint32_t next = (side + 1) % sides * 2;
        spire.Indices.insert(spire.Indices.end(), {foot, foot + 1, next + 1, foot, next + 1, next});
        // Index sides * 2 is the tip, which is added only after the loop; anything pushed in
        // between would take its place. The corners run so that faces point outward, as in the two
        // triangles above.
        spire.Indices.insert(spire.Indices.end(), {foot + 1, sides * 2, next + 1});
    }
    // The tip stands off the axis by a fifth of the width, which makes the point lopsided.
    spire.Vertices.push_back({{width * 0.2f, height, 0}, {}, {}, growth.Colors.Tip.Packed()});
    return spire;
}

// Scales the three low bytes of a packed colour and keeps the top one. The share must lie between
// 0 and 1, since a larger one could push a byte past 255 and into its neighbour. Half of
// 0xFF204060 is 0xFF102030.
std::uint32_t Dimmed(std::uint32_t color, float share) {
    std::uint32_t dim = color & 0xFF000000;
    for (const int shift : {0, 8, 16}) {
        dim |= static_cast<std::uint32_t>(static_cast<float>(color >> shift & 0xFF) * share) << shift;
    }
    return dim;
}

/// Each face has a depth of its own, and through some of them shines what glows inside.
void Cut(MeshData& cluster, RandomStream& chance) {
    constexpr double Shining = 0.22;
    // Works in place on the corners of each triangle. A corner shared by two faces would be dimmed
    // twice and keep the finish of the later one, which is why the callers run Facet first.
    for (std::size_t face = 0; face < cluster.Indices.size(); face += 3) {
        const bool shines = chance.Fraction() < Shining;
        // Drawn for shining faces too, although they ignore it, so that each face takes two
        // numbers from the stream.
        const auto depth = static_cast<float>(0.5 * chance.Fraction());
        for (std::size_t corner = face; corner < face + 3; ++corner) {
            MeshVertex& vertex = cluster.Vertices[cluster.Indices[corner]];
            vertex.Color = Dimmed(vertex.Color, shines ? 0.95f : 1 - depth);
            vertex.Finish = shines ? ModelFinish::Glow : ModelFinish::Crystal;
        }
    }
    Polish(cluster);
}

// Any kind other than Blue gets the Toxic growth, so a new kind needs its own case here. The
// reference points to a constant and stays valid.
const Growth& GrowthOf(CrystalKind kind) {
    return kind == CrystalKind::Blue ? Blue : Toxic;
}

}  // namespace

MeshData CrystalCluster(CrystalKind kind, int shape) {
    const Growth& growth = GrowthOf(kind);
    // The kind plays no part in the seed: both kinds read the same sequence for a given shape and
    // differ through their Growth. CrystalSpike adds another offset, so its streams start from
    // different seeds.
    RandomStream chance(static_cast<std::uint32_t>(shape) * 7919 + 31);
    const auto between = [&](float low, float high) {
        return low + (high - low) * static_cast<float>(chance.Fraction());
    };
    MeshData cluster;
    // For shapes 0 to 2 this gives 6, 5 or 4 toxic spires and 8, 7 or 6 blue ones.
    const int count = growth.Count - shape;
    for (int i = 0; i < count; ++i) {
        // The tallest stands in the middle.
        const float out = i == 0 ? 0 : between(0.45f, 1);
        const float way = 360.0f * static_cast<float>(i) / static_cast<float>(count) + between(-18, 18);
        // Spires farther out are shorter. At best an outer one reaches 0.85 * (1.15 - 0.4 * 0.45),
        // about 0.82 of the full height, so the middle one stays the tallest.
        const float height = growth.Height * (i == 0 ? 1 : between(0.4f, 0.85f) * (1.15f - 0.4f * out));
        // Width shrinks more slowly than height: at half the height a spire keeps 0.725 of the
        // full width.
        const float width = growth.Width * growth.Height * (0.45f + 0.55f * height / growth.Height);
        // The 0.12 gives even the middle spire a slight lean, about 2 to 3 degrees for the toxic
        // kind.
        const float lean = growth.Lean * (out + 0.12f) * between(0.7f, 1.15f);
        // Applied from right to left: the spire spins about its own axis, then leans toward +z,
        // then turns to its direction. The foot below uses the same direction, so spires lean away
        // from the centre.
        const Quaternion turn = Rotation({0, way, 0}) * Rotation({lean, 0, 0}) * Rotation({0, between(0, 90), 0});
        const Vector3 foot = Rotation({0, way, 0}) * Vector3(0, 0, out * growth.Spread);
        cluster.Append(Spire(growth, height, width), Pose(foot, turn));
    }
    cluster.Facet();
    Cut(cluster, chance);
    return cluster;
}

MeshData CrystalSpike(CrystalKind kind, int number, float height, float width) {
    RandomStream chance(static_cast<std::uint32_t>(number) * 7919 + 47);
    MeshData spike = Spire(GrowthOf(kind), height, width);
    spike.Facet();
    Cut(spike, chance);
    return spike;
}

MeshData CrystalBed(int shape) {
    MeshData bed;
    for (int stone = 0; stone < 4; ++stone) {
        // Numbers the stones on across shapes, 0 to 3 for shape 0 and 4 to 7 for shape 1, so that
        // each shape has different rocks.
        const auto number = static_cast<std::uint32_t>(stone + shape * 4);
        MeshData rock = Shaded(MeshData::Sphere(5, 3), Color::Hex(0x1F2421), Color::Hex(0x59635A));
        Roughen(rock, number + 1, 0.5f);
        // Steps of 97 degrees spread four stones roughly by quarters, at 0, 97, 194 and 291 for
        // shape 0, and begin elsewhere for the next: 4 * 97 % 360 = 28.
        const float way = static_cast<float>(number * 97 % 360);
        const float size = 0.9f + 0.25f * static_cast<float>(number % 4);
        const Vector3 at = Rotation({0, way, 0}) * Vector3(0, 0, 1.5f + 0.3f * static_cast<float>(number % 3));
        bed.Append(rock, Pose(at, Rotation({0, way * 2, 0}), {1.5f * size, 0.9f * size, size}));
    }
    bed.Facet();
    return bed;
}

}  // namespace Ordovan::Content
