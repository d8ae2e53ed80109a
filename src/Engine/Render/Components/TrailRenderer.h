#pragma once

#include <deque>

#include "Engine/Render/Components/LooseDrawable.h"
#include "Engine/Render/Resources/Gradient.h"

namespace Ordovan::Engine {

/// How the width of a trail or a line lies in the world.
enum class RibbonFacing : std::uint8_t {
    Camera,
    /// Flat in the node's x and y, seen from both sides.
    Node
};

struct TrailSettings {
    /// Seconds until a point has faded away.
    float Time = 2;
    float Width = 0.5f;
    /// As a share of Width, at the old end.
    float EndWidth = 1;
    /// A new point follows after so many units.
    float MinDistance = 0.3f;
    /// Colours from the node to the old end.
    Gradient Tint{};
    RibbonFacing Facing = RibbonFacing::Camera;
    bool Emitting = true;
    Handle<Material> Surface = Material::Default(MaterialRole::Particle);
};

/// Draws where its node has been: tracks, contrails, tracers.
///
///     node.Add<TrailRenderer>(TrailSettings{.Time = 8, .Width = 0.55f});
class TrailRenderer : public LooseDrawable, public TrailSettings {
public:
    explicit TrailRenderer(Node& node, TrailSettings settings = {});

    Bounds WorldBounds() const override;
    bool Advance(float seconds) override;
    void AppendTriangles(RenderFrame& frame) const override;
    const Material* Paint() const override { return Surface.Get(); }
    void Enabled() override;
    void Disabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;

private:
    struct Point {
        Vector3 Position;
        Vector3 Facing;
        float Age;
    };

    std::deque<Point> points_;
};

}  // namespace Ordovan::Engine
