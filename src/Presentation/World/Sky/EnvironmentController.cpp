#include "Presentation/World/Sky/EnvironmentController.h"

#include "Core/Battlefield/Hazards/DayNightCycle.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Camera/Focus.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Below a look that a tier of quality forces.
constexpr int BiomeLookPriority = 10;
/// Degrees; it stands still.
constexpr Vector3 SunAngles(45, -35, 0);
/// A storm gathers and goes in this time.
constexpr float StormSeconds = 3;
/// Lightning in terms of the sun.
constexpr float FlashIntensity = 1.1f;
constexpr Color FlashTint{0.82f, 0.88f, 1};

/// The open sky above a haze.
Color Deepen(const Color& haze) {
    return {0.42f * haze.R, 0.66f * haze.G, 0.95f * haze.B};
}

}  // namespace

EnvironmentController::EnvironmentController(Node& node, RenderSettings& settings, const BiomeLook& look)
    : Component(node),
      settings_(settings),
      sun_(node.AddChild("SunLight").Add<Light>(LightKind::Sun)),
      lightning_(node),
      rain_(node),
      look_(look) {
    sun_.GetNode().SetLocalRotation(Rotation(SunAngles));
    settings_.Fog.Enabled = true;
    settings_.Looks[BiomeLookPriority] = look.Picture;
    SetLight(0);
}

void EnvironmentController::Present(const Core::ViewProjection& view) {
    using namespace Core;
    darkness_ = static_cast<float>(DayNightCycle::DarknessAtHour(DayNightCycle::ClockHour(view.ServerTime)));
    isStorming_ = view.Storm && view.Storm->Active;
    for (const ProjectedReadout& event : *view.Readouts) {
        if (event.Kind == CombatReadoutKind::Hit && event.Weapon == "Lightning" && event.Position) {
            lightning_.Strike({event.Position->X, event.Position->Y, event.Position->Z});
        }
    }
}

void EnvironmentController::LateUpdate() {
    const auto seconds = static_cast<float>(GetScene().Time().Delta);
    const float step = seconds / StormSeconds;
    storm_ = std::clamp(storm_ + (isStorming_ ? step : -step), 0.0f, 1.0f);
    SetLight(lightning_.Advance(seconds, isStorming_));
    if (const Camera* camera = Camera::Main(GetScene())) {
        const Node& eye = camera->GetNode();
        const float focus = FocusDistance(eye);
        SetHaze(focus);
        rain_.Fall(eye.Position() + eye.Forward() * focus, storm_, seconds);
    }
}

void EnvironmentController::Destroyed() {
    settings_.Looks.erase(BiomeLookPriority);
    settings_.Fog.Enabled = false;
    GetScene().Shared<Nightfall>().Darkness = 0;
}

void EnvironmentController::SetLight(float flash) {
    GetScene().Shared<Nightfall>().Darkness = darkness_;
    const Daylight light = DaylightOf(look_, darkness_, storm_);
    sun_.Tint = Mix(light.Tint, FlashTint, flash);
    sun_.Intensity = light.Intensity + FlashIntensity * flash;
    settings_.Ambient = light.Ambient;
    settings_.Fog.Tint = light.Haze;
    settings_.Background = Deepen(light.Haze);
}

void EnvironmentController::SetHaze(float focus) {
    // It begins beyond what the camera looks at; a storm comes closer.
    settings_.Fog.Start = std::clamp((1.25f - 0.45f * storm_) * focus, 110.0f - 50 * storm_, 640.0f);
    settings_.Fog.End = settings_.Fog.Start + std::max(5 * focus, 260.0f);
}

}  // namespace Ordovan::Presentation
