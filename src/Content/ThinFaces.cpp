#include "Content/ThinFaces.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// Two or three pixels, as players see a base from above.
constexpr float Thin = 0.4f;

/// One or two triangles of a shape that lie in one plane.
struct Face {
    std::span<MeshVertex> Corners;
    Vector3 Normal;
    /// Across its longest edge.
    float Width;
};

std::vector<Face> FacesOf(std::span<MeshVertex> shape) {
    std::vector<Face> faces;
    for (std::size_t i = 0; i < shape.size(); i += 3) {
        const Vector3& normal = shape[i].Normal;
        const Vector3 a = shape[i + 1].Position - shape[i].Position;
        const Vector3 b = shape[i + 2].Position - shape[i].Position;
        const float longest = std::max({glm::length(a), glm::length(b), glm::distance(a, b)});
        const float width = glm::length(glm::cross(a, b)) / std::max(longest, 1e-6f);
        if (!faces.empty() && faces.back().Corners.size() == 3 && glm::dot(faces.back().Normal, normal) > 0.999f) {
            faces.back().Corners = shape.subspan(i - 3, 6);
            faces.back().Width = std::max(faces.back().Width, width);
        } else {
            faces.push_back({shape.subspan(i, 3), normal, width});
        }
    }
    return faces;
}

/// How long the edge is that two faces have in common.
float SharedEdge(const Face& face, const Face& other) {
    std::optional<Vector3> first;
    float length = 0;
    for (const MeshVertex& corner : face.Corners) {
        const bool isShared = std::ranges::any_of(other.Corners, [&](const MeshVertex& there) {
            return glm::distance(there.Position, corner.Position) < 0.004f;
        });
        if (isShared) {
            length = std::max(length, glm::distance(corner.Position, first.value_or(corner.Position)));
            first = first.value_or(corner.Position);
        }
    }
    return length;
}

/// Nobody above sees them.
bool LooksDown(const Face& face) {
    return face.Normal.y < -0.3f;
}

/// What a thin face is the rim of; of a rod, the side above it. Null where it is neither.
const Face* NeighbourOf(const Face& thin, const std::vector<Face>& faces) {
    // Where none looks up, the one that looks away from the middle of the model is seen.
    const auto prominence = [](const Face& face) {
        return face.Normal.y + 0.01f * glm::dot(face.Normal, face.Corners.front().Position);
    };
    const Face* plate = nullptr;
    const Face* above = nullptr;
    for (const Face& face : faces) {
        if (LooksDown(face) || SharedEdge(thin, face) <= thin.Width) {
            continue;
        }
        if (face.Width > 2.5f * thin.Width) {
            plate = !plate || prominence(face) > prominence(*plate) ? &face : plate;
        } else if (face.Width > 0.4f * thin.Width && face.Normal.y > (above ? above : &thin)->Normal.y + 0.3f) {
            above = &face;
        }
    }
    return plate ? plate : above;
}

}  // namespace

void LightThinFaces(std::span<MeshVertex> shape) {
    const std::vector<Face> faces = FacesOf(shape);
    for (const Face& face : faces) {
        if (face.Width > Thin || LooksDown(face)) {
            continue;
        }
        if (const Face* neighbour = NeighbourOf(face, faces)) {
            for (MeshVertex& corner : face.Corners) {
                corner.Normal = neighbour->Normal;
            }
        }
    }
}

}  // namespace Ordovan::Content
