/*
 * Collects painted shapes into a list of model parts. Begin opens a part and has to come before
 * any shape or mark; From then sets a place that applies to what follows within it. The shape
 * methods build a mesh and a simpler outline and pass both through Add to Append, which gives them
 * grain, finish, gleam and shadow and joins them to the open part. Inlay goes round all that. Take
 * scales the result, hands it over and leaves the list empty.
 */
#include "Content/ModelBuilder.h"

#include <algorithm>
#include <span>
#include <utility>

#include "Content/MaterialProfiles.h"
#include "Content/Shaping.h"
#include "Content/ThinFaces.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// What is thinner has no edges that anybody could see.
constexpr float SmallestBevel = 0.5f;

/// Soldiers' fingers and eyes are smaller.
constexpr float SmallestFromAfar = 0.25f;
constexpr int SidesFromAfar = 5;

// The size goes into the vertices and not into the pose, so that this can share a pose with a box
// made in its true size.
MeshData Slab(const Vector3& size) {
    MeshData slab;
    return slab.Append(MeshData::Cube(), Pose({0, 0, 0}, Rotation({}), size));
}

/// The foot of each shape lies in the shadow of what it stands on, unless it is lower than `flat`.
void Shade(std::span<MeshVertex> shape, float flat) {
    constexpr float Foot = 0.74f;
    float low = INFINITY;
    float high = -INFINITY;
    for (const MeshVertex& vertex : shape) {
        low = std::min(low, vertex.Position.y);
        high = std::max(high, vertex.Position.y);
    }
    // The lower limit keeps the division below from failing for a shape without height.
    const float height = std::max(high - low, 0.01f);
    if (height < flat) {
        return;
    }
    for (MeshVertex& vertex : shape) {
        const float share = (vertex.Position.y - low) / height;
        // Light climbs from 0.74 at the foot to full at about 0.71 of the height; halfway up it is
        // 0.92.
        const float light = glm::mix(Foot, 1.0f, std::min(1.4f * share, 1.0f));
        const auto channel = [&](int shift) {
            return static_cast<std::uint32_t>(light * static_cast<float>(vertex.Color >> shift & 255)) << shift;
        };
        // The top byte isn't a colour channel to be darkened and is carried over unchanged.
        vertex.Color = channel(0) | channel(8) | channel(16) | (vertex.Color & 0xFF000000);
    }
}

// The finish decides first, then an exact style word, and only then keywords, whose list depends
// on the grain. "metal" is a weapon on cloth, a roof on panels and plain hull elsewhere.
MaterialRole RoleOf(const Paint& paint, Grain model) {
    if (paint.Finish == ModelFinish::Glass) {
        return MaterialRole::Glass;
    }
    if (const auto role = MaterialProfiles::TryRoleForMapStyle(paint.Material)) {
        return *role;
    }
    if (paint.IsSeamless || model == Grain::Cloth) {
        return MaterialProfiles::ClassifyInfantryMaterial(paint.Material);
    }
    return model == Grain::Panels ? MaterialProfiles::ClassifyBuildingMaterial(paint.Material)
                                  : MaterialProfiles::ClassifyVehicleMaterial(paint.Material);
}

/// What shines by itself gleams by itself, too.
bool TakesProfile(ModelFinish finish) {
    return finish != ModelFinish::Glow && finish != ModelFinish::Crystal;
}

}  // namespace

void ModelBuilder::Begin(std::string name, std::string parent, const Vector3& position, const Vector3& angles) {
    current_ = parts_.size();
    // Alike parts must look alike in every model.
    shapes_ = 0;
    // The place set by From ends with its part.
    place_ = Matrix4(1);
    parts_.push_back({.Name = std::move(name), .Parent = std::move(parent), .Position = position, .Angles = angles});
}

void ModelBuilder::From(const Vector3& place, const Vector3& angles, float scale) {
    // Replaces the earlier place instead of adding to it.
    place_ = Pose(place, Rotation(angles), Vector3(scale));
}

void ModelBuilder::Mark(std::string name, const Vector3& at) {
    const std::string carrier = parts_[current_].Name;
    // The mark becomes a part without a shape, hanging on the open one. As current_ stays as it
    // is, later shapes still go to the carrier.
    parts_.push_back({.Name = std::move(name), .Parent = carrier, .Position = Vector3(place_ * Vector4(at, 1))});
}

void ModelBuilder::Box(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles) {
    const float bevel = std::min({size.x, size.y, size.z}) * 0.16f;
    // The bevel is 0.16 of the shortest side, 0.16 for a box of 2 x 1 x 1, and stops growing at
    // 0.25. The outline has plain edges.
    Add(paint, Content::Box(size, std::min(bevel, 0.25f)), Pose(at, Rotation(angles)), true, Slab(size));
}

void ModelBuilder::Bar(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles) {
    Add(paint, MeshData::Cube(), Pose(at, Rotation(angles), size));
}

void ModelBuilder::Plate(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles) {
    // Only the upper corners move in, which slopes the sides: a plate of 2 x 0.1 x 1 has a rim of
    // 0.06 and a top of 1.94 x 0.94. At 0.6 of the shortest side, the rim can't use up the top.
    const float rim = 0.6f * std::min({size.x, size.y, size.z});
    MeshData plate = MeshData::Cube();
    for (MeshVertex& vertex : plate.Vertices) {
        const Vector3 cut = vertex.Position.y > 0 ? Vector3(rim, 0, rim) : Vector3(0);
        vertex.Position *= size - cut;
    }
    Add(paint, plate, Pose(at, Rotation(angles)));
}

void ModelBuilder::Wedge(const Paint& paint, const Vector3& size, const Vector2& top, const Vector3& at, float shift,
                         const Vector3& angles) {
    const float smallest = std::min({size.x, size.y, size.z});
    // Thin wedges, and those running to an edge or a point, start from a bare cube, since a bevel
    // would be squeezed together at the top. The cube still needs its size, while the box already
    // has it; hence the scale below.
    const bool isPlain = smallest < SmallestBevel || std::min(top.x, top.y) < smallest / 2;
    MeshData wedge = isPlain ? MeshData::Cube() : Content::Box(size, std::min(0.12f * smallest, 0.2f));
    const Vector3 scale = isPlain ? size : Vector3(1);
    for (MeshVertex& vertex : wedge.Vertices) {
        vertex.Position *= scale;
        const float share = vertex.Position.y / size.y + 0.5f;
        vertex.Position.x *= glm::mix(1.0f, top.x / size.x, share);
        // The share is 0 at the foot and 1 at the top, so the foot stays put. With a depth of 4, a
        // top of 2 and a shift of -0.5, the upper corners go from -2 and 2 to -1.5 and 0.5.
        vertex.Position.z = vertex.Position.z * glm::mix(1.0f, top.y / size.z, share) + shift * share;
    }
    MeshData outline = wedge;
    Add(paint, std::move(wedge), Pose(at, Rotation(angles)), !isPlain, std::move(outline));
}

void ModelBuilder::Cylinder(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles,
                            float top, int sides) {
    // The height is halved because the cylinder is two units high, unlike the cube.
    Add(paint, MeshData::Cylinder(sides, top), Pose(at, Rotation(angles), size * Vector3(1, 0.5f, 1)), false,
        MeshData::Cylinder(std::min(sides, SidesFromAfar), top));
}

void ModelBuilder::Turned(const Paint& paint, std::initializer_list<Ring> rings, const Vector3& at,
                          const Vector3& angles, int sides) {
    Turned(paint, rings, Pose(at, Rotation(angles)), sides);
}

void ModelBuilder::Turned(const Paint& paint, std::span<const Ring> rings, const Matrix4& pose, int sides) {
    // From afar, its ends and the place that stands out most between them are enough.
    std::vector<Ring> outline{rings.front(), rings.back()};
    if (rings.size() > 2) {
        const Ring& foot = rings.front();
        const Ring& top = rings.back();
        // Measures how far a ring stands out from the straight line between the ends: 1.2 wide,
        // halfway between 1 and 0.5, it stands out by 0.45. The ends must differ in height.
        const auto bulge = [&](const Ring& ring) {
            const float share = (ring.Up - foot.Up) / (top.Up - foot.Up);
            return ring.Width - glm::mix(foot.Width, top.Width, share);
        };
        // Goes between the two ends, so that the rings stay in order from foot to top.
        outline.insert(outline.begin() + 1, *std::ranges::max_element(rings.subspan(1, rings.size() - 2), {}, bulge));
    }
    Add(paint, Content::Turned(rings, sides), pose, false, Content::Turned(outline, SidesFromAfar));
}

void ModelBuilder::Ball(const Paint& paint, const Vector3& size, const Vector3& at, int sides) {
    Add(paint, MeshData::Sphere(sides, sides * 3 / 4), Pose(at, Rotation({}), size), false,
        MeshData::Sphere(SidesFromAfar, 3));
}

void ModelBuilder::Add(const Paint& paint, const MeshData& shape, const Matrix4& pose) {
    Add(paint, shape, pose, false, shape);
}

void ModelBuilder::Inlay(const MeshData& shape, const Matrix4& pose) {
    MeshData cut = shape;
    cut.Facet();
    // Keeps its own colours and finish, isn't counted in shapes_, and adds nothing to the outline.
    parts_[current_].Shape.Append(cut, place_ * pose);
}

void ModelBuilder::Add(const Paint& paint, MeshData shape, const Matrix4& pose, bool hasCutEdges, MeshData outline) {
    // Counted once per shape, so that the shape and its outline give Engrain the same number.
    ++shapes_;
    // Other grains leave the outline empty, and Model then shows the full shape from afar.
    if (grain_ == Grain::Cloth) {
        Bounds box;
        for (const MeshVertex& vertex : outline.Vertices) {
            box.Grow(Vector3(pose * Vector4(vertex.Position, 1)));
        }
        const Vector3 size = box.Size();
        // Measured with the shape's own pose only, before the scales of From and Take.
        if (std::max({size.x, size.y, size.z}) > SmallestFromAfar) {
            Append(parts_[current_].Outline, paint, std::move(outline), pose, false);
        }
    }
    Append(parts_[current_].Shape, paint, std::move(shape), pose, hasCutEdges);
}

void ModelBuilder::Append(MeshData& whole, const Paint& paint, MeshData shape, const Matrix4& pose,
                          bool hasCutEdges) const {
    const std::size_t first = whole.Vertices.size();
    // The lengths of the columns are the scale in the pose. The shape isn't stretched yet, so
    // Engrain has to be told.
    const Vector3 size(glm::length(pose[0]), glm::length(pose[1]), glm::length(pose[2]));
    Engrain(shape, size, paint.IsSeamless ? Grain::Cloth : grain_, shapes_, hasCutEdges);
    for (MeshVertex& vertex : shape.Vertices) {
        vertex.Finish = paint.Finish;
    }
    if (TakesProfile(paint.Finish)) {
        // Has to happen before the shape is joined to the whole, because it overwrites every
        // vertex it is given.
        MaterialProfiles::Apply(shape, RoleOf(paint, grain_));
    }
    whole.Append(shape, place_ * pose, paint.Tone);
    // Taken only after the append, which may move the vertices to other memory.
    const std::span added = std::span(whole.Vertices).subspan(first);
    const bool isHouse = grain_ == Grain::Panels;
    if (paint.Finish == ModelFinish::Solid || paint.Finish == ModelFinish::Team) {
        Shade(added, isHouse ? 0.5f : 0);
    }
    if (isHouse && !hasCutEdges) {
        LightThinFaces(added);
    }
}

std::vector<ModelPart> ModelBuilder::Take(float scale) {
    for (ModelPart& part : parts_) {
        // Places and vertices shrink or grow alike, so the parts still fit together; angles need
        // no change.
        part.Position *= scale;
        for (MeshData* shape : {&part.Shape, &part.Outline}) {
            for (MeshVertex& vertex : shape->Vertices) {
                vertex.Position *= scale;
            }
        }
    }
    return std::exchange(parts_, {});
}

}  // namespace Ordovan::Content
