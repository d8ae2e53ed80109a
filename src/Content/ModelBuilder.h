#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "Content/Grain.h"
#include "Content/Model.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

/// What a shape is painted with.
struct Paint {
    Engine::Color Tone;
    ModelFinish Finish = ModelFinish::Solid;
    /// Of one piece, such as cloth and earth: it has no plates and no seams.
    bool IsSeamless = false;
    /// What it is made of, for its gleam: see MaterialProfiles. Without a name, as most of such a model.
    std::string_view Material{};
};

/// Puts a model together from painted shapes, one moving part after the other. Shapes are given by their middle, in
/// the part's own place; a cylinder stands along y.
///
///     ModelBuilder tank;
///     tank.Begin("Hull");
///     tank.Box(TeamPaint, {3, 1, 5}, {0, 1, 0});
///     tank.Begin("Turret", "Hull", {0, 1.6f, 0});
///     tank.Cylinder(Steel, {2, 0.6f, 2}, {0, 0.3f, 0});
///     return tank.Take();
class ModelBuilder {
public:
    using Vector2 = Engine::Vector2;
    using Vector3 = Engine::Vector3;

    /// Models of Cloth, soldiers, also get an outline: there are many of them, and they are small.
    explicit ModelBuilder(Grain grain = Grain::Plates) : grain_(grain) {}

    /// What follows belongs to this part. Without a parent it hangs on the model itself.
    void Begin(std::string name, std::string parent = {}, const Vector3& position = Vector3(0),
               const Vector3& angles = Vector3(0));
    /// What follows is given from this place, still in the same part, and enlarged.
    void From(const Vector3& place, const Vector3& angles = Vector3(0), float scale = 1);
    /// A place of its own on this part, such as a muzzle.
    void Mark(std::string name, const Vector3& at);

    /// With edges that catch the light.
    void Box(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles = Vector3(0));
    /// A plain one, for what is small.
    void Bar(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles = Vector3(0));
    /// A thin one that lies on something, a little smaller above: lids, blocks and boxes on a deck.
    void Plate(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles = Vector3(0));
    /// A box whose upper side has another size, and may lie off the middle: hulls, turrets, roofs.
    void Wedge(const Paint& paint, const Vector3& size, const Vector2& top, const Vector3& at, float shift = 0,
               const Vector3& angles = Vector3(0));
    /// `top` is the width of its upper end, as a share.
    void Cylinder(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles = Vector3(0),
                  float top = 1, int sides = 8);
    /// See Turned in Shaping.h.
    void Turned(const Paint& paint, std::initializer_list<Ring> rings, const Vector3& at,
                const Vector3& angles = Vector3(0), int sides = 8);
    void Turned(const Paint& paint, std::span<const Ring> rings, const Engine::Matrix4& pose, int sides);
    void Ball(const Paint& paint, const Vector3& size, const Vector3& at, int sides = 8);
    void Add(const Paint& paint, const Engine::MeshData& shape, const Engine::Matrix4& pose);
    /// What needs no paint, such as crystal.
    void Inlay(const Engine::MeshData& shape, const Engine::Matrix4& pose);

    /// The finished parts, enlarged.
    std::vector<ModelPart> Take(float scale = 1);

private:
    /// `outline` is what of it is seen from afar.
    void Add(const Paint& paint, Engine::MeshData shape, const Engine::Matrix4& pose, bool hasCutEdges,
             Engine::MeshData outline);
    void Append(Engine::MeshData& whole, const Paint& paint, Engine::MeshData shape, const Engine::Matrix4& pose,
                bool hasCutEdges) const;

    std::vector<ModelPart> parts_;
    Grain grain_;
    std::uint32_t shapes_ = 0;
    /// The part that is being built.
    std::size_t current_ = 0;
    Engine::Matrix4 place_{1};
};

}  // namespace Ordovan::Content
