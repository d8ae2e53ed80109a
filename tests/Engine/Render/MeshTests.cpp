/*
 * Checks the geometry of the built-in shapes and of meshes put together with Append. The winding
 * of a triangle gives its face normal, which is then compared with stored normals, positions or a
 * fixed axis.
 */
#include <gtest/gtest.h>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Engine {
namespace {

struct Shape {
    const char* Name;
    MeshData Data;
    Vector3 Size;
};

std::vector<Shape> Shapes() {
    return {{"cube", MeshData::Cube(), {1, 1, 1}},
            {"beveled cube", MeshData::BeveledCube({3, 1, 2}, 0.2f), {3, 1, 2}},
            {"sphere", MeshData::Sphere(), {1, 1, 1}},
            {"cylinder", MeshData::Cylinder(), {1, 2, 1}},
            {"cone", MeshData::Cylinder(20, 0), {1, 2, 1}},
            {"capsule", MeshData::Capsule(), {1, 2, 1}}};
}

// Here triangle is the position of its first index, so the third triangle is 6. The result isn't
// normalized; callers use only its signs.
Vector3 FaceNormal(const MeshData& mesh, std::size_t triangle) {
    const Vector3& a = mesh.Vertices[mesh.Indices[triangle]].Position;
    const Vector3& b = mesh.Vertices[mesh.Indices[triangle + 1]].Position;
    const Vector3& c = mesh.Vertices[mesh.Indices[triangle + 2]].Position;
    return glm::cross(b - a, c - a);
}

TEST(MeshTests, BuiltInShapesHaveTheirSizeAndLookOutward) {
    for (const Shape& shape : Shapes()) {
        const Mesh mesh(shape.Name, shape.Data);
        EXPECT_LT(glm::distance(mesh.LocalBounds().Size(), shape.Size), 0.02f) << shape.Name;
        for (std::size_t i = 0; i < shape.Data.Indices.size(); i += 3) {
            const Vector3 face = FaceNormal(shape.Data, i);
            const MeshVertex& corner = shape.Data.Vertices[shape.Data.Indices[i]];
            EXPECT_GT(glm::dot(face, corner.Normal), 0) << shape.Name << ", triangle " << i / 3;
            // A corner's position serves as the outward direction because the shapes are convex
            // and lie around the origin.
            EXPECT_GT(glm::dot(face, corner.Position), 0) << shape.Name << ", triangle " << i / 3;
        }
    }
}

TEST(MeshTests, QuadLooksBackAndPlaneLooksUp) {
    EXPECT_LT(FaceNormal(MeshData::Quad(), 0).z, 0);
    EXPECT_GT(FaceNormal(MeshData::Plane(), 0).y, 0);
}

TEST(MeshTests, MirroredPartsStillLookOutward) {
    MeshData mesh;
    // A scale of -1 along one axis reverses the winding, so Append has to turn the indices round
    // again.
    mesh.Append(MeshData::Cube(), Pose({0, 0, 0}, Rotation({0, 0, 0}), {-1, 1, 1}));
    EXPECT_GT(glm::dot(FaceNormal(mesh, 0), mesh.Vertices[mesh.Indices[0]].Position), 0);
}

TEST(MeshTests, PartsFollowEachOtherInTheirColours) {
    MeshData mesh;
    mesh.Append(MeshData::Quad());
    mesh.Append(MeshData::Cube(), Matrix4(1), Color::Hex(0xFF0000));
    EXPECT_EQ(mesh.Indices.size(), 6u + 36);
    // The cube came last, so back() is one of its vertices. Red sits in the lowest byte and alpha
    // in the highest.
    EXPECT_EQ(mesh.Vertices.back().Color, 0xFF0000FFu);
}

}  // namespace
}  // namespace Ordovan::Engine
