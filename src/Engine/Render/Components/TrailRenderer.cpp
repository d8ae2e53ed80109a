/*
 * Lays points behind a moving node and joins them into a ribbon. The deque runs from the newest
 * point at the front to the oldest at the back. Advance ages them, drops the expired and adds at
 * most one; AppendTriangles hands them on in that order, led by the node itself while emitting.
 */
#include "Engine/Render/Components/TrailRenderer.h"

#include "Engine/Render/RenderWorld.h"

namespace Ordovan::Engine {

namespace {

// Nearer to the eye, a trail would be a broad band across the picture.
constexpr float GoneAt = 5;
constexpr float WholeAt = 20;

}  // namespace

TrailRenderer::TrailRenderer(Node& node, TrailSettings settings)
    : LooseDrawable(node), TrailSettings(std::move(settings)) {
    Shadows = ShadowCasting::Off;
}

bool TrailRenderer::Advance(float seconds) {
    for (Point& point : points_) {
        point.Age += seconds;
    }
    // All points age alike, so the oldest is always last and the loop may stop at the first that
    // still lives.
    while (!points_.empty() && points_.back().Age >= Time) {
        points_.pop_back();
    }
    const Vector3 here = GetNode().Position();
    if (Emitting && (points_.empty() || glm::distance(points_.front().Position, here) >= MinDistance)) {
        points_.push_front({here, GetNode().Forward(), 0});
    }
    return true;
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds bounds;
    bounds.Grow(GetNode().Position());
    for (const Point& point : points_) {
        bounds.Grow(point.Position);
    }
    bounds.Min -= Width * 0.5f;
    bounds.Max += Width * 0.5f;
    return bounds;
}

void TrailRenderer::AppendTriangles(RenderFrame& frame) const {
    std::vector<RibbonPoint> ribbon;
    ribbon.reserve(points_.size() + 1);
    const auto append = [&](const Vector3& position, const Vector3& facing, float age) {
        // Time may be shortened between two steps; the bound keeps points that are suddenly too
        // old at the look of the old end.
        const float share = std::min(age / Time, 1.0f);
        const Vector3 toEye = frame.View.Position - position;
        Color tint = Tint.At(share);
        tint.A *= glm::smoothstep(GoneAt, WholeAt, glm::length(toEye));
        ribbon.push_back(
            {position, Width * glm::mix(1.0f, EndWidth, share), tint, Facing == RibbonFacing::Camera ? toEye : facing});
    };
    // The newest point lags behind the node until the next one is due.
    if (Emitting) {
        append(GetNode().Position(), GetNode().Forward(), 0);
    }
    for (const Point& point : points_) {
        append(point.Position, point.Facing, point.Age);
    }
    AppendRibbon(frame, ribbon);
}

void TrailRenderer::Enabled() {
    List();
}

void TrailRenderer::Disabled() {
    // Otherwise a ribbon could stretch from the old place to the new one when it is enabled again.
    points_.clear();
    LooseDrawable::Disabled();
}

void TrailRenderer::CloneTo(Node& copy, const CloneMap&) const {
    copy.Add<TrailRenderer>(*this);
}

}  // namespace Ordovan::Engine
