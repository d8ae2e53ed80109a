#include "Engine/Render/Components/MeshRenderer.h"

#include <glm/gtc/packing.hpp>

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

namespace {

std::uint64_t Pack(const std::optional<Color>& color) {
    return color ? glm::packHalf4x16(Vector4(ToLinear(*color), color->A)) : MeshInstance::FromMaterial;
}

}  // namespace

MeshRenderer::MeshRenderer(Node& node, const Handle<Mesh>& shape, const Handle<Material>& material)
    : Drawable(node), Shape(shape), Materials{material} {}

void MeshRenderer::SetTint(const std::optional<Color>& tint) {
    tint_ = Pack(tint);
}

void MeshRenderer::SetGlow(const std::optional<Color>& glow) {
    glow_ = Pack(glow);
}

Bounds MeshRenderer::WorldBounds() const {
    return Shape ? Shape->LocalBounds().Transformed(GetNode().WorldMatrix()) : Bounds{};
}

void MeshRenderer::Enabled() {
    GetScene().Shared<RenderWorld>().Meshes.Add(*this);
}

void MeshRenderer::Disabled() {
    GetScene().Shared<RenderWorld>().Meshes.Remove(*this);
}

void MeshRenderer::CloneTo(Node& copy, const CloneMap&) const {
    auto& added = copy.Add<MeshRenderer>();
    added.Shape = Shape;
    added.Materials = Materials;
    added.Shadows = Shadows;
    added.ReceivesShadows = ReceivesShadows;
    added.tint_ = tint_;
    added.glow_ = glow_;
}

}  // namespace Ordovan::Engine
