/*
 * Fades a storm's look in and out, following the flag that SetActive sets. LateUpdate moves the
 * strength toward 1 or 0, keeps one entry in the borrowed render settings while any strength is
 * left, and starts, stops and places the particles. Destroyed takes that entry out, as it would
 * otherwise stay in the settings.
 */
#include "Presentation/World/Sky/IonStormEffects.h"

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr double FadeSeconds = 1.5;
/// Above a biome's look, below what dazzles.
constexpr int HazePriority = 12;
/// As bright as white: it makes the picture greener, not darker.
constexpr Color HazeTint{0.46f, 1.3f, 0.81f};
constexpr float ThinnestHaze = 0.2f;
constexpr float ThickestHaze = 0.34f;

/// Motes fly in a box so far before the eye.
constexpr float Ahead = 14;
constexpr float Motes = 42;
constexpr float FewMotes = 16;

const ParticleSettings MoteSettings{
    .MaxCount = 180,
    .Shape = EmitterShape::Box,
    .ShapeSize = {30, 18, 8},
    .Lifetime = {2.5f, 4.5f},
    .Speed = {0, 0.2f},
    .Size = {0.05f, 0.16f},
    .Tint = {{0.3f, 1, 0.55f, 0.9f}, {0.35f, 0.95f, 1, 0.9f}},
    .Velocity = {{1.2f, -0.6f, -0.3f}, {3.2f, 0.6f, 0.3f}},
    .VelocityInWorld = false,
    .OverLife = {{{0, {1, 1, 1, 0}}, {0.2f, {}}, {0.7f, {1, 1, 1, 0.8f}}, {1, {1, 1, 1, 0}}}}};

}  // namespace

IonStormEffects::IonStormEffects(Node& node, RenderSettings& settings)
    : Component(node), settings_(settings), motes_(node.AddChild("Motes").Add<ParticleEmitter>(MoteSettings)) {}

void IonStormEffects::LateUpdate() {
    const Clock& time = GetScene().Time();
    // A full fade takes FadeSeconds: a frame of 0.03 unscaled seconds moves the strength by 0.02.
    const auto step = static_cast<float>(time.UnscaledDelta / FadeSeconds);
    // The strength of the frame before tells when it has just reached 0, so that the entry is
    // erased once.
    const float before = std::exchange(strength_, std::clamp(strength_ + (isActive_ ? step : -step), 0.0f, 1.0f));
    if (strength_ > 0) {
        // Swings between 0 and 1 about every 3.7 seconds.
        const float breath = 0.5f + 0.5f * static_cast<float>(std::sin(1.7 * time.UnscaledNow));
        const float haze = strength_ * glm::mix(ThinnestHaze, ThickestHaze, breath);
        settings_.Looks[HazePriority] = {.Filter = Mix({1, 1, 1}, HazeTint, haze)};
    } else if (before > 0) {
        settings_.Looks.erase(HazePriority);
    }
    if (isActive_ && !motes_.IsEmitting()) {
        // Chosen only at the start, so a change of quality in mid-storm waits for the next one.
        motes_.Rate = CurrentTier(GetScene()) == RenderQuality::Low ? FewMotes : Motes;
        motes_.Play();
    } else if (!isActive_ && motes_.IsEmitting()) {
        motes_.Stop();
    }
    if (const Camera* camera = motes_.IsPlaying() ? Camera::Main(GetScene()) : nullptr) {
        const Node& eye = camera->GetNode();
        motes_.GetNode().SetPosition(eye.Position() + eye.Forward() * Ahead);
        // The motes' velocity is local to their node: turned with the eye, they keep drifting
        // across the picture.
        motes_.GetNode().SetRotation(eye.Rotation());
    }
}

void IonStormEffects::Destroyed() {
    settings_.Looks.erase(HazePriority);
}

}  // namespace Ordovan::Presentation
