#pragma once

#include <vector>

#include "Engine/Render/Components/Drawable.h"
#include "Engine/Render/RenderFrame.h"
#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Engine {

/// Shows a mesh thousands of times without a node for each, as grass and trees need it. The poses stay on
/// the graphics card until they are set again.
///
///     auto& trees = node.Add<InstancedRenderer>(tree, leaves);
///     trees.SetPoses(visiblePoses, boxAroundThem);
class InstancedRenderer : public Drawable {
public:
    InstancedRenderer(Node& node, const Handle<Mesh>& shape, const Handle<Material>& material);

    Handle<Mesh> Shape;
    Handle<Material> Surface;

    /// In the world, whatever the node's own pose. Nothing is drawn while the camera doesn't see `bounds`.
    void SetPoses(const std::vector<Matrix4>& poses, const Bounds& bounds);

    Bounds WorldBounds() const override { return bounds_; }
    void Enabled() override;
    void Disabled() override;

    const InstanceSet& Instances() const { return instances_; }

private:
    InstanceSet instances_;
    Bounds bounds_;
};

}  // namespace Ordovan::Engine
