/*
 * Turns each visible quad into a grid of two-triangle pieces in the frame's loose geometry.
 * Corners are used as they stand, without the node's matrix. On swelling ground a flat quad
 * follows the land in pieces, while one with HeldAt stays a single piece whose corners are shifted
 * beforehand, so that the later lift by the ground evens out.
 */
#include "Engine/Render/Components/QuadRenderer.h"

#include "Engine/Render/RenderWorld.h"

namespace Ordovan::Engine {

namespace {

/// What lies flat on land that swells follows it in pieces, this many along each side.
int PiecesOf(const Quad& quad, const Vector3& facing, const GroundSwell& land) {
    constexpr float Largest = 4;
    if (land.Reach() <= 0 || std::abs(facing.y) < 0.9f || quad.HeldAt) {
        return 1;
    }
    // 0.7 of the diagonal is about the side of a square: 10 by 10 gives 9.9 and so three pieces a
    // side. The cap of 24 holds a quad to 625 vertices.
    const float size = glm::distance(quad.Corners[0], quad.Corners[2]) * 0.7f;
    return std::clamp(static_cast<int>(std::ceil(size / Largest)), 1, 24);
}

/// Each corner will be lifted by the ground below it.
std::array<Vector3, 4> CornersOn(const GroundSwell& land, const Quad& quad) {
    std::array<Vector3, 4> corners = quad.Corners;
    if (quad.HeldAt && land.Reach() > 0) {
        const float height = land.HeightAt(quad.HeldAt->x, quad.HeldAt->z);
        for (Vector3& corner : corners) {
            // Takes off what the corner's own lift will add: with land at 5 under HeldAt and at 3
            // under the corner, it rises by 2 here and by 3 later, 5 in all like the others.
            corner.y += height - land.HeightAt(corner.x, corner.z);
        }
    }
    return corners;
}

}  // namespace

QuadRenderer::QuadRenderer(Node& node, const Handle<Material>& material) : LooseDrawable(node), Surface(material) {
    Shadows = ShadowCasting::Off;
}

void QuadRenderer::Add(const Quad& quad) {
    quads_.push_back(quad);
    if (quads_.size() == 1 && IsRunning()) {
        List();
    }
}

Bounds QuadRenderer::WorldBounds() const {
    Bounds bounds;
    for (const Quad& quad : quads_) {
        bounds.Grow(quad.Corners[0]);
        bounds.Grow(quad.Corners[2]);
    }
    return bounds;
}

void QuadRenderer::AppendTriangles(RenderFrame& frame) const {
    for (const Quad& quad : quads_) {
        if (quad.Tint.A <= 0) {
            continue;
        }
        const auto [a, b, c, d] = CornersOn(frame.Settings.Swell, quad);
        const Vector3 normal = glm::cross(b - a, d - a);
        const float length = glm::length(normal);
        // Corners that span no area have no normal; straight up stands in and avoids a division by
        // zero.
        const Vector3 facing = length > 0 ? normal / length : Vector3(0, 1, 0);
        const auto& [x, y, width, height] = quad.Part;
        const int pieces = PiecesOf(quad, facing, frame.Settings.Swell);
        const std::uint32_t color = quad.Tint.Packed();
        const auto first = static_cast<std::uint32_t>(frame.LooseVertices.size());
        for (int column = 0; column <= pieces; ++column) {
            const float u = static_cast<float>(column) / static_cast<float>(pieces);
            for (int row = 0; row <= pieces; ++row) {
                const float v = static_cast<float>(row) / static_cast<float>(pieces);
                frame.LooseVertices.push_back({glm::mix(glm::mix(a, b, v), glm::mix(d, c, v), u),
                                               facing,
                                               {x + width * u, y + height * v},
                                               color});
            }
        }
        const auto side = static_cast<std::uint32_t>(pieces + 1);
        for (std::uint32_t piece = 0; piece < static_cast<std::uint32_t>(pieces * pieces); ++piece) {
            // Vertices lie column after column, `side` in each: with three pieces a side, piece 5
            // is column 1, row 2, and starts at first + 6.
            const std::uint32_t at = first + piece / pieces * side + piece % pieces;
            frame.LooseIndices.insert(frame.LooseIndices.end(),
                                      {at, at + 1, at + side + 1, at, at + side + 1, at + side});
        }
    }
}

}  // namespace Ordovan::Engine
