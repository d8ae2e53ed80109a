/*
 * Turns a list of poses into one uploaded set of mesh instances, and enters itself in the scene's
 * RenderWorld while it is enabled.
 */
#include "Engine/Render/Components/InstancedRenderer.h"

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

InstancedRenderer::InstancedRenderer(Node& node, const Handle<Mesh>& shape, const Handle<Material>& material)
    : Drawable(node), Shape(shape), Surface(material) {}

void InstancedRenderer::SetPoses(const std::vector<Matrix4>& poses, const Bounds& bounds) {
    std::vector<MeshInstance> instances;
    instances.reserve(poses.size());
    for (const Matrix4& pose : poses) {
        instances.emplace_back(pose);
    }
    instances_.Upload(std::move(instances));
    // Kept as given and not checked against the poses, so the caller has to include the size of
    // the mesh around each pose.
    bounds_ = bounds;
}

void InstancedRenderer::Enabled() {
    GetScene().Shared<RenderWorld>().Instanced.Add(*this);
}

void InstancedRenderer::Disabled() {
    GetScene().Shared<RenderWorld>().Instanced.Remove(*this);
}

}  // namespace Ordovan::Engine
