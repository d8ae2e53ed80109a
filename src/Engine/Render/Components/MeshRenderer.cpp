/*
 * Holds what one mesh needs to be drawn: an instance with pose, tint and glow, and a pose for each
 * bone that follows another node. Watched nodes are given the address of moved_; TakePose resets
 * it and marks the bone poses as out of date, and TakeBonePoses then works them out. WorldBounds
 * reads the node as it is now, while Reach goes by the pose last taken.
 */
#include "Engine/Render/Components/MeshRenderer.h"

#include <glm/gtc/packing.hpp>

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

namespace {

std::uint64_t Pack(const Color& color) {
    // Half floats keep values above 1, which a glow needs; alpha isn't converted.
    return glm::packHalf4x16(Vector4(ToLinear(color), color.A));
}

/// How far parts may reach beyond their place at rest, as a share of the whole: guns turn aside.
constexpr float BoneReach = 0.35f;

}  // namespace

MeshRenderer::MeshRenderer(Node& node, const Handle<Mesh>& shape, const Handle<Material>& material)
    : Drawable(node), Shape(shape), Surface(material) {}

MeshRenderer::~MeshRenderer() {
    // Movers can outlive this renderer and must not keep the address of its moved_.
    for (const Bone& bone : bones_) {
        if (bone.Mover) {
            bone.Mover->Watch(nullptr);
        }
    }
}

void MeshRenderer::AddBone(const Handle<Node>& mover, const Matrix4& fromRest) {
    // Only the address of the matrix is kept, so it has to outlive this renderer; a temporary
    // won't do.
    bones_.push_back({mover, &fromRest});
    for (Node* node : {mover.Get(), &GetNode()}) {
        if (node) {
            node->Watch(&moved_);
        }
    }
    moved_ = true;
}

void MeshRenderer::TakePose() {
    // Without bones it stays true; with bones it is false until it is set again.
    moved_ = bones_.empty();
    bonesMoved_ = !moved_;
    instance_.Pose = PoseRows(GetNode().WorldMatrix());
}

void MeshRenderer::TakeBonePoses() const {
    bonesMoved_ = false;
    bonePoses_.clear();
    for (std::size_t bone = 1; bone <= bones_.size(); ++bone) {
        bonePoses_.emplace_back(PoseOf(bone));
    }
}

void MeshRenderer::SetTint(const std::optional<Color>& tint) {
    instance_.Tint = tint ? Pack(*tint) : MeshInstance::FromMaterial;
}

void MeshRenderer::SetGlow(const Color& glow) {
    instance_.Glow = Pack(glow);
}

Matrix4 MeshRenderer::PoseOf(std::size_t bone) const {
    if (bone == 0) {
        return GetNode().WorldMatrix();
    }
    const auto& [mover, fromRest] = bones_[bone - 1];
    // A mover that is gone or inactive gives a zero matrix, which collapses its part so that
    // nothing of it shows.
    return mover && mover->IsActive() ? mover->WorldMatrix() * *fromRest : Matrix4(0);
}

Bounds MeshRenderer::WorldBounds() const {
    return Shape ? Shape->LocalBounds().Transformed(GetNode().WorldMatrix()) : Bounds{};
}

Bounds MeshRenderer::Reach() const {
    Bounds reach = Shape->LocalBounds().Transformed(instance_.Pose.ToMatrix());
    if (!bones_.empty()) {
        const Vector3 size = reach.Size();
        // A box of 4 by 2 by 6 grows by 0.35 * 6 = 2.1 on every side, upward too.
        const float more = BoneReach * std::max(size.x, size.z);
        reach = {reach.Min - more, reach.Max + more};
    }
    return reach;
}

void MeshRenderer::Enabled() {
    GetScene().Shared<RenderWorld>().Meshes.Add(*this);
}

void MeshRenderer::Disabled() {
    GetScene().Shared<RenderWorld>().Meshes.Remove(*this);
}

void MeshRenderer::CloneTo(Node& copy, const CloneMap& nodes) const {
    auto& added = copy.Add<MeshRenderer>();
    added.Shape = Shape;
    added.Surface = Surface;
    added.Shadows = Shadows;
    added.ReceivesShadows = ReceivesShadows;
    added.instance_ = instance_;
    for (const Bone& bone : bones_) {
        // The copy's bones follow the nodes that the map gives for the movers, but share the
        // original's rest matrices.
        added.AddBone(nodes.Of(bone.Mover), *bone.FromRest);
    }
}

}  // namespace Ordovan::Engine
