/*
 * Joins, reshapes and stores triangle meshes. MeshData is worked on in place: Append copies
 * another mesh in, and Facet splits shared vertices before it has RecalculateNormals work out the
 * flat normals. Mesh then takes the finished data through Upload, which also renews the bounds and
 * the revision.
 */
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Engine {

namespace {

std::uint32_t Multiply(std::uint32_t a, std::uint32_t b) {
    constexpr std::uint32_t White = 0xFFFFFFFF;
    if (a == White) {
        return b;
    }
    std::uint32_t product = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        // Each channel is multiplied as a share of 255, rounded to the nearest: 200 and 100 give
        // 20127 / 255 = 78.
        const std::uint32_t channel = ((a >> shift & 255) * (b >> shift & 255) + 127) / 255;
        product |= channel << shift;
    }
    return product;
}

}  // namespace

// `other` must not be this mesh, since adding vertices would move those that the loop is reading.
MeshData& MeshData::Append(const MeshData& other, const Matrix4& pose, const Color& tint) {
    const auto base = static_cast<std::uint32_t>(Vertices.size());
    const std::uint32_t packedTint = tint.Packed();
    // The inverse transpose keeps normals at right angles to their surface when the pose scales
    // unevenly. A pose that flattens an axis to 0 has no inverse.
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(pose)));
    for (const MeshVertex& vertex : other.Vertices) {
        MeshVertex& added = Vertices.emplace_back(vertex);
        added.Position = pose * Vector4(vertex.Position, 1);
        added.Normal = glm::normalize(turn * vertex.Normal);
        added.Color = Multiply(vertex.Color, packedTint);
    }
    // A mirroring pose turns the faces round.
    const bool mirrored = glm::determinant(glm::mat3(pose)) < 0;
    for (std::size_t i = 0; i + 2 < other.Indices.size(); i += 3) {
        Indices.push_back(base + other.Indices[i]);
        Indices.push_back(base + other.Indices[mirrored ? i + 2 : i + 1]);
        Indices.push_back(base + other.Indices[mirrored ? i + 1 : i + 2]);
    }
    return *this;
}

void MeshData::RecalculateNormals() {
    // Only triangles that share a vertex by index are smoothed together; vertices that merely lie
    // in the same place keep separate normals.
    for (MeshVertex& vertex : Vertices) {
        vertex.Normal = Vector3(0);
    }
    for (std::size_t i = 0; i + 2 < Indices.size(); i += 3) {
        MeshVertex& a = Vertices[Indices[i]];
        MeshVertex& b = Vertices[Indices[i + 1]];
        MeshVertex& c = Vertices[Indices[i + 2]];
        // Its length is the triangle's area, so that large ones weigh more.
        const Vector3 normal = glm::cross(b.Position - a.Position, c.Position - a.Position);
        a.Normal += normal;
        b.Normal += normal;
        c.Normal += normal;
    }
    for (MeshVertex& vertex : Vertices) {
        const float length = glm::length(vertex.Normal);
        // A vertex without triangles, or whose triangles cancel out, points up instead of dividing
        // by 0.
        vertex.Normal = length > 0 ? vertex.Normal / length : Vector3(0, 1, 0);
    }
}

void MeshData::Facet() {
    std::vector<MeshVertex> corners;
    corners.reserve(Indices.size());
    for (std::uint32_t& index : Indices) {
        corners.push_back(Vertices[index]);
        // The old index has been read by now, so it can be replaced in place. A quad of 4 vertices
        // and 6 indices ends up with 6 vertices, numbered 0 to 5.
        index = static_cast<std::uint32_t>(corners.size()) - 1;
    }
    Vertices = std::move(corners);
    RecalculateNormals();
}

Mesh::Mesh(std::string name, MeshData data) : name_(std::move(name)) {
    Upload(std::move(data));
}

void Mesh::Upload(MeshData data) {
    data_ = std::move(data);
    // Grow only widens, so the old shape's bounds must go first.
    bounds_ = {};
    for (const MeshVertex& vertex : data_.Vertices) {
        bounds_.Grow(vertex.Position);
    }
    ++revision_;
}

}  // namespace Ordovan::Engine
