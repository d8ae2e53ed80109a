#pragma once

#include <vector>

#include "Engine/Render/DrawList.h"
#include "Engine/Render/GraphicsBackend.h"
#include "Engine/Render/MeshBatches.h"
#include "Engine/Render/RenderSettings.h"

namespace Ordovan::Engine {

class Frustum;
class LooseDrawable;
class MeshRenderer;
class Scene;
struct RenderWorld;

/// Draws what the main camera sees: leaves out what is outside the picture, joins equal meshes and materials into one
/// call, sorts, and hands one frame to the backend.
///
///     OpenGlBackend graphics;
///     Renderer renderer(graphics);
///     renderer.Draw(scene, settings, window.Width(), window.Height(), &interfaceTriangles);
class Renderer {
public:
    explicit Renderer(IGraphicsBackend& backend) : backend_(backend) {}

    void Draw(Scene& scene, const RenderSettings& settings, int width, int height, const DrawList* interface = nullptr);
    /// Takes a picture of a scene, over nothing. It is on the graphics card only: Pixels() stay as they are. The
    /// texture must not be Srgb, and the settings are simplified to what a small picture needs.
    void DrawInto(Texture& picture, Scene& scene, RenderSettings settings);

private:
    /// Something that blends with what is behind it, and so has its place in the order.
    struct Layer {
        int Queue;
        float Distance;
        /// One of them: a part of a mesh, many fixed copies, or what makes its own triangles.
        DrawBatch Call;
        const MeshRenderer* Single = nullptr;
        const LooseDrawable* Loose = nullptr;
    };

    void Draw(Scene& scene, int width, int height);
    void TakeSun(const RenderWorld& world);
    void TakeLamps(const RenderWorld& world, const Frustum& sight);
    void TakePools(const RenderWorld& world, const Frustum& sight);
    /// Those without a beam: a pixel takes no longer for many pools than for one.
    void TurnLampsToPools();
    void TakeMeshes(const RenderWorld& world, const Frustum& sight, const Frustum& shadowSight);
    void TakeInstanced(const RenderWorld& world, const Frustum& sight, const Frustum& shadowSight);
    void TakeLoose(const RenderWorld& world, const Frustum& sight);
    void SortLayers();
    /// Brings its bones into the frame, too.
    MeshInstance InstanceOf(const MeshRenderer& renderer);
    float DistanceTo(const Vector3& point) const;

    IGraphicsBackend& backend_;
    /// These are kept for their memory.
    RenderFrame frame_;
    MeshBatches meshes_;
    std::vector<Layer> layers_;
};

}  // namespace Ordovan::Engine
