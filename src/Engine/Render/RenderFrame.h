#pragma once

// One finished order for the graphics card: what the renderer made of the scene after culling, sorting and batching.
// It is plain data, so that tests read from it what a player would see.

#include <array>
#include <cstdint>
#include <vector>

#include "Engine/Math.h"
#include "Engine/Render/DrawList.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Engine {

/// A pose without the last row.
struct PoseRows {
    explicit PoseRows(const Matrix4& pose) : Rows{Row(pose, 0), Row(pose, 1), Row(pose, 2)} {}
    static Vector4 Row(const Matrix4& pose, int row) {
        return {pose[0][row], pose[1][row], pose[2][row], pose[3][row]};
    }
    Matrix4 ToMatrix() const { return glm::transpose(Matrix4(Rows[0], Rows[1], Rows[2], Vector4(0, 0, 0, 1))); }

    std::array<Vector4, 3> Rows;
};

/// One copy of a mesh: where it is, and its own colours.
struct MeshInstance {
    /// A tint that says "as the material has it".
    static constexpr std::uint64_t FromMaterial = 0xBC00'BC00'BC00'BC00;

    explicit MeshInstance(const Matrix4& pose) : Pose(pose) {}

    PoseRows Pose;
    // In half floats.
    std::uint64_t Tint = FromMaterial;
    std::uint64_t Glow = 0;
    /// See Color::Packed.
    std::uint32_t Paint = 0xFFFFFFFF;
    /// Index in RenderFrame::Bones, as the card takes it; below 0 all of the mesh moves as one.
    float FirstBone = -1;
};

/// Many fixed copies that the card keeps until they change: see InstancedRenderer.
class InstanceSet : public Object {
public:
    void Upload(std::vector<MeshInstance> instances);
    const std::vector<MeshInstance>& Instances() const { return instances_; }
    std::uint32_t Revision() const { return revision_; }

private:
    std::vector<MeshInstance> instances_;
    std::uint32_t revision_ = 0;
};

/// Some of a frame's loose triangles.
struct LoosePart {
    std::uint32_t FirstIndex = 0;
    std::uint32_t IndexCount = 0;
};

/// One draw call.
struct DrawBatch {
    const Material* Surface = nullptr;
    /// None draws `Loose`, which is in the world already.
    const Mesh* Shape = nullptr;
    LoosePart Loose{};
    /// None takes the instances from the frame.
    const InstanceSet* Fixed = nullptr;
    std::uint32_t FirstInstance = 0;
    std::uint32_t InstanceCount = 1;
    bool ReceivesShadows = true;
};

/// A lamp without shadow. A point light shines to all sides: its cosines are below -1.
struct LampFacts {
    Vector3 Position{0};
    float Range = 10;
    /// Linear, with the intensity in it.
    Vector3 Radiance{1};
    Vector3 Direction{0, -1, 0};
    float InnerCosine = -2;
    float OuterCosine = -3;
};

/// Light that lies on the land, and on what stands there up to the height where it comes from. It is round, or, when it
/// goes somewhere, a beam that opens on its way.
struct LightPool {
    Vector3 From{0};
    Vector3 To{0};
    /// At its end.
    float Radius = 5;
    /// Linear, in its middle.
    Vector3 Radiance{1};
};

struct SunFacts {
    /// Where the light goes.
    Vector3 Direction{0, -1, 0};
    /// Linear, with the intensity in it; black is no sun.
    Vector3 Radiance{0};
    float ShadowStrength = 0;
    /// Turns places of the world into places of the shadow map: x, y and z from 0 to 1.
    Matrix4 ToShadowMap{1};
    /// Side of the mapped square in units and in texels.
    float ShadowWidth = 1;
    int ShadowTexels = 0;
    const Texture* Cookie = nullptr;
    /// Turns places of the world into the cookie's u and v.
    Matrix4 ToCookie{1};
};

struct ViewFacts {
    Vector3 Position{0};
    Matrix4 View{1};
    Matrix4 Projection{1};
};

struct RenderFrame {
    /// What it is drawn into, over nothing; none is the window.
    const Texture* Target = nullptr;
    int Width = 0;
    int Height = 0;
    /// Seconds that run on, for what moves by itself, such as water.
    float Time = 0;
    /// Without a camera only the interface is drawn.
    bool HasView = false;
    ViewFacts View;
    SunFacts Sun;
    std::vector<LampFacts> Lamps;
    std::vector<LightPool> Pools;
    RenderSettings Settings;

    std::vector<MeshInstance> Instances;
    std::vector<PoseRows> Bones;
    std::vector<MeshVertex> LooseVertices;
    std::vector<std::uint32_t> LooseIndices;
    std::vector<DrawBatch> ShadowCasters;
    std::vector<DrawBatch> Opaque;
    std::vector<DrawBatch> Transparent;
    const DrawList* Interface = nullptr;
};

}  // namespace Ordovan::Engine
