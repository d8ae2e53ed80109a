/*
 * Joins the parts of a model into one mesh at rest and remembers as joints where each part hangs.
 * A vertex carries the number of the bone that moves it, and Place later makes a node for every
 * joint and hands those with a bone to the renderer. Both walk the parts in the same order, on
 * which the bone numbers and the lookup of parents depend. The two materials are shared by all
 * models.
 */
#include "Content/Model.h"

#include <algorithm>
#include <span>

#include "Base/Errors.h"
#include "Content/Grain.h"
#include "Content/MaterialProfiles.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

// Sees only the joints made so far, which is why a parent must be listed before its children. Of
// two parts with the same name, the first is found.
int IndexOf(const std::vector<Model::Joint>& joints, const std::string& name) {
    const auto found = std::ranges::find(joints, name, &Model::Joint::Name);
    if (found == joints.end()) {
        throw ArgumentError("A part of a model hangs on one that is not listed before it: " + name, "parts");
    }
    return static_cast<int>(found - joints.begin());
}

Material& PlantMaterial() {
    // Made at the first call and never deleted, so that the references which models keep stay
    // valid until the program ends.
    static Material& material = *[] {
        Surface surface(Engine::MaterialRole::Lit);
        surface.Smoothness = 0.1f;
        surface.Highlights = false;
        surface.TwoSided = true;
        return new Material("Plant", surface);
    }();
    return material;
}

}  // namespace

Model::Model(std::string name, std::vector<ModelPart> parts)
    : name_(std::move(name)),
      cover_(std::ranges::any_of(parts, &ModelPart::IsPlant) ? PlantMaterial() : ModelMaterial()) {
    MeshData whole;
    MeshData outline;
    std::uint8_t bones = 0;
    for (const ModelPart& part : parts) {
        Joint joint{.Name = part.Name,
                    .Parent = part.Parent.empty() ? -1 : IndexOf(joints_, part.Parent),
                    .Position = part.Position,
                    .Rotation = Rotation(part.Angles)};
        const Matrix4 parent = joint.Parent < 0 ? Matrix4(1) : joints_[joint.Parent].Pose;
        joint.Pose = parent * Pose(joint.Position, joint.Rotation);
        joint.FromModel = glm::inverse(joint.Pose);
        // A hull at the origin keeps bone 0, a turret on it gets 1, and a muzzle without a shape
        // none. A child gets a bone even without an offset, since its parent may move. The count
        // is a byte, so 255 is the highest number.
        if (!part.Shape.Indices.empty() && (joint.Parent >= 0 || joint.Pose != Matrix4(1))) {
            joint.Bone = ++bones;
        }
        const auto append = [&](MeshData& mesh, const MeshData& shape) {
            // Taken before appending, so that only the new vertices get this part's bone.
            const std::size_t first = mesh.Vertices.size();
            mesh.Append(shape, joint.Pose);
            for (MeshVertex& vertex : std::span(mesh.Vertices).subspan(first)) {
                vertex.Bone = joint.Bone;
            }
        };
        append(whole, part.Shape);
        append(outline, part.Outline);
        joints_.push_back(std::move(joint));
    }
    shape_ = std::make_unique<Mesh>(name_, std::move(whole));
    if (!outline.Indices.empty()) {
        outline_ = std::make_unique<Mesh>(name_ + " from afar", std::move(outline));
    }
}

Node& Model::Place(Node& parent) const {
    Node& root = parent.AddChild(name_);
    auto& shape = root.AddChild("Shape").Add<MeshRenderer>(*shape_, Cover());
    std::vector<Node*> nodes;
    for (const Joint& joint : joints_) {
        Node& node = (joint.Parent < 0 ? root : *nodes[joint.Parent]).AddChild(joint.Name);
        node.SetLocalPose(joint.Position, joint.Rotation);
        if (joint.Bone > 0) {
            // Bones are added in the order in which the constructor numbered them, starting from
            // 1.
            shape.AddBone(node, joint.FromModel);
        }
        nodes.push_back(&node);
    }
    return root;
}

InstancedRenderer& Model::Strew(Node& parent) const {
    return parent.AddChild(name_).Add<InstancedRenderer>(*shape_, cover_);
}

void PaintTeam(Node& model, const Color& color) {
    for (MeshRenderer* part : model.FindAll<MeshRenderer>()) {
        part->SetPaint(color);
    }
}

Material& ModelMaterial() {
    static Material& material = *[] {
        Surface surface(Engine::MaterialRole::Lit);
        // What has no paint of its own is of stone.
        MaterialProfiles::Apply(surface, MaterialRole::BuildingConcrete);
        surface.DetailMap = GrainPicture();
        return new Material("Model", surface);
    }();
    return material;
}

}  // namespace Ordovan::Content
