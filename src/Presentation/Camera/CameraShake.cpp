#include "Presentation/Camera/CameraShake.h"

#include <array>

#include "Base/PerlinNoise.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr const char* Key = "ov.cameraShake";
constexpr float DecayPerSecond = 1.6f;
/// Nearer than the first it counts in full, farther than the second not at all.
constexpr float FullRadius = 40;
constexpr float FarthestRadius = 140;
constexpr float Frequency = 22;
constexpr float MostDegrees = 1.2f;
/// By quality: small screens need less.
constexpr std::array Strengths{0.4f, 0.7f, 1.0f};

/// From -1 to 1, smoothly.
float Tremble(float time, float channel) {
    return std::clamp(2 * PerlinNoise(time, channel) - 1, -1.0f, 1.0f);
}

}  // namespace

CameraShake::CameraShake(Node& node, RtsCamera& camera, const StoredSettings& stored)
    : Component(node), camera_(camera), stored_(stored) {}

bool CameraShake::IsAllowed(const StoredSettings& stored) {
    return stored.GetInt(Key, 1) != 0;
}

void CameraShake::Allow(StoredSettings& stored, bool isAllowed) {
    stored.SetInt(Key, isAllowed ? 1 : 0);
    stored.Flush();
}

void CameraShake::AddTrauma(float amount, const Vector3& at) {
    const Vector3 way = at - camera_.GroundTarget();
    const float distance = glm::length(Vector2(way.x, way.z));
    const float share = std::clamp((FarthestRadius - distance) / (FarthestRadius - FullRadius), 0.0f, 1.0f);
    if (std::isfinite(amount * share)) {
        trauma_ = std::clamp(trauma_ + amount * share, 0.0f, 1.0f);
    }
}

void CameraShake::LateUpdate() {
    const Clock& time = GetScene().Time();
    trauma_ = std::max(trauma_ - DecayPerSecond * static_cast<float>(time.UnscaledDelta), 0.0f);
    const bool shakes = trauma_ > 0 && IsAllowed(stored_);
    // Somebody else may hold the eye, and places it anew in each frame.
    if (!camera_.IsRunning() || (!shakes && !isApplied_)) {
        return;
    }
    camera_.Place();
    isApplied_ = shakes;
    if (!shakes) {
        return;
    }
    const float strength = Strengths[static_cast<std::size_t>(CurrentTier(GetScene()))] * trauma_ * trauma_;
    const auto now = static_cast<float>(std::fmod(time.UnscaledNow * Frequency, 4096));
    Node& eye = camera_.Eye().GetNode();
    eye.SetPosition(eye.Position() + eye.Right() * (strength * Tremble(now, 0.137f)) +
                    eye.Up() * (strength * Tremble(now, 11.731f)));
    const float turn = MostDegrees * strength;
    eye.SetRotation(eye.Rotation() * Rotation({turn * Tremble(now, 23.917f), 0, turn * Tremble(now, 37.433f)}));
}

}  // namespace Ordovan::Presentation
