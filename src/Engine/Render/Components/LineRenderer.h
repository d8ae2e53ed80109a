#pragma once

#include <vector>

#include "Engine/Render/Components/TrailRenderer.h"

namespace Ordovan::Engine {

struct LineSettings {
    /// In the world, whatever the node's own pose.
    std::vector<Vector3> Points{};
    /// Joins the last point to the first.
    bool Closed = false;
    float StartWidth = 0.2f;
    float EndWidth = 0.2f;
    /// Half a disc at both ends.
    bool RoundEnds = false;
    Color Tint{};
    RibbonFacing Facing = RibbonFacing::Camera;
    Handle<Material> Surface = Material::Default(MaterialRole::Sprite);
};

/// Draws a line through points: beams, orders, outlines on the ground.
///
///     node.Add<LineRenderer>(LineSettings{.Points = {from, to}, .StartWidth = 0.1f});
class LineRenderer : public LooseDrawable, public LineSettings {
public:
    explicit LineRenderer(Node& node, LineSettings settings = {});

    Bounds WorldBounds() const override;
    void AppendTriangles(RenderFrame& frame) const override;
    const Material* Paint() const override { return Surface.Get(); }
    void Enabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;
};

}  // namespace Ordovan::Engine
