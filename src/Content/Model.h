#pragma once

// A model made by code: meshes coloured by their vertices, in named parts that may move.
//
//     std::vector<ModelPart> parts;
//     parts.push_back({.Name = "Hull", .Finish = ModelFinish::Team, .Shape = Hull()});
//     parts.push_back({.Name = "Turret", .Parent = "Hull", .Position = {0, 1.3f, 0}, .Shape = Turret()});

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Content {

/// What a part is made of. All parts of one finish share one material, so that they are drawn together.
enum class ModelFinish : std::uint8_t {
    /// Paint, wood, steel and stone, as the vertices colour it.
    Solid,
    /// White in the mesh; the renderer's tint gives it the colour of its team.
    Team,
    /// Leaves and grass: without gleam, and seen from both sides.
    Foliage,
    /// Dark by day; the renderer's glow lights it at night.
    Glass,
    /// Shines by itself, day and night.
    Glow,
    Count
};

struct ModelPart {
    /// The name of its node.
    std::string Name;
    /// The part that carries it, listed before it; none is the model itself.
    std::string Parent{};
    Engine::Vector3 Position{0};
    /// Degrees.
    Engine::Vector3 Angles{0};
    ModelFinish Finish = ModelFinish::Solid;
    /// May be empty: a place such as a muzzle.
    Engine::MeshData Shape{};
};

class Model {
public:
    Model(std::string name, std::vector<ModelPart> parts);

    /// A part whose mesh is ready to be shared.
    struct Piece {
        std::string Name;
        /// Index in Pieces of what it hangs on; -1 is the model itself.
        int Parent = -1;
        Engine::Vector3 Position{0};
        Engine::Quaternion Rotation{1, 0, 0, 0};
        /// Turns places of the piece into places of the model.
        Engine::Matrix4 Pose{1};
        ModelFinish Finish = ModelFinish::Solid;
        /// Null for a place. Parts that are alike, such as both tracks or the legs of all soldiers, have one in common
        /// and are drawn together.
        std::shared_ptr<Engine::Mesh> Shape;
    };

    const std::string& Name() const { return name_; }
    const std::vector<Piece>& Pieces() const { return pieces_; }
    const Engine::Bounds& LocalBounds() const { return bounds_; }

    /// A node named after the model, with one below it for each part.
    Engine::Node& Place(Engine::Node& parent) const;

private:
    std::string name_;
    std::vector<Piece> pieces_;
    Engine::Bounds bounds_;
};

/// Gives all that is painted for its team, on a placed model, the colour of that team.
void PaintTeam(Engine::Node& model, const Engine::Color& color);

/// The one material of a finish. Shared by everybody: draw with it, don't change it.
Engine::Material& MaterialOf(ModelFinish finish);

}  // namespace Ordovan::Content
