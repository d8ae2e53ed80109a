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
    explicit MeshRenderer(Node& node) : Drawable(node) {}
    MeshRenderer(Node& node, const Handle<Mesh>& shape, const Handle<Material>& material);
    ~MeshRenderer() override;

    Handle<Mesh> Shape;
    /// Without one it isn't drawn.
    Handle<Material> Surface;

    /// A node that moves part of the mesh, such as a turret; vertices name it by its number: see MeshVertex::Bone.
    /// While it is switched off, that part isn't there. `fromRest` leads from the mesh's own place, where all parts are
    /// at rest, into that of the node, and outlives the renderer. No other renderer with bones has the same nodes.
    void AddBone(const Handle<Node>& mover, const Matrix4& fromRest);
    std::size_t BoneCount() const { return bones_.size(); }

    /// In place of the material's base colour, for this renderer alone; none takes the material's own again.
    void SetTint(const std::optional<Color>& tint);
    /// What is painted for its team takes this colour.
    void SetPaint(const Color& paint) { instance_.Paint = paint.Packed(); }
    /// The light in its glass.
    void SetGlow(const Color& glow);

    /// From the mesh's own place into the world, for what this bone moves.
    Matrix4 PoseOf(std::size_t bone) const;

    /// Takes over where its nodes are now. Drawing does it too.
    void Settle() {
        if (moved_) {
            TakePose();
        }
    }
    /// Both as they have settled. Its first bone, which only a frame knows, is missing.
    const MeshInstance& Instance() const { return instance_; }
    /// Reckoned once somebody asks: what nobody sees needs none. Whoever has just moved the bones has them at hand.
    const std::vector<PoseRows>& BonePoses() const {
        if (bonesMoved_) {
            TakeBonePoses();
        }
        return bonePoses_;
    }
    /// The box around it as it has settled, with room for what its bones may do.
    Bounds Reach() const;

    Bounds WorldBounds() const override;
    void Enabled() override;
    void Disabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;

private:
    struct Bone {
        Handle<Node> Mover;
        const Matrix4* FromRest;
    };

    void TakePose();
    void TakeBonePoses() const;

    /// Since it has last settled. Without bones it isn't told, and looks each time.
    bool moved_ = true;
    MeshInstance instance_{Matrix4(1)};
    mutable bool bonesMoved_ = false;
    mutable std::vector<PoseRows> bonePoses_;
    std::vector<Bone> bones_;
};

}  // namespace Ordovan::Engine
