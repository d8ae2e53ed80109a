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

    Handle<Mesh> Shape;
    /// One for each sub-mesh; a part whose material is missing is not drawn.
    std::vector<Handle<Material>> Materials;

    /// In place of the material's base colour, for this renderer alone; none takes the material's own again.
    void SetTint(const std::optional<Color>& tint);
    /// In place of the material's emission.
    void SetGlow(const std::optional<Color>& glow);

    Bounds WorldBounds() const override;
    void Enabled() override;
    void Disabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;

    /// As the graphics card takes them: see MeshInstance.
    std::uint64_t PackedTint() const { return tint_; }
    std::uint64_t PackedGlow() const { return glow_; }

private:
    std::uint64_t tint_ = MeshInstance::FromMaterial;
    std::uint64_t glow_ = MeshInstance::FromMaterial;
};

}  // namespace Ordovan::Engine
