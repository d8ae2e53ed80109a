#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Math.h"
#include "Engine/Object.h"

namespace Ordovan::Engine {

/// What part of a model is covered with. Each vertex says it, so that a whole model is drawn at once.
enum class ModelFinish : std::uint8_t {
    /// Paint, wood, steel and stone, in the vertex's own colour.
    Solid,
    /// Takes MeshRenderer::SetPaint, darker where the vertex is.
    Team,
    /// Smooth; MeshRenderer::SetGlow lights it.
    Glass,
    /// Shines by itself, day and night.
    Glow,
    /// Smooth, and a little light comes from within.
    Crystal
};

struct MeshVertex {
    Vector3 Position{0};
    Vector3 Normal{0, 1, 0};
    Vector2 Uv{0};
    /// 0xAABBGGRR, see Color::Packed. Every material multiplies it in.
    std::uint32_t Color = 0xFFFFFFFF;
    ModelFinish Finish = ModelFinish::Solid;
    /// Which MeshRenderer::AddBone moves it, counted from 1; 0 is the renderer's own node.
    std::uint8_t Bone = 0;
    /// How it gleams, in 255ths: see Surface. With neither, as its material says.
    std::uint8_t Smoothness = 0;
    std::uint8_t Metallic = 0;
};

/// The triangles of a mesh while it is being built. Front faces are clockwise.
///
///     MeshData tree = MeshData::Cylinder(6);
///     tree.Append(MeshData::Sphere(8, 5), Pose({0, 2, 0}), Color::Hex(0x5F7A3A));
///     tree.Facet();
struct MeshData {
    std::vector<MeshVertex> Vertices;
    std::vector<std::uint32_t> Indices;

    /// Adds another mesh, moved by `pose`, with its colours multiplied by `tint`.
    MeshData& Append(const MeshData& other, const Matrix4& pose = Matrix4(1), const Color& tint = {});
    /// Smooth normals: each vertex gets the mean of its triangles.
    void RecalculateNormals();
    /// Flat, cut faces: each triangle gets vertices of its own.
    void Facet();

    /// 1 x 1 x 1 around the origin.
    static MeshData Cube();
    /// A cube with its edges cut off by `bevel`, so that they catch the light.
    static MeshData BeveledCube(const Vector3& size, float bevel);
    /// 1 across.
    static MeshData Sphere(int segments = 20, int rings = 12);
    /// 1 across and 2 tall, along y; `top` is the width of its upper end.
    static MeshData Cylinder(int segments = 20, float top = 1);
    /// 1 across and 2 tall, along y.
    static MeshData Capsule(int segments = 20, int rings = 12);
    /// 1 x 1 in x and y, seen from -z.
    static MeshData Quad();
    /// 10 x 10 in x and z, seen from above.
    static MeshData Plane();
};

/// A shape that renderers share.
///
///     auto rock = std::make_unique<Mesh>("Rock", std::move(data));
///     renderer.Shape = *rock;              // or Mesh::Cube()
class Mesh : public Object {
public:
    explicit Mesh(std::string name, MeshData data = {});

    /// Replaces the shape. What is drawn later shows the new one.
    void Upload(MeshData data);

    const std::string& Name() const { return name_; }
    const MeshData& Data() const { return data_; }
    const Bounds& LocalBounds() const { return bounds_; }
    /// Rises with every upload: how the drawing backend sees what to take over.
    std::uint32_t Revision() const { return revision_; }

    /// Built in, always there, shared by everybody.
    static Mesh& Cube();
    static Mesh& Sphere();
    static Mesh& Cylinder();
    static Mesh& Capsule();
    static Mesh& Quad();
    static Mesh& Plane();

private:
    std::string name_;
    MeshData data_;
    Bounds bounds_;
    std::uint32_t revision_ = 0;
};

}  // namespace Ordovan::Engine
