/*
 * Converts between the world, the camera's space and pixels, taking the pose from the node and the
 * lens from the fields. WorldToScreen and ScreenRay undo each other for points in front of the
 * camera. Enabled cameras queue in the scene's RenderWorld: the front one is the main camera, and
 * one that is enabled again goes to the back.
 */
#include "Engine/Render/Components/Camera.h"

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

Camera* Camera::Main(Scene& scene) {
    const auto& cameras = scene.Shared<RenderWorld>().Cameras;
    return cameras.empty() ? nullptr : cameras.front();
}

Matrix4 Camera::View() const {
    // Without the scale that a parent may have.
    return glm::mat4_cast(glm::inverse(GetNode().Rotation())) * glm::translate(Matrix4(1), -GetNode().Position());
}

Matrix4 Camera::Projection() const {
    // The lower limit on the height keeps the aspect ratio finite for a window without height.
    return glm::perspective(glm::radians(FieldOfView), ScreenSize.x / std::max(ScreenSize.y, 1.0f), Near, Far);
}

std::optional<Vector3> Camera::WorldToScreen(const Vector3& point) const {
    const Vector3 way = glm::conjugate(GetNode().Rotation()) * (point - GetNode().Position());
    if (way.z <= 0) {
        return std::nullopt;
    }
    // Pixels to one unit aside there.
    const float scale = ScreenSize.y / (2 * std::tan(glm::radians(FieldOfView) / 2) * way.z);
    // With 50 degrees and 720 pixels of height, a unit at distance 10 spans about 77 pixels.
    return Vector3(Vector2(way) * scale + ScreenSize * 0.5f, way.z);
}

Ray Camera::ScreenRay(const Vector2& pixel) const {
    // From -1 to 1 across the window, so the middle pixel gives the node's forward.
    const Vector2 place = pixel / ScreenSize * 2.0f - 1.0f;
    const float reach = std::tan(glm::radians(FieldOfView) / 2);
    const Vector3 direction(place.x * reach * ScreenSize.x / ScreenSize.y, place.y * reach, 1);
    return {GetNode().Position(), GetNode().Rotation() * glm::normalize(direction)};
}

void Camera::Enabled() {
    GetScene().Shared<RenderWorld>().Cameras.push_back(this);
}

void Camera::Disabled() {
    std::erase(GetScene().Shared<RenderWorld>().Cameras, this);
}

}  // namespace Ordovan::Engine
