#pragma once

// A model made by code: meshes coloured by their vertices, in named parts that may move.
//
//     std::vector<ModelPart> parts;
//     parts.push_back({.Name = "Hull", .Shape = Hull()});
//     parts.push_back({.Name = "Turret", .Parent = "Hull", .Position = {0, 1.3f, 0}, .Shape = Turret()});

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {
class InstancedRenderer;
}

namespace Ordovan::Content {

using Engine::ModelFinish;

struct ModelPart {
    /// The name of its node.
    std::string Name;
    /// The part that carries it, listed before it; none is the model itself.
    std::string Parent{};
    Engine::Vector3 Position{0};
    /// Degrees.
    Engine::Vector3 Angles{0};
    /// May be empty: a place such as a muzzle.
    Engine::MeshData Shape{};
    /// The same with far fewer triangles, for eyes far away; empty where that isn't worth it.
    Engine::MeshData Outline{};
    /// Leaves and grass, without gleam and seen from both sides. The whole model is then.
    bool IsPlant = false;
};

/// All parts are one mesh, so that a battlefield full of equal models is one draw call.
class Model {
public:
    Model(std::string name, std::vector<ModelPart> parts);

    /// Where a part is, and what may move it.
    struct Joint {
        std::string Name;
        /// Index in Joints of what it hangs on; -1 is the model itself.
        int Parent = -1;
        Engine::Vector3 Position{0};
        Engine::Quaternion Rotation{1, 0, 0, 0};
        /// Turns places of the part into places of the model.
        Engine::Matrix4 Pose{1};
        /// The other way round.
        Engine::Matrix4 FromModel{1};
        /// See MeshVertex::Bone. What lies at the model's own place never moves in it.
        std::uint8_t Bone = 0;
    };

    const std::string& Name() const { return name_; }
    const std::vector<Joint>& Joints() const { return joints_; }
    /// With all parts at rest.
    Engine::Mesh& Shape() const { return *shape_; }
    /// For eyes far away; the same parts move it.
    Engine::Mesh& Outline() const { return outline_ ? *outline_ : *shape_; }
    Engine::Material& Cover() const { return cover_; }
    const Engine::Bounds& LocalBounds() const { return shape_->LocalBounds(); }

    /// A node named after the model, with one below it for each part.
    Engine::Node& Place(Engine::Node& parent) const;
    /// Any number of copies that never move, without a node for each. They are there once they have their poses.
    Engine::InstancedRenderer& Strew(Engine::Node& parent) const;

private:
    std::string name_;
    std::vector<Joint> joints_;
    std::unique_ptr<Engine::Mesh> shape_;
    std::unique_ptr<Engine::Mesh> outline_;
    Engine::Material& cover_;
};

/// What everything but plants is made of; see ModelFinish. Shared by everybody: draw with it, don't change it.
Engine::Material& ModelMaterial();

/// Gives all that is painted for its team, on a placed model, the colour of that team.
void PaintTeam(Engine::Node& model, const Engine::Color& color);

}  // namespace Ordovan::Content
