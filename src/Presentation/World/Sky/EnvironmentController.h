#pragma once

#include "Engine/Render/Components/Light.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/Sky/CloudShadows.h"
#include "Presentation/World/Sky/Daylight.h"
#include "Presentation/World/Sky/IonStormEffects.h"
#include "Presentation/World/Sky/Lightning.h"
#include "Presentation/World/Sky/Precipitation.h"

namespace Ordovan::Presentation {

/// The light and the air over the battlefield: they follow the hour of the match, its ion storms, and weather that
/// suits the biome. How dark it is, others find in Nightfall, and the weather in Weather.
///
///     auto& environment = node.Add<EnvironmentController>(application.Settings, LookOf(blueprint.Biome()));
///     environment.Present(projection);                           // each new picture once
class EnvironmentController : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 85;

    /// It begins in the afternoon.
    EnvironmentController(Engine::Node& node, Engine::RenderSettings& settings, const BiomeLook& look);

    void Present(const Match::ViewProjection& view);
    /// From now on the weather stays like this.
    void Hold(WeatherKind kind, bool hasMist);
    /// From now on it is this hour of the day.
    void HoldHour(double hour) { hour_ = hour; }

    /// Haze and rain are where the camera looks.
    void LateUpdate() override;
    void Destroyed() override;

private:
    void SetLight(float flash);
    /// Without a graphics card, mist is a haze that hides the horizon: wisps over the ground would cost something for
    /// each pixel. Else 0.
    float MistInTheAir() const;
    void SetHaze(const Engine::Node& eye);
    /// At night, a commander's eye finds the armies.
    void Distinguish(const Engine::Node& eye);

    Engine::RenderSettings& settings_;
    const BiomeLook& look_;
    Engine::Light& sun_;
    CloudShadows clouds_;
    Lightning lightning_;
    Precipitation weather_;
    IonStormEffects& ionStorm_;
    Weather forecast_;
    bool isHeld_ = false;
    std::optional<double> hour_;
    SkyState sky_;
    bool isCharged_ = false;
    /// How much falls and how thick the mist is, from 0 to 1.
    float downfall_ = 0;
    float mist_ = 0;
    /// Nobody has seen the sky yet: it is as it should be at once.
    bool isNew_ = true;
};

}  // namespace Ordovan::Presentation
