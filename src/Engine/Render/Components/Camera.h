#pragma once

#include <optional>

#include "Engine/Math.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

struct Ray {
    Vector3 Origin{0};
    Vector3 Direction{0, 0, 1};
};

/// Sees the scene along its node's forward. The first one that runs is the main camera, the one that is drawn.
///
///     if (const auto screen = camera.WorldToScreen(unit)) label.MoveTo(*screen);
class Camera : public Component {
public:
    using Component::Component;

    /// Null when the scene has none that runs.
    static Camera* Main(Scene& scene);

    /// Angle from the lower to the upper edge of the picture, in degrees.
    float FieldOfView = 50;
    float Near = 0.3f;
    float Far = 2500;
    /// Pixels of the window; the renderer keeps it up to date.
    Vector2 ScreenSize{1280, 720};

    Matrix4 View() const;
    Matrix4 Projection() const;

    /// Pixels from the lower left corner, and the distance along the view as z; none for what is behind the camera.
    std::optional<Vector3> WorldToScreen(const Vector3& point) const;
    Ray ScreenRay(const Vector2& pixel) const;

    void Enabled() override;
    void Disabled() override;
};

}  // namespace Ordovan::Engine
