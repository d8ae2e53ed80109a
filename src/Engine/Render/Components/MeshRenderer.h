#pragma once

#include <optional>
#include <vector>

#include "Engine/Render/Components/Drawable.h"
#include "Engine/Render/RenderFrame.h"
#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Engine {

/// Shows a mesh where its node is. Renderers of equal mesh and material are drawn together, whatever their tints.
///
///     auto& hull = node.Add<MeshRenderer>(Mesh::Cube(), steel);
///     hull.SetTint(teamColor);
class MeshRenderer : public Drawable {
public:
    /// A node that moves part of the mesh, such as a turret. While it is switched off, that part isn't there.
    struct Bone {
        Handle<Node> Mover;
        /// From the mesh's own place, where all parts are at rest, into that of the node.
        Matrix4 FromRest{1};
    };

    explicit MeshRenderer(Node& node) : Drawable(node) {}
    MeshRenderer(Node& node, const Handle<Mesh>& shape, const Handle<Material>& material);

    Handle<Mesh> Shape;
    /// One for each sub-mesh; a part whose material is missing is not drawn.
    std::vector<Handle<Material>> Materials;
    /// As the vertices count them: see MeshVertex::Bone.
    std::vector<Bone> Bones;

    /// In place of the material's base colour, for this renderer alone; none takes the material's own again.
    void SetTint(const std::optional<Color>& tint);
    /// What is painted for its team takes this colour.
    void SetPaint(const Color& paint) { paint_ = paint.Packed(); }
    /// The light in its glass.
    void SetGlow(const Color& glow);

    /// From the mesh's own place into the world, for what this bone moves.
    Matrix4 PoseOf(std::size_t bone) const;

    Bounds WorldBounds() const override;
    /// With room for what its bones may do.
    Bounds Reach() const;
    void Enabled() override;
    void Disabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;

    /// As the graphics card takes them: see MeshInstance.
    std::uint64_t PackedTint() const { return tint_; }
    std::uint64_t PackedGlow() const { return glow_; }
    std::uint32_t PackedPaint() const { return paint_; }

private:
    std::uint64_t tint_ = MeshInstance::FromMaterial;
    std::uint64_t glow_ = 0;
    std::uint32_t paint_ = 0xFFFFFFFF;
};

}  // namespace Ordovan::Engine
