#pragma once

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Input/Contracts.h"

namespace Ordovan::Presentation {

/// The commander's view: it circles a point of the ground, flatter the nearer it is. It moves only when it is told to.
///
///     auto& view = node.Add<RtsCamera>();     // adds the camera that it drives, unless the node has one
///     view.SetMapSize(768, 768);
///     view.SetTarget(base);
class RtsCamera final : public Engine::Component, public Input::IRtsCamera {
public:
    explicit RtsCamera(Engine::Node& node);

    /// Keeps the view above the map.
    void SetMapSize(double width, double height);

    const Engine::Vector3& GroundTarget() const { return target_; }
    /// World units from the target to the eye.
    float Zoom() const { return zoom_; }
    void SetZoom(float distance);
    float PitchDegrees() const;
    Engine::Camera& Eye() const { return eye_; }
    /// Puts the eye back where it belongs, whatever has moved it.
    void Place();

    /// Whose ground swells, if any.
    const Engine::RenderSettings* Land = nullptr;

    std::optional<Match::WorldPosition> TryScreenToGround(const Engine::Vector2& screen) const override;
    std::optional<Engine::Vector2> TryWorldToScreen(const Match::WorldPosition& world) const override;
    // Ignored while it is switched off, but for the target.
    void ApplyPan(const Engine::Vector2& direction, float seconds) override;
    void ApplyRotation(float yawDegrees) override;
    void ApplyZoom(float steps) override;
    void SetTarget(const Match::WorldPosition& ground) override;
    void HoldBelow(const Match::WorldPosition& ground, const Engine::Vector2& screen) override;
    void Approach(float times) override;

    void Enabled() override { Place(); }

private:
    float GroundAt(float x, float z) const { return Land ? Land->Swell.HeightAt(x, z) : 0; }
    void MoveTarget(float x, float z);

    Engine::Camera& eye_;
    Engine::Vector2 mapSize_{768};
    Engine::Vector3 target_{384, 0, 384};
    float zoom_;
    float yaw_ = 0;
};

}  // namespace Ordovan::Presentation
