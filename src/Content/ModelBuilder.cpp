#include "Content/ModelBuilder.h"

#include <algorithm>
#include <utility>

#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

void ModelBuilder::Begin(std::string name, std::string parent, const Vector3& position, const Vector3& angles) {
    current_ = parts_.size();
    place_ = Matrix4(1);
    parts_.push_back({.Name = std::move(name), .Parent = std::move(parent), .Position = position, .Angles = angles});
}

void ModelBuilder::From(const Vector3& place, const Vector3& angles) {
    place_ = Pose(place, Rotation(angles));
}

void ModelBuilder::Mark(std::string name, const Vector3& at) {
    const std::string carrier = parts_[current_].Name;
    parts_.push_back({.Name = std::move(name), .Parent = carrier, .Position = Vector3(place_ * Vector4(at, 1))});
}

void ModelBuilder::Box(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles) {
    const float bevel = std::min({size.x, size.y, size.z}) * 0.16f;
    Add(paint, Content::Box(size, std::min(bevel, 0.25f)), Pose(at, Rotation(angles)));
}

void ModelBuilder::Bar(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles) {
    Add(paint, MeshData::Cube(), Pose(at, Rotation(angles), size));
}

void ModelBuilder::Wedge(const Paint& paint, const Vector3& size, const Vector2& top, const Vector3& at, float shift,
                         const Vector3& angles) {
    MeshData wedge = MeshData::Cube();
    for (MeshVertex& vertex : wedge.Vertices) {
        const bool isTop = vertex.Position.y > 0;
        vertex.Position *= isTop ? Vector3(top.x, size.y, top.y) : size;
        vertex.Position.z += isTop ? shift : 0;
    }
    Add(paint, wedge, Pose(at, Rotation(angles)));
}

void ModelBuilder::Cylinder(const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles,
                            float top, int sides) {
    Add(paint, MeshData::Cylinder(sides, top), Pose(at, Rotation(angles), size * Vector3(1, 0.5f, 1)));
}

void ModelBuilder::Ball(const Paint& paint, const Vector3& size, const Vector3& at, int sides) {
    Add(paint, MeshData::Sphere(sides, sides * 3 / 4), Pose(at, Rotation({}), size));
}

void ModelBuilder::Add(const Paint& paint, const MeshData& shape, const Matrix4& pose) {
    PartOf(paint.Finish).Shape.Append(shape, place_ * pose, paint.Tone);
}

std::vector<ModelPart> ModelBuilder::Take(float scale) {
    for (ModelPart& part : parts_) {
        part.Position *= scale;
        for (MeshVertex& vertex : part.Shape.Vertices) {
            vertex.Position *= scale;
        }
        part.Shape.Facet();
    }
    return std::exchange(parts_, {});
}

ModelPart& ModelBuilder::PartOf(ModelFinish finish) {
    ModelPart& part = parts_[current_];
    if (part.Shape.Indices.empty()) {
        part.Finish = finish;
    }
    if (part.Finish == finish) {
        return part;
    }
    const std::string carrier = part.Name;
    const auto other = std::find_if(parts_.begin() + static_cast<std::ptrdiff_t>(current_) + 1, parts_.end(),
                                    [&](const ModelPart& p) { return p.Parent == carrier && p.Finish == finish; });
    if (other != parts_.end()) {
        return *other;
    }
    return parts_.emplace_back(ModelPart{.Name = carrier + "Trim", .Parent = carrier, .Finish = finish});
}

}  // namespace Ordovan::Content
