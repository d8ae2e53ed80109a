#include "Presentation/World/Sky/EnvironmentController.h"

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Match/Map/DayNightCycle.h"
#include "Presentation/Camera/Focus.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Below a look that a tier of quality forces.
constexpr int BiomeLookPriority = 10;
/// It shines across the view, so that everything shows a bright and a shaded side.
constexpr float SunYaw = 58;
/// An ion storm gathers and goes in this time, other weather in the longer one.
constexpr float ChargeSeconds = 3;
constexpr float WeatherSeconds = 9;
/// Lightning in terms of the sun.
constexpr float FlashIntensity = 1.1f;
constexpr Color FlashTint{0.82f, 0.88f, 1};
/// Lightning is for the night: by day it would only blind.
constexpr float DarkEnoughForLightning = 0.35f;

constexpr float LightDownfall = 0.45f;
constexpr float ThinMist = 0.13f;
/// As thick as in a storm would be 1.
constexpr float HazeForMist = 0.85f;

/// The open sky above a haze.
Color Deepen(const Color& haze) {
    return {0.42f * haze.R, 0.66f * haze.G, 0.95f * haze.B};
}

Color Overcast(const Color& haze) {
    return {0.74f * haze.R, 0.76f * haze.G, 0.8f * haze.B};
}

std::vector<DropLook> LookOf(Downfall falls) {
    switch (falls) {
        case Downfall::Snow:
            return {{.Way = {3, -6, 1.5f},
                     .Size = {1, 1},
                     .Flies = Flight::Tumbling,
                     .Count = 700,
                     .Picture = GlowPicture()},
                    {.Way = {1, -8, 2.5f},
                     .Size = {1.2f, 1.2f},
                     .Flies = Flight::Tumbling,
                     .Count = 150,
                     .Picture = GlowPicture()},
                    // Snow that the wind drives over the ground.
                    {.Way = {22, 0, 9},
                     .Size = {40, 26},
                     .Tint = Color::Hex(0xF2F7FF, 0.24f),
                     .Flies = Flight::Flat,
                     .Count = 26,
                     .Picture = GlowPicture()}};
        case Downfall::Sand:
            return {{.Way = {46, -2.5f, 13},
                     .Size = {0.2f, 9},
                     .Tint = Color::Hex(0xF4D8A8, 0.55f),
                     .Count = 380,
                     .Picture = GlowPicture()},
                    {.Way = {30, 0, 9},
                     .Size = {48, 48},
                     .Tint = Color::Hex(0xDDB27C, 0.22f),
                     .Flies = Flight::Flat,
                     .Count = 26,
                     .Picture = GlowPicture()}};
        case Downfall::Ash:
            return {{.Way = {-1, -4, 1},
                     .Size = {0.9f, 0.6f},
                     .Tint = Color::Hex(0xB4C0A4, 0.9f),
                     .Flies = Flight::Tumbling,
                     .Count = 280,
                     .Picture = GlowPicture()},
                    {.Way = {2, -6, 0.5f},
                     .Size = {0.7f, 0.7f},
                     .Tint = Color::Hex(0x1C201A),
                     .Flies = Flight::Tumbling,
                     .Count = 280,
                     .Picture = GlowPicture()}};
        case Downfall::Rain:
            break;
    }
    return {{.Way = {6, -46, 3},
             .Size = {0.22f, 5},
             .Tint = Color::Hex(0xDCE8F2, 0.75f),
             .Count = 560,
             .Picture = GlowPicture()},
            {.Way = {7, -58, 4},
             .Size = {0.16f, 7},
             .Tint = Color::Hex(0xC8D8E8, 0.6f),
             .Count = 420,
             .Picture = GlowPicture()}};
}

void Approach(float& value, float goal, float step) {
    value = value < goal ? std::min(value + step, goal) : std::max(value - step, goal);
}

/// 0 with the horizon in view, 1 for a commander, however near the ground.
float LooksDown(const Node& eye) {
    return glm::smoothstep(0.5f, 0.62f, -eye.Forward().y);
}

}  // namespace

EnvironmentController::EnvironmentController(Node& node, RenderSettings& settings, const BiomeLook& look)
    : Component(node),
      settings_(settings),
      look_(look),
      sun_(node.AddChild("SunLight").Add<Light>(LightKind::Sun)),
      clouds_(sun_),
      lightning_(node),
      weather_(node, LookOf(look.Weather.Falls)),
      ionStorm_(node.AddChild("Ion storm").Add<IonStormEffects>(settings)) {
    settings_.Fog.Enabled = true;
    settings_.Looks[BiomeLookPriority] = look.Picture;
    SetLight(0);
}

void EnvironmentController::Present(const Match::ViewProjection& view) {
    using namespace Match;
    sky_.Darkness =
        static_cast<float>(DayNightCycle::DarknessAtHour(hour_.value_or(DayNightCycle::ClockHour(view.ServerTime))));
    isCharged_ = view.Storm && view.Storm->Active;
    ionStorm_.SetActive(isCharged_);
    if (!isHeld_) {
        forecast_ = ForecastOf(look_.Weather, view.Stamp.MatchUid, view.ServerTime);
    }
    for (const ProjectedReadout& event : *view.Readouts) {
        if (event.Kind == CombatReadoutKind::Hit && event.Cause == Match::DamageCause::Lightning && event.Position) {
            lightning_.Strike({event.Position->X, event.Position->Y, event.Position->Z});
        }
    }
}

void EnvironmentController::Hold(WeatherKind kind, bool hasMist) {
    forecast_ = {kind, hasMist};
    isHeld_ = true;
}

void EnvironmentController::LateUpdate() {
    const auto seconds = static_cast<float>(GetScene().Time().Delta);
    auto& weather = GetScene().Shared<Weather>();
    weather.Kind = isCharged_ ? WeatherKind::Storm : forecast_.Kind;
    weather.HasMist = !isCharged_ && forecast_.HasMist;
    const float step = isNew_ ? 1 : seconds / WeatherSeconds;
    isNew_ = false;
    const bool storms = weather.Kind == WeatherKind::Storm;
    Approach(downfall_, storms ? 1 : weather.Kind == WeatherKind::Light ? LightDownfall : 0, step);
    Approach(mist_, weather.HasMist ? 1 : 0, step);
    Approach(sky_.Charge, isCharged_ ? 1 : 0, seconds / ChargeSeconds);
    // An ion storm has a light of its own.
    sky_.Gloom = downfall_ * (1 - sky_.Charge);
    const bool flickers = storms && look_.Weather.HasLightning && sky_.Darkness > DarkEnoughForLightning;
    SetLight(lightning_.Advance(seconds, flickers));
    clouds_.Drift(seconds);
    if (const Camera* camera = Camera::Main(GetScene())) {
        const Node& eye = camera->GetNode();
        SetHaze(eye);
        Distinguish(eye);
        weather_.Fall(eye, downfall_, 1 - 0.62f * sky_.Darkness, seconds);
    }
}

void EnvironmentController::Destroyed() {
    settings_.Looks.erase(BiomeLookPriority);
    settings_.Fog = {};
    GetScene().Shared<Nightfall>().Darkness = 0;
    GetScene().Shared<Weather>() = {};
}

void EnvironmentController::SetLight(float flash) {
    GetScene().Shared<Nightfall>().Darkness = sky_.Darkness;
    const Daylight light = DaylightOf(look_, sky_);
    sun_.GetNode().SetLocalRotation(Rotation({light.Height, SunYaw, 0}));
    sun_.Tint = Mix(light.Tint, FlashTint, flash);
    sun_.Intensity = light.Intensity + FlashIntensity * flash;
    // Behind clouds it comes from all over the sky; lightning doesn't.
    const float veiled = std::max(sky_.Gloom, 0.6f * sky_.Charge) * (1 - flash);
    sun_.ShadowStrength = LightSettings().ShadowStrength * (1 - 0.75f * veiled);
    settings_.Ambient = light.Ambient;
    settings_.Fog.Tint = light.Haze;
    settings_.Background =
        Mix(Deepen(light.Haze), Overcast(light.Haze), std::max({sky_.Gloom, 0.7f * sky_.Charge, MistInTheAir()}));
}

float EnvironmentController::MistInTheAir() const {
    return CurrentTier(GetScene()) == RenderQuality::Low ? HazeForMist * mist_ : 0;
}

void EnvironmentController::SetHaze(const Node& eye) {
    // It begins beyond what the camera looks at. A storm comes closer, and hides the horizon.
    // Whoever has the horizon in view sees as far, however near the ground is that they look at.
    const float focus = glm::mix(OpenView, FocusDistance(eye), LooksDown(eye));
    const float start = std::clamp(1.25f * focus, 110.0f, 640.0f);
    const float near = std::min(focus, 60 + 1.3f * std::max(eye.Position().y, 0.0f));
    const float thickness = std::max({sky_.Charge, 0.9f * sky_.Gloom, MistInTheAir()});
    LinearFog& fog = settings_.Fog;
    fog.Start = glm::mix(start, near, thickness);
    fog.End = glm::mix(start + std::max(5 * focus, 260.0f), 3.7f * near, thickness);
    fog.GroundMist = CurrentTier(GetScene()) == RenderQuality::Low ? 0 : ThinMist * mist_;
}

void EnvironmentController::Distinguish(const Node& eye) {
    // Whoever stands among them sees them as dark as they are.
    constexpr float Least = 0.12f;
    const float above = glm::smoothstep(6.0f, 13.0f, eye.Position().y);
    // Pilots are as high, but look along their wings.
    GetScene().Shared<Nightfall>().Overview = above * LooksDown(eye);
    const Vector3 sun = ToLinear(sun_.Tint) * sun_.Intensity;
    const float dark = std::clamp(1.5f - 0.6f * (sun.r + sun.g + sun.b), 0.0f, 1.0f);
    settings_.Ambient.ForTeams = dark * glm::mix(Least, 1.0f, above);
}

}  // namespace Ordovan::Presentation
