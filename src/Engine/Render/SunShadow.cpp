#include "Engine/Render/SunShadow.h"

#include <array>

namespace Ordovan::Engine {

namespace {

// Shadows fall on what lies between these heights.
constexpr float LowestReceiver = -3;
constexpr float HighestReceiver = 16;
/// How far toward the sun things still cast shadows into the picture.
constexpr float CasterReach = 160;
/// The width grows in steps of this share, so that a slow zoom seldom moves the texels.
constexpr float WidthStep = 1.12f;

struct Segment {
    Vector3 From;
    Vector3 To;
};

/// Whether any of it lies within the heights; then only that part is left.
bool ClipToReceivers(Segment& ray) {
    const Vector3 way = ray.To - ray.From;
    float start = 0;
    float end = 1;
    if (std::abs(way.y) < 1e-6f) {
        return ray.From.y >= LowestReceiver && ray.From.y <= HighestReceiver;
    }
    const float low = (LowestReceiver - ray.From.y) / way.y;
    const float high = (HighestReceiver - ray.From.y) / way.y;
    start = std::max(start, std::min(low, high));
    end = std::min(end, std::max(low, high));
    ray = {ray.From + way * start, ray.From + way * end};
    return start <= end;
}

/// What the camera sees within the heights, as the sun sees it.
Bounds ReceiversInSight(const ViewFacts& view, float distance, const Matrix4& toSun) {
    const Matrix4 toWorld = glm::inverse(view.Projection * view.View);
    std::array<Vector3, 4> near;
    std::array<Vector3, 4> far;
    for (int corner = 0; corner < 4; ++corner) {
        // Round the picture, so that neighbours are neighbours.
        const Vector2 place(corner == 1 || corner == 2 ? 1 : -1, corner < 2 ? -1 : 1);
        const Vector4 point = toWorld * Vector4(place, 1, 1);
        const Vector3 way = glm::normalize(Vector3(point) / point.w - view.Position);
        near[corner] = view.Position;
        far[corner] = view.Position + way * distance;
    }
    Bounds seen;
    const auto add = [&](const Vector3& from, const Vector3& to) {
        Segment edge{from, to};
        if (ClipToReceivers(edge)) {
            seen.Grow(Vector3(toSun * Vector4(edge.From, 1)));
            seen.Grow(Vector3(toSun * Vector4(edge.To, 1)));
        }
    };
    for (int corner = 0; corner < 4; ++corner) {
        add(near[corner], far[corner]);
        add(far[corner], far[(corner + 1) % 4]);
    }
    return seen;
}

}  // namespace

void FitShadowMap(SunFacts& sun, const ViewFacts& view, float distance, int texels) {
    const Vector3 up = std::abs(sun.Direction.y) > 0.99f ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
    const Matrix4 toSun = glm::lookAt(Vector3(0), sun.Direction, up);
    const Bounds seen = ReceiversInSight(view, distance, toSun);
    if (seen.IsEmpty()) {
        sun.ShadowStrength = 0;
        return;
    }
    const float needed = std::max({seen.Size().x, seen.Size().y, 8.0f}) * 1.02f;
    const float width = std::pow(WidthStep, std::ceil(std::log(needed) / std::log(WidthStep)));
    // Moves by whole texels, so that edges don't crawl along with the camera.
    const float texel = width / static_cast<float>(texels);
    const Vector2 center = glm::floor(Vector2(seen.Center()) / texel) * texel;
    const float half = width / 2;
    const Matrix4 projection = glm::ortho(center.x - half, center.x + half, center.y - half, center.y + half,
                                          seen.Min.z - CasterReach, seen.Max.z + 1);
    const Matrix4 toUnit = glm::scale(glm::translate(Matrix4(1), Vector3(0.5f)), Vector3(0.5f));
    sun.ToShadowMap = toUnit * projection * toSun;
    sun.ShadowWidth = width;
    sun.ShadowTexels = texels;
}

}  // namespace Ordovan::Engine
