#include "Presentation/Camera/RtsCamera.h"

#include <algorithm>
#include <cmath>

#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr float MinZoom = 20;
constexpr float DefaultZoom = 120;
constexpr float MaxZoom = 220;
constexpr float NearPitch = 40;
constexpr float DefaultPitch = 55;
constexpr float FarPitch = 62;
/// World units a second at the default zoom.
constexpr float PanSpeed = 80;
/// World units nearer with each notch of the wheel.
constexpr float ZoomStep = 6;

bool IsFinite(const Vector2& value) {
    return std::isfinite(value.x) && std::isfinite(value.y);
}

}  // namespace

RtsCamera::RtsCamera(Engine::Node& node)
    : Component(node),
      eye_(node.Find<Engine::Camera>() ? *node.Find<Engine::Camera>() : node.Add<Engine::Camera>()),
      zoom_(DefaultZoom) {
    Place();
}

void RtsCamera::SetMapSize(double width, double height) {
    mapSize_ = {width, height};
    MoveTarget(target_.x, target_.z);
}

float RtsCamera::PitchDegrees() const {
    return zoom_ <= DefaultZoom ? glm::mix(NearPitch, DefaultPitch, (zoom_ - MinZoom) / (DefaultZoom - MinZoom))
                                : glm::mix(DefaultPitch, FarPitch, (zoom_ - DefaultZoom) / (MaxZoom - DefaultZoom));
}

void RtsCamera::Place() {
    const Engine::Quaternion view = Engine::Rotation({PitchDegrees(), yaw_, 0});
    GetNode().SetPosition(target_ - view * Vector3(0, 0, zoom_));
    GetNode().SetRotation(view);
}

void RtsCamera::MoveTarget(float x, float z) {
    target_ = {std::clamp(x, 0.0f, mapSize_.x), 0, std::clamp(z, 0.0f, mapSize_.y)};
    if (IsRunning()) {
        Place();
    }
}

void RtsCamera::SetTarget(const Match::WorldPosition& ground) {
    if (ground.IsFinite()) {
        MoveTarget(static_cast<float>(ground.X), static_cast<float>(ground.Z));
    }
}

void RtsCamera::ApplyPan(const Vector2& direction, float seconds) {
    if (!IsRunning() || !IsFinite(direction) || !std::isfinite(seconds)) {
        return;
    }
    const Vector3 step = Engine::Rotation({0, yaw_, 0}) * Vector3(direction.x, 0, direction.y) *
                         (PanSpeed * zoom_ / DefaultZoom * seconds);
    MoveTarget(target_.x + step.x, target_.z + step.z);
}

void RtsCamera::ApplyRotation(float yawDegrees) {
    if (IsRunning() && std::isfinite(yawDegrees)) {
        yaw_ = std::remainder(yaw_ + yawDegrees, 360.0f);
        Place();
    }
}

void RtsCamera::ApplyZoom(float steps) {
    if (IsRunning() && std::isfinite(steps)) {
        SetZoom(zoom_ - ZoomStep * steps);
    }
}

void RtsCamera::HoldBelow(const Match::WorldPosition& ground, const Vector2& screen) {
    const auto below = TryScreenToGround(screen);
    if (below && ground.IsFinite()) {
        MoveTarget(target_.x + static_cast<float>(ground.X - below->X),
                   target_.z + static_cast<float>(ground.Z - below->Z));
    }
}

void RtsCamera::Approach(float times) {
    if (IsRunning() && times > 0) {
        SetZoom(zoom_ / times);
    }
}

void RtsCamera::SetZoom(float distance) {
    zoom_ = std::clamp(distance, MinZoom, MaxZoom);
    Place();
}

std::optional<Match::WorldPosition> RtsCamera::TryScreenToGround(const Vector2& screen) const {
    const Engine::Ray ray = eye_.ScreenRay(screen);
    if (!IsRunning() || std::fabs(ray.Direction.y) < 1e-5f) {
        return std::nullopt;
    }
    // Each step comes down on the ground where the last one met it.
    constexpr int Steps = 6;
    Vector3 point = ray.Origin;
    float distance = 0;
    for (int step = 0; step < Steps; ++step) {
        const float ground = step == 0 ? 0 : GroundAt(point.x, point.z);
        distance = (ground - ray.Origin.y) / ray.Direction.y;
        point = ray.Origin + ray.Direction * distance;
    }
    const Match::WorldPosition ground{point.x, 0, point.z};
    return distance >= 0 && ground.IsFinite() ? std::optional(ground) : std::nullopt;
}

std::optional<Vector2> RtsCamera::TryWorldToScreen(const Match::WorldPosition& world) const {
    if (!world.IsFinite()) {
        return std::nullopt;
    }
    const auto screen = eye_.WorldToScreen(
        {world.X, world.Y + GroundAt(static_cast<float>(world.X), static_cast<float>(world.Z)), world.Z});
    return screen ? std::optional(Vector2(*screen)) : std::nullopt;
}

}  // namespace Ordovan::Presentation
