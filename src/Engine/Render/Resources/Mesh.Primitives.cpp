/*
 * Builds the basic shapes as vertices and indices, and keeps one shared Mesh of each. Round shapes
 * describe their outline as a profile, partly through AppendArc, and AppendLathe turns it around
 * the y axis. Flat and beveled ones are put together from rectangles by AppendFace. Both helpers
 * add to what the mesh already holds, so a shape can be made of several parts, and both wind
 * triangles so that the cross product of their first two edges points outward.
 */
#include "Engine/Render/Resources/Mesh.h"

#include <numbers>

namespace Ordovan::Engine {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
// Not zero, because the cosine of a quarter turn in floats comes out slightly off 0 and the poles
// of a sphere would be missed.
constexpr float OnAxis = 1e-4f;

struct ProfilePoint {
    /// Out from the axis, and up along it.
    Vector2 At;
    Vector2 Normal;
};

/// Turns a profile, given from top to bottom, around the y axis.
void AppendLathe(MeshData& mesh, const std::vector<ProfilePoint>& profile, int segments) {
    const auto base = static_cast<std::uint32_t>(mesh.Vertices.size());
    for (const ProfilePoint& point : profile) {
        // Runs from 1 at the first point to 0 at the last. The profile needs at least two points,
        // or this divides 0 by 0.
        const float v = 1 - static_cast<float>(&point - profile.data()) / static_cast<float>(profile.size() - 1);
        // One vertex more than there are segments: the last lies where the first does, but with u
        // = 1 instead of 0, so that a texture closes without running backwards across the last
        // strip. The seam is at -z.
        for (int segment = 0; segment <= segments; ++segment) {
            const float u = static_cast<float>(segment) / static_cast<float>(segments);
            const float x = std::sin(u * 2 * Pi);
            const float z = -std::cos(u * 2 * Pi);
            mesh.Vertices.push_back({{x * point.At.x, point.At.y, z * point.At.x},
                                     {x * point.Normal.x, point.Normal.y, z * point.Normal.x},
                                     {u, v}});
        }
    }
    const auto width = static_cast<std::uint32_t>(segments + 1);
    for (std::uint32_t ring = 0; ring + 1 < profile.size(); ++ring) {
        for (std::uint32_t segment = 0; segment + 1 < width; ++segment) {
            const std::uint32_t upper = base + ring * width + segment;
            const std::uint32_t lower = upper + width;
            // A ring on the axis is one point: half of its triangles would be empty.
            if (profile[ring].At.x > OnAxis) {
                mesh.Indices.insert(mesh.Indices.end(), {upper, upper + 1, lower + 1});
            }
            if (profile[ring + 1].At.x > OnAxis) {
                mesh.Indices.insert(mesh.Indices.end(), {upper, lower + 1, lower});
            }
        }
    }
}

/// A quarter circle of radius one half, from angle `from` to `to` above the equator, its center at `height`.
void AppendArc(std::vector<ProfilePoint>& profile, float from, float to, float height, int steps) {
    // Both ends are included, so 6 steps give 7 points; there must be at least one step.
    for (int step = 0; step <= steps; ++step) {
        const float angle = glm::mix(from, to, static_cast<float>(step) / static_cast<float>(steps));
        const Vector2 normal(std::cos(angle), std::sin(angle));
        profile.push_back({normal * 0.5f + Vector2(0, height), normal});
    }
}

// `right` and `up` reach from the center to the edges, so they are half the size. Their order
// decides the side that is seen: swapping them or negating one turns the face round. Neither may
// be zero, as the normal would then be undefined.
void AppendFace(MeshData& mesh, const Vector3& center, const Vector3& right, const Vector3& up) {
    const auto base = static_cast<std::uint32_t>(mesh.Vertices.size());
    const Vector3 normal = glm::normalize(glm::cross(up, right));
    mesh.Vertices.push_back({center - right - up, normal, {0, 0}});
    mesh.Vertices.push_back({center - right + up, normal, {0, 1}});
    mesh.Vertices.push_back({center + right + up, normal, {1, 1}});
    mesh.Vertices.push_back({center + right - up, normal, {1, 0}});
    mesh.Indices.insert(mesh.Indices.end(), {base, base + 1, base + 2, base, base + 2, base + 3});
}

}  // namespace

MeshData MeshData::Cube() {
    return BeveledCube(Vector3(1), 0);
}

MeshData MeshData::BeveledCube(const Vector3& size, float bevel) {
    MeshData mesh;
    const Vector3 half = size * 0.5f;
    // Where the flat faces end. The bevel must stay below half of the smallest side, or the faces
    // shrink to nothing or turn inside out.
    const Vector3 inner = half - bevel;
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-1.0f, 1.0f}) {
            Vector3 normal(0);
            normal[axis] = side;
            const Vector3 up = axis == 1 ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
            // Taking `right` as normal x up makes the normal that AppendFace works out equal to
            // this one, on all six sides.
            AppendFace(mesh, normal * half, glm::cross(normal, up) * inner, up * inner);
        }
    }
    if (bevel <= 0) {
        return mesh;
    }
    for (int axis = 0; axis < 3; ++axis) {
        const int next = (axis + 1) % 3;
        const int last = (axis + 2) % 3;
        for (const float a : {-1.0f, 1.0f}) {
            for (const float b : {-1.0f, 1.0f}) {
                Vector3 center(0);
                Vector3 along(0);
                Vector3 across(0);
                // The middle of the strip along one edge. With size 1 and bevel 0.2, half is 0.5
                // and inner 0.3: the center is at 0.4, 0.4 and the strip runs from 0.3, 0.5 to
                // 0.5, 0.3, right where the two faces end.
                center[next] = (half[next] - bevel / 2) * a;
                center[last] = (half[last] - bevel / 2) * b;
                along[axis] = inner[axis];
                across[next] = bevel / 2 * a;
                across[last] = -bevel / 2 * b;
                // The signs of a and b change which way the strip would face; negating `along`
                // turns it outward again.
                const bool outward = glm::dot(glm::cross(across, along), center) > 0;
                AppendFace(mesh, center, outward ? along : -along, across);
            }
        }
    }
    for (int corner = 0; corner < 8; ++corner) {
        // The three lowest bits choose the signs: corner 5 is 101 in binary, which gives x = 1, y
        // = -1, z = 1.
        const Vector3 sign(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        const auto base = static_cast<std::uint32_t>(mesh.Vertices.size());
        for (int axis = 0; axis < 3; ++axis) {
            Vector3 point = inner * sign;
            point[axis] = half[axis] * sign[axis];
            mesh.Vertices.push_back({point, sign / std::sqrt(3.0f), {0.5f, 0.5f}});
        }
        // One or three negative signs mirror the corner and reverse its winding, so two indices
        // are swapped to keep it facing outward.
        const bool mirrored = sign.x * sign.y * sign.z < 0;
        mesh.Indices.insert(mesh.Indices.end(), {base, mirrored ? base + 2 : base + 1, mirrored ? base + 1 : base + 2});
    }
    return mesh;
}

MeshData MeshData::Sphere(int segments, int rings) {
    MeshData mesh;
    std::vector<ProfilePoint> profile;
    AppendArc(profile, Pi / 2, -Pi / 2, 0, rings);
    AppendLathe(mesh, profile, segments);
    return mesh;
}

MeshData MeshData::Cylinder(int segments, float top) {
    MeshData mesh;
    const float upper = top * 0.5f;
    // At right angles to the wall, which leans in by 0.5 - upper over a height of 2. With top = 1
    // this is straight out; a cone tilts upward.
    const Vector2 outward = glm::normalize(Vector2(2, 0.5f - upper));
    AppendLathe(mesh, {{{upper, 1}, outward}, {{0.5f, -1}, outward}}, segments);
    // The caps have rings of their own, so that the rims stay sharp instead of sharing normals
    // with the wall. A cone has no upper cap.
    if (top > 0) {
        AppendLathe(mesh, {{{0, 1}, {0, 1}}, {{upper, 1}, {0, 1}}}, segments);
    }
    // From the rim to the axis, the reverse of the upper cap, so that it faces down.
    AppendLathe(mesh, {{{0.5f, -1}, {0, -1}}, {{0, -1}, {0, -1}}}, segments);
    return mesh;
}

MeshData MeshData::Capsule(int segments, int rings) {
    MeshData mesh;
    std::vector<ProfilePoint> profile;
    // Each half takes rings / 2 steps, so `rings` must be at least 2 and an odd one is rounded
    // down. Nothing is added for the straight wall: the lathe joins the end of this arc to the
    // start of the next.
    AppendArc(profile, Pi / 2, 0, 0.5f, rings / 2);
    AppendArc(profile, 0, -Pi / 2, -0.5f, rings / 2);
    AppendLathe(mesh, profile, segments);
    return mesh;
}

MeshData MeshData::Quad() {
    MeshData mesh;
    AppendFace(mesh, Vector3(0), {0.5f, 0, 0}, {0, 0.5f, 0});
    return mesh;
}

MeshData MeshData::Plane() {
    MeshData mesh;
    AppendFace(mesh, Vector3(0), {5, 0, 0}, {0, 0, 5});
    return mesh;
}

// Never destroyed: they may be drawn until the very end.
Mesh& Mesh::Cube() {
    static auto& mesh = *new Mesh("Cube", MeshData::Cube());
    return mesh;
}

Mesh& Mesh::Sphere() {
    static auto& mesh = *new Mesh("Sphere", MeshData::Sphere());
    return mesh;
}

Mesh& Mesh::Cylinder() {
    static auto& mesh = *new Mesh("Cylinder", MeshData::Cylinder());
    return mesh;
}

Mesh& Mesh::Capsule() {
    static auto& mesh = *new Mesh("Capsule", MeshData::Capsule());
    return mesh;
}

Mesh& Mesh::Quad() {
    static auto& mesh = *new Mesh("Quad", MeshData::Quad());
    return mesh;
}

Mesh& Mesh::Plane() {
    static auto& mesh = *new Mesh("Plane", MeshData::Plane());
    return mesh;
}

}  // namespace Ordovan::Engine
