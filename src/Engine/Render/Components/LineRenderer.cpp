/*
 * Builds a line's triangles from its points for each frame. The points become cross-sections, with
 * extra ones where the line follows the ground or bends sharply; open lines may get a rounded cap
 * at both ends, and AppendRibbon turns the sections into vertices and indices. List, called on
 * enabling, enters the line among the scene's loose drawables.
 */
#include "Engine/Render/Components/LineRenderer.h"

#include <numbers>

#include "Engine/Render/RenderWorld.h"

namespace Ordovan::Engine {

namespace {

/// Half a disc before the first point; it is made of ever narrower cross-sections.
void AppendCap(std::vector<RibbonPoint>& ribbon, const RibbonPoint& end, const Vector3& outward, bool opening) {
    constexpr int Steps = 4;
    for (int step = 0; step < Steps; ++step) {
        // An opening cap widens toward the line, a closing one narrows away from it. The full
        // width is left out, since the line's own end section has it: for width 1 the cap's widths
        // are 0, 0.38, 0.71 and 0.92.
        const float share = static_cast<float>(opening ? step : Steps - 1 - step) / Steps;
        const float angle = share * std::numbers::pi_v<float> / 2;
        RibbonPoint section = end;
        section.Position += outward * (std::cos(angle) * end.Width * 0.5f);
        section.Width *= std::sin(angle);
        ribbon.push_back(section);
    }
}

/// Whether a line bends so much that one slanted cross-section would pinch it.
bool IsSharp(const Vector3& before, const Vector3& corner, const Vector3& after) {
    const Vector3 in = corner - before;
    const Vector3 out = after - corner;
    // True for turns of more than about 45 degrees. Where two points coincide both sides are 0, so
    // it is false.
    return glm::dot(in, out) < 0.7f * glm::length(in) * glm::length(out);
}

/// The same way in short steps.
std::vector<Vector3> InSteps(const std::vector<Vector3>& points) {
    constexpr float Longest = 8;
    std::vector<Vector3> steps{points.front()};
    for (std::size_t i = 1; i < points.size(); ++i) {
        // A leg of 20 units gets 3 steps of about 6.7. At least one step keeps a point that
        // coincides with the one before.
        const int count = std::max(1, static_cast<int>(std::ceil(glm::distance(points[i - 1], points[i]) / Longest)));
        for (int step = 1; step <= count; ++step) {
            steps.push_back(glm::mix(points[i - 1], points[i], static_cast<float>(step) / static_cast<float>(count)));
        }
    }
    return steps;
}

}  // namespace

LineRenderer::LineRenderer(Node& node, LineSettings settings) : LooseDrawable(node), LineSettings(std::move(settings)) {
    Shadows = ShadowCasting::Off;
}

Bounds LineRenderer::WorldBounds() const {
    Bounds bounds;
    for (const Vector3& point : Points) {
        bounds.Grow(point);
    }
    // Widened along all axes, since the ribbon may face any way. Without points the box stays
    // empty, as infinity doesn't change.
    const float half = std::max(StartWidth, EndWidth) * 0.5f;
    bounds.Min -= half;
    bounds.Max += half;
    return bounds;
}

void LineRenderer::AppendTriangles(RenderFrame& frame) const {
    if (Points.size() < 2) {
        return;
    }
    // A line that lies on the ground follows it up and down.
    const bool follows = Facing == RibbonFacing::Node && frame.Settings.Swell.Reach() > 0;
    const std::vector<Vector3> points = follows ? InSteps(Points) : Points;
    std::vector<RibbonPoint> sections;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(points.size() - 1);
        // The width goes by the number of the point and not by the length of the way.
        sections.push_back({points[i], glm::mix(StartWidth, EndWidth, share), Tint,
                            Facing == RibbonFacing::Camera ? frame.View.Position - points[i] : GetNode().Forward()});
        // AppendRibbon takes a section's direction from its neighbours. Of two sections at one
        // place, the first sees only the leg that arrives and the second only the leg that
        // departs.
        if (!Closed && i > 0 && i + 1 < points.size() && IsSharp(points[i - 1], points[i], points[i + 1])) {
            // One for each leg.
            sections.push_back(sections.back());
        }
    }
    if (Closed || !RoundEnds) {
        AppendRibbon(frame, sections, Closed);
        return;
    }
    // Coinciding points give no direction; zero instead of a division by zero keeps the cap's
    // positions finite.
    const auto outward = [](const Vector3& from, const Vector3& to) {
        const float length = glm::distance(from, to);
        return length > 0 ? (to - from) / length : Vector3(0);
    };
    std::vector<RibbonPoint> ribbon;
    AppendCap(ribbon, sections.front(), outward(Points[1], Points[0]), true);
    ribbon.insert(ribbon.end(), sections.begin(), sections.end());
    AppendCap(ribbon, sections.back(), outward(Points[Points.size() - 2], Points.back()), false);
    AppendRibbon(frame, ribbon);
}

void LineRenderer::Enabled() {
    List();
}

void LineRenderer::CloneTo(Node& copy, const CloneMap&) const {
    // Only the LineSettings part is taken over; the shadow settings start anew from the
    // constructor.
    copy.Add<LineRenderer>(*this);
}

}  // namespace Ordovan::Engine
