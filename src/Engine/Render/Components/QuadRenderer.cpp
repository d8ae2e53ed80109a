#include "Engine/Render/Components/QuadRenderer.h"

#include "Engine/Render/RenderWorld.h"

namespace Ordovan::Engine {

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
        const auto& [a, b, c, d] = quad.Corners;
        const Vector3 normal = glm::cross(b - a, d - a);
        const float length = glm::length(normal);
        const Vector3 facing = length > 0 ? normal / length : Vector3(0, 1, 0);
        const auto& [x, y, width, height] = quad.Part;
        const std::uint32_t color = quad.Tint.Packed();
        const auto first = static_cast<std::uint32_t>(frame.LooseVertices.size());
        frame.LooseVertices.push_back({a, facing, {x, y}, color});
        frame.LooseVertices.push_back({b, facing, {x, y + height}, color});
        frame.LooseVertices.push_back({c, facing, {x + width, y + height}, color});
        frame.LooseVertices.push_back({d, facing, {x + width, y}, color});
        frame.LooseIndices.insert(frame.LooseIndices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
}

}  // namespace Ordovan::Engine
