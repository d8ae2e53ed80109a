/*
 * Builds trees, bushes, cacti and tufts as coloured meshes, out of stretched cylinders, balls and
 * capsules or out of flat triangles. A seed, where there is one, starts a RandomStream that varies
 * angles, sizes and places; a different number is added to it for each kind of plant, so that a
 * pine and an oak of one seed don't start the same stream. Plants of solid pieces are faceted
 * once, after the last piece is in. Scrub, Flowers and Grass write their corners and indices by
 * hand and skip that step. One draw more or less from the stream changes what comes after it.
 */
#include "Content/Landscape/Trees.h"

#include "Base/RandomStream.h"
#include "Content/Shaping.h"
#include "Engine/Geometry.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Bark = Color::Hex(0x6B4F38);

/// A tapering stick from one point to another.
void AddBranch(MeshData& tree, const Vector3& from, const Vector3& to, float width, float top, const Color& bark) {
    const Vector3 way = to - from;
    const float length = glm::length(way);
    // Yaw is the heading over the ground and lean the angle away from upright; the stick is tipped
    // first and turned afterwards. A way of (1, 0, 0) gives a yaw of 90 and a lean of 90.
    const float yaw = glm::degrees(std::atan2(way.x, way.z));
    // Rounding can push the quotient just past 1 for an upright stick, and acos would answer with
    // NaN. The two ends must differ, because the length is a divisor.
    const float lean = glm::degrees(std::acos(std::clamp(way.y / length, -1.0f, 1.0f)));
    // Nobody counts the sides of a thin one.
    tree.Append(MeshData::Cylinder(width > 0.32f ? 5 : 3, top),
                Pose((from + to) * 0.5f, Rotation({lean, yaw, 0}), {width, length / 2, width}), bark);
}

}  // namespace

MeshData Pine(std::uint32_t seed, const Leaves& needles) {
    RandomStream chance(seed + 1);
    MeshData tree;
    tree.Append(MeshData::Cylinder(6, 0.6f), Pose({0, 0.7f, 0}, Rotation({}), {0.42f, 0.7f, 0.42f}), Bark);
    // Four cones overlap like tiles: their middles are 1.05 apart, but each reaches 0.95 up and
    // down. The widths run 3.1, 2.29, 1.70 and 1.26, and the lowest cone starts at about 1.25,
    // just below the trunk's top at 1.4.
    float width = 3.1f;
    float height = 1.3f;
    for (int layer = 0; layer < 4; ++layer) {
        MeshData cone = Shaded(MeshData::Cylinder(8, 0), needles.Low, needles.High);
        const auto turn = static_cast<float>(chance.Fraction() * 90);
        // The layers tip by 1.5 degrees to one side and the other in turn, so that the cones don't
        // sit in a perfect stack.
        tree.Append(cone,
                    Pose({0, height + 0.9f, 0}, Rotation({3 * (layer % 2 - 0.5f), turn, 0}), {width, 0.95f, width}));
        width *= 0.74f;
        height += 1.05f;
    }
    tree.Facet();
    return tree;
}

MeshData Oak(std::uint32_t seed, const Leaves& leaves) {
    RandomStream chance(seed + 7);
    MeshData tree;
    tree.Append(MeshData::Cylinder(6, 0.55f), Pose({0, 1.1f, 0}, Rotation({0, 0, 3}), {0.6f, 1.1f, 0.6f}), Bark);
    for (int crown = 0; crown < 4; ++crown) {
        MeshData ball = Shaded(MeshData::Sphere(7, 5), leaves.Low, leaves.High);
        // The factor 5 leaves room for the crowns 0 to 3: seed 2 roughens with 10 to 13, seed 3
        // with 15 to 18, and neighbouring seeds share no ball.
        Roughen(ball, seed * 5 + crown, 0.5f);
        // Radians, about a third of a turn from ball to ball. The first ball is the large one in
        // the middle, where the angle only turns it; it takes one draw, the others three.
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

MeshData Birch(std::uint32_t seed) {
    RandomStream chance(seed + 31);
    MeshData tree;
    // Also used for the crown below, so that the leaves stay above the tip of a leaning stem.
    const float lean = static_cast<float>(chance.Fraction()) * 0.5f - 0.25f;
    AddBranch(tree, {0, 0, 0}, {lean, 3.6f, 0}, 0.34f, 0.6f, Color::Hex(0xD9D4C6));
    for (int crown = 0; crown < 4; ++crown) {
        MeshData ball = Shaded(MeshData::Sphere(7, 5), Color::Hex(0x62803A), Color::Hex(0x94A556));
        Roughen(ball, seed * 7 + crown, 0.45f);
        const auto up = static_cast<float>(crown);
        const float angle = up * 2.4f + static_cast<float>(chance.Fraction());
        // From 2.1 at the bottom down to 1.2 at the top, while the middles climb from 2.7 to 5.85,
        // which makes the crown slender.
        const float size = 2.1f - 0.3f * up;
        tree.Append(ball, Pose({lean + std::cos(angle) * 0.4f, 2.7f + up * 1.05f, std::sin(angle) * 0.4f},
                               Rotation({0, angle * 50, 0}), {size, size * 1.05f, size}));
    }
    tree.Facet();
    return tree;
}

MeshData Palm(std::uint32_t seed) {
    RandomStream chance(seed + 53);
    MeshData tree;
    Vector3 top(0);
    const float lean = 0.35f + static_cast<float>(chance.Fraction()) * 0.3f;
    for (int joint = 0; joint < 4; ++joint) {
        // The step aside grows with every joint, from 0 to 1.5 times the lean, so the trunk starts
        // upright and then bends. Its top ends up 3 times the lean to the side and 5 units high.
        const Vector3 next = top + Vector3(lean * static_cast<float>(joint) * 0.5f, 1.25f, 0);
        AddBranch(tree, top, next, 0.42f - 0.04f * static_cast<float>(joint), 0.8f, Color::Hex(0x9A7B52));
        top = next;
    }
    for (int frond = 0; frond < 8; ++frond) {
        // Degrees here, not radians, as it goes straight into Rotation. Eight steps of 45 close
        // the circle, and the shift of up to 20 is too small for a frond to overtake the next one.
        const float angle = static_cast<float>(frond) * 45 + static_cast<float>(chance.Fraction()) * 20;
        MeshData leaf = Shaded(MeshData::Cylinder(4, 0), Color::Hex(0x4F7A34), Color::Hex(0x9DB352));
        // A frond is two flattened cones: this one rises 12 degrees above level, the next hangs 28
        // below it. The right-hand pose lays the leaf out along z, then the left-hand one turns it
        // around the top of the trunk.
        tree.Append(leaf, Pose(top, Rotation({0, angle, 0})) *
                              Pose({0, 0.05f, 0.75f}, Rotation({78, 0, 0}), {0.85f, 0.85f, 0.12f}));
        tree.Append(leaf, Pose(top, Rotation({0, angle, 0})) *
                              Pose({0, -0.25f, 1.85f}, Rotation({118, 0, 0}), {0.62f, 0.75f, 0.1f}));
    }
    tree.Facet();
    return tree;
}

MeshData Cactus(std::uint32_t seed) {
    RandomStream chance(seed + 71);
    MeshData cactus;
    const auto limb = [&](const Vector3& at, const Vector3& angles, float width, float length) {
        const MeshData shape = Shaded(MeshData::Capsule(7, 4), Color::Hex(0x3F6A40), Color::Hex(0x7FA05A));
        cactus.Append(shape, Pose(at, Rotation(angles), {width, length / 2, width}));
    };
    const float tall = 3.4f + static_cast<float>(chance.Fraction());
    // The stem starts 0.2 below the ground: with a height of 3.8 its middle is at 1.7, and it
    // reaches from -0.2 to 3.6.
    limb({0, tall / 2 - 0.2f, 0}, {}, 0.72f, tall);
    // One arm for even seeds, two for odd ones, the second on the opposite side.
    for (int arm = 0; arm < 1 + static_cast<int>(seed % 2); ++arm) {
        const float side = arm == 0 ? 1.0f : -1.0f;
        const float up = 1.3f + static_cast<float>(chance.Fraction()) * 0.8f;
        // The level piece starts inside the stem and the upright one overlaps its outer end, so no
        // gap shows at the elbow.
        limb({side * 0.65f, up, 0}, {0, 0, 90}, 0.44f, 1.1f);
        limb({side * 1.05f, up + 0.65f, 0}, {}, 0.46f, 1.7f);
    }
    cactus.Facet();
    return cactus;
}

MeshData DeadTree(std::uint32_t seed, const Color& bark) {
    RandomStream chance(seed + 97);
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    MeshData tree;
    const Vector3 knee(between(-0.25f, 0.25f), between(0.7f, 1.1f), between(-0.25f, 0.25f));
    // The factor -1.3 bends the upper trunk back across the middle. A knee at (0.2, 1, 0) with 0.5
    // added puts the fork at (-0.26, 2.9, 0).
    const Vector3 fork = Vector3(-1.3f, 2.4f, -1.3f) * knee + Vector3(0, between(0.3f, 0.7f), 0);
    AddBranch(tree, {0, -0.1f, 0}, knee, 0.72f, 0.62f, Mix(bark, Color{0, 0, 0}, 0.15f));
    // Starts a little below the knee, so that the two pieces of trunk run into each other where
    // they bend.
    AddBranch(tree, knee - Vector3(0, 0.06f, 0), fork, 0.45f, 0.6f, bark);
    for (int branch = 0; branch < 4; ++branch) {
        const float angle = static_cast<float>(branch) * 1.6f + between(-0.5f, 0.5f);
        const Vector3 out(std::cos(angle), 0, std::sin(angle));
        // Some leave the trunk below its top, and each is a little shorter than the one before.
        const Vector3 foot = glm::mix(fork, knee, branch % 2 ? between(0.2f, 0.55f) : 0.04f);
        const float length = 1.25f - 0.17f * static_cast<float>(branch);
        const Vector3 elbow = foot + (out * between(0.6f, 1) + Vector3(0, between(0.5f, 1.3f), 0)) * length;
        AddBranch(tree, foot, elbow, 0.26f, 0.5f, bark);
        // The outward share may be slightly negative, so a tip can bend back towards the trunk,
        // but it still rises.
        AddBranch(tree, elbow, elbow + (out * between(-0.2f, 0.8f) + Vector3(0, between(0.6f, 1.2f), 0)) * length,
                  0.13f, 0.1f, bark);
    }
    tree.Facet();
    return tree;
}

MeshData Bush(std::uint32_t seed, const Leaves& leaves) {
    RandomStream chance(seed + 113);
    MeshData bush;
    for (int part = 0; part < 3; ++part) {
        MeshData ball = Shaded(MeshData::Sphere(6, 4), leaves.Low, leaves.High);
        Roughen(ball, seed * 3 + part, 0.6f);
        const float angle = static_cast<float>(part) * 2.1f + static_cast<float>(chance.Fraction());
        const float size = 1.3f - 0.22f * static_cast<float>(part);
        const float out = part == 0 ? 0 : 0.6f;
        // A ball is 0.8 of its size high and its middle is at 0.3, so before roughening it sinks a
        // tenth of its size into the ground and shows no gap there.
        bush.Append(ball, Pose({std::cos(angle) * out, size * 0.3f, std::sin(angle) * out},
                               Rotation({0, angle * 60, 0}), {size, size * 0.8f, size}));
    }
    bush.Facet();
    return bush;
}

MeshData Scrub(std::uint32_t seed, const Leaves& leaves) {
    constexpr int Twigs = 34;
    RandomStream chance(seed + 131);
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    MeshData scrub;
    for (int twig = 0; twig < Twigs; ++twig) {
        // The outer ones lie almost on the ground.
        const float share = static_cast<float>(twig) / Twigs;
        // The root spreads the twigs evenly instead of crowding them in the middle: halfway
        // through, the tilt is already 55 degrees and not 39. Steps of 137.5 degrees keep twigs
        // from lining up.
        const Matrix4 pose = Pose({0, 0, 0}, Rotation({78 * std::sqrt(share), 137.5f * static_cast<float>(twig), 0}));
        const float length = between(0.75f, 1.05f) * (1 - 0.2f * share);
        const float wide = between(0.1f, 0.17f);
        // Must be read before the four corners are pushed, as the indices count from it. The
        // corners form a kite, widest at 0.45 of its length, cut into two triangles.
        const auto first = static_cast<std::uint32_t>(scrub.Vertices.size());
        const auto add = [&](const Vector3& at, const Color& color) {
            scrub.Vertices.push_back({Vector3(pose * Vector4(at, 1)), {0, 1, 0}, {}, color.Packed()});
        };
        add({-wide, 0.45f * length, 0}, Mix(leaves.Low, leaves.High, 0.4f));
        add({0, length, 0}, leaves.High);
        add({wide, 0.45f * length, 0}, Mix(leaves.Low, leaves.High, 0.4f));
        add({0, 0, 0}, leaves.Low);
        scrub.Indices.insert(scrub.Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    return scrub;
}

MeshData Flowers(const Leaves& blades, const Color& petals) {
    MeshData tuft = Grass(blades, 0.7f);
    for (int blossom = 0; blossom < 4; ++blossom) {
        const float angle = static_cast<float>(blossom) * 1.7f;
        const Vector3 at(std::cos(angle) * 0.42f, 0.62f + 0.09f * static_cast<float>(blossom), std::sin(angle) * 0.42f);
        const auto put = [&](const Vector3& place, const Color& color) {
            // The index is the number of vertices so far, so it has to be pushed before its
            // vertex. Three calls make one triangle.
            tuft.Indices.push_back(static_cast<std::uint32_t>(tuft.Vertices.size()));
            tuft.Vertices.push_back({place, {0, 1, 0}, {}, color.Packed()});
        };
        const Vector3 foot(0.4f * at.x, 0, 0.4f * at.z);
        put(foot - Vector3(0.02f, 0, 0), blades.Low);
        put(at, blades.High);
        put(foot + Vector3(0.02f, 0, 0), blades.Low);
        // Petals around a heart, in a shallow cup.
        constexpr int Petals = 5;
        for (int petal = 0; petal < Petals; ++petal) {
            const auto edge = [&](float turn) {
                const float way = angle + (static_cast<float>(petal) + turn) * FullTurn / Petals;
                return at + Vector3(std::cos(way) * 0.17f, 0.05f, std::sin(way) * 0.17f);
            };
            put(at, Mix(petals, Color::Hex(0xC08A20), 0.7f));
            // A petal fills 0.8 of its fifth of the circle, about 58 of 72 degrees, and leaves a
            // gap. Going from the far edge to the near one turns its front upwards.
            put(edge(0.8f), petals);
            put(edge(0), petals);
        }
    }
    return tuft;
}

MeshData Grass(const Leaves& blades, float height) {
    constexpr int Blades = 9;
    // No two of them stand alike.
    constexpr float Leans[] = {10, 27, 18};
    // With three leans and four heights, a pair returns only after twelve blades, and there are
    // nine.
    constexpr float Heights[] = {1, 0.72f, 0.86f, 0.6f};
    MeshData tuft;
    for (int blade = 0; blade < Blades; ++blade) {
        const float angle = static_cast<float>(blade) * 137.5f;
        const float tall = height * Heights[blade % 4];
        const Matrix4 pose = Pose({0, 0, 0}, Rotation({Leans[blade % 3], angle, 0}));
        const float out = 0.08f + 0.025f * static_cast<float>(blade);
        // The blade moves out along z before it is leaned and turned, so it leans away from the
        // middle and its foot dips under the ground: blade 8, 0.28 out and leaning 18 degrees, by
        // about 0.09.
        const auto at = [&](float x, float y) { return Vector3(pose * Vector4(x, y, out, 1)); };
        const auto first = static_cast<std::uint32_t>(tuft.Vertices.size());
        tuft.Vertices.push_back({at(-0.075f, 0), {0, 1, 0}, {}, blades.Low.Packed()});
        tuft.Vertices.push_back({at(0, tall), {0, 1, 0}, {}, blades.High.Packed()});
        tuft.Vertices.push_back({at(0.075f, 0), {0, 1, 0}, {}, blades.Low.Packed()});
        tuft.Indices.insert(tuft.Indices.end(), {first, first + 1, first + 2});
    }
    return tuft;
}

}  // namespace Ordovan::Content
