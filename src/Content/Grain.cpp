#include "Content/Grain.h"

#include <array>

#include "Base/PerlinNoise.h"
#include "Base/RandomStream.h"
#include "Engine/Geometry.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr int Texels = 512;
/// How much of the world the picture covers.
constexpr float Extent = 4;
/// What the renderer makes of white.
constexpr float Brightest = 4.6f;

struct Plate {
    Vector2 Low;
    Vector2 High;
};

/// They fill the picture. The first is the largest: cloth is cut from it.
constexpr std::array Plates{Plate{{0, 0}, {2, 2}},          Plate{{2, 0}, {3.2f, 1.1f}},
                            Plate{{3.2f, 0}, {4, 1.9f}},    Plate{{2, 1.1f}, {3.2f, 2}},
                            Plate{{3.2f, 1.9f}, {4, 3.1f}}, Plate{{0, 2}, {1.3f, 2.9f}},
                            Plate{{1.3f, 2}, {3.2f, 2.7f}}, Plate{{0, 2.9f}, {1.3f, 4}},
                            Plate{{1.3f, 2.7f}, {3.2f, 4}}, Plate{{3.2f, 3.1f}, {4, 4}}};

/// Bolts as wide as a few texels: worn edges take their light from the middle of one.
struct Bolt {
    Vector2 At;
    float Light;
};
constexpr std::array Bolts{Bolt{{0.25f, 0.25f}, 1}, Bolt{{2.25f, 0.25f}, 1.15f}, Bolt{{3.45f, 0.25f}, 1.35f},
                           Bolt{{2.25f, 1.75f}, 1.65f}};
constexpr float BoltRadius = 0.035f;

/// Long thin lines, here and there.
float Scratches(const Vector2& at) {
    const float line = std::abs(PerlinNoise(at.x * 1.1f + 40, at.y * 9 + at.x * 3) - 0.5f);
    return line < 0.03f ? Smooth(0.03f, 0, line) * Smooth(0.52f, 0.62f, PerlinNoise(at.x * 2 + 9, at.y * 2 + 70)) : 0;
}

/// Round heads in a row beside the edge of a plate: lit, each in a little shadow.
float Rivets(float fromEdge, float along) {
    constexpr float Row = 0.1f;
    constexpr float Step = 0.3f;
    const float distance = glm::length(Vector2(fromEdge - Row, std::fmod(along, Step) - Step / 2));
    return distance < 0.018f ? 1.3f : 1 - 0.3f * Smooth(0.034f, 0.02f, distance);
}

/// How much light the surface throws back at `at`, as a share of what its paint would.
float LightAt(const Vector2& at) {
    for (const Bolt& bolt : Bolts) {
        if (glm::distance(at, bolt.At) < BoltRadius) {
            return bolt.Light;
        }
    }
    std::size_t number = 0;
    while (glm::any(glm::lessThan(at, Plates[number].Low)) ||
           glm::any(glm::greaterThanEqual(at, Plates[number].High))) {
        ++number;
    }
    const auto& [low, high] = Plates[number];
    const Vector2 fromEdge = glm::min(at - low, high - at);
    const float edge = std::min(fromEdge.x, fromEdge.y);
    const float tone = 1 + 0.07f * static_cast<float>(static_cast<int>(number * 5 % 7) - 3) / 3;
    const float dirt = 0.5f * PerlinNoise(at.x * 2.3f, at.y * 2.3f) + 0.3f * PerlinNoise(at.x * 7, at.y * 7 + 20) +
                       0.2f * PerlinNoise(at.x * 23, at.y * 23 + 50);
    float light = tone * (1 + 0.4f * (dirt - 0.5f));
    // Dirt gathers along the seams and runs down from them.
    light *= 1 - 0.2f * Smooth(0.3f, 0, edge) * Smooth(0.35f, 0.6f, dirt);
    const float run = PerlinNoise(at.x * 9 + 5, 0.5f) * Smooth(0.9f, 0, high.y - at.y);
    light *= 1 - 0.22f * Smooth(0.35f, 0.75f, run);
    light += 0.22f * Scratches(at);
    if (number % 2 == 1) {
        light *= Rivets(edge, fromEdge.x < fromEdge.y ? at.y : at.x);
    }
    // A lit rim beside the dark gap.
    light *= 1 + 0.3f * Smooth(0.055f, 0.045f, edge) * Smooth(0.02f, 0.03f, edge);
    return glm::mix(0.58f, light, Smooth(0.012f, 0.03f, edge));
}

/// How much of the picture lies on one unit of the shape.
float ScaleOf(const MeshData& shape, const Vector3& size, Grain grain) {
    if (grain != Grain::Cloth) {
        return grain == Grain::Panels ? 0.4f : 0.65f;
    }
    // However large it is, it stays within its plate.
    constexpr float Room = 0.85f;
    float reach = 0;
    for (const MeshVertex& vertex : shape.Vertices) {
        const Vector3 at = glm::abs(vertex.Position * size);
        reach = std::max({reach, at.x, at.y, at.z});
    }
    return std::min(1.0f, Room / reach);
}

/// Which part of the picture a face shows.
struct Cut {
    float Scale;
    Vector2 Shift;
};

/// As large as the first plate allows, but for its seams.
Cut CutFrom(const std::array<Vector2, 3>& face, RandomStream& chance) {
    constexpr float Seam = 0.15f;
    constexpr float Finest = 0.6f;
    const Vector2 low = glm::min(face[0], glm::min(face[1], face[2]));
    const Vector2 span = glm::max(face[0], glm::max(face[1], face[2])) - low;
    const Vector2 room = Plates[0].High - 2 * Seam;
    const float scale = std::min(Finest, room.x / std::max(span.x, span.y));
    const auto x = static_cast<float>(chance.Fraction());
    const auto y = static_cast<float>(chance.Fraction());
    return {scale, Seam + Vector2(x, y) * (room - span * scale) - low * scale};
}

std::vector<std::uint8_t> Draw() {
    std::vector<std::uint8_t> pixels;
    pixels.reserve(static_cast<std::size_t>(Texels) * Texels * 4);
    for (int i = 0; i < Texels * Texels; ++i) {
        const Vector2 at = (Vector2(i % Texels, i / Texels) + 0.5f) * (Extent / Texels);
        const float light = std::clamp(LightAt(at) / Brightest, 0.0f, 1.0f);
        const auto grey = static_cast<std::uint8_t>(std::lround(255 * std::pow(light, 1 / 2.2f)));
        pixels.insert(pixels.end(), {grey, grey, grey, 255});
    }
    return pixels;
}

}  // namespace

Texture& GrainPicture() {
    static auto& picture = *new Texture("Grain",
                                        {.Width = Texels,
                                         .Height = Texels,
                                         .Filter = TextureFilter::Trilinear,
                                         .Mipmaps = true,
                                         .Repeat = true,
                                         .Anisotropy = 4},
                                        Draw());
    return picture;
}

void Engrain(MeshData& shape, const Vector3& size, Grain grain, std::uint32_t seed, bool hasCutEdges) {
    RandomStream chance(seed * 2654435761u | 1);
    // Cut edges still have the normals they were made with.
    std::vector<bool> isEdge;
    for (const std::uint32_t index : shape.Indices) {
        const Vector3 way = glm::abs(shape.Vertices[index].Normal);
        isEdge.push_back(std::max({way.x, way.y, way.z}) < 0.9f);
    }
    shape.Facet();
    const auto x = static_cast<float>(chance.Fraction());
    const auto y = static_cast<float>(chance.Fraction());
    const Cut whole{ScaleOf(shape, size, grain), grain == Grain::Cloth ? Vector2(1) : Vector2(x, y) * Extent};
    for (std::size_t i = 0; i < shape.Vertices.size(); i += 3) {
        if (hasCutEdges && isEdge[i]) {
            const Bolt& worn = Bolts[i / 6 * 7 % 3 + 1];
            for (std::size_t corner = i; corner < i + 3; ++corner) {
                shape.Vertices[corner].Uv = (grain == Grain::Cloth ? Bolts[0] : worn).At / Extent;
            }
            continue;
        }
        const Vector3 way = glm::abs(shape.Vertices[i].Normal * (1.0f / size));
        std::array<Vector2, 3> flat;
        for (std::size_t corner = 0; corner < 3; ++corner) {
            const Vector3 at = shape.Vertices[i + corner].Position * size;
            flat[corner] = way.y >= std::max(way.x, way.z) ? Vector2(at.x, at.z)
                           : way.x > way.z                 ? Vector2(at.z, at.y)
                                                           : Vector2(at.x, at.y);
        }
        const Cut cut = grain == Grain::Stone ? CutFrom(flat, chance) : whole;
        for (std::size_t corner = 0; corner < 3; ++corner) {
            shape.Vertices[i + corner].Uv = (flat[corner] * cut.Scale + cut.Shift) / Extent;
        }
    }
}

void Polish(MeshData& mesh) {
    for (MeshVertex& vertex : mesh.Vertices) {
        vertex.Uv = Bolts[0].At / Extent;
    }
}

}  // namespace Ordovan::Content
