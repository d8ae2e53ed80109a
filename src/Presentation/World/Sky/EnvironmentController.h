#pragma once

#include "Core/View/ViewProjection.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/Sky/Lightning.h"
#include "Presentation/World/Sky/StormRain.h"

namespace Ordovan::Presentation {

/// The light and the air over the battlefield: they follow the hour of the match and its ion storms. How dark it is,
/// others find in Nightfall.
///
///     auto& environment = node.Add<EnvironmentController>(application.Settings, LookOf(blueprint.Biome()));
///     environment.Present(projection);                           // each new picture once
class EnvironmentController : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 85;

    /// It begins in the afternoon, and the sky is clear.
    EnvironmentController(Engine::Node& node, Engine::RenderSettings& settings, const BiomeLook& look);

    void Present(const Core::ViewProjection& view);

    /// Haze and rain are where the camera looks.
    void LateUpdate() override;
    void Destroyed() override;

private:
    void SetLight(float flash);
    /// `focus` is how far away the camera looks at the ground.
    void SetHaze(float focus);

    Engine::RenderSettings& settings_;
    Engine::Light& sun_;
    Lightning lightning_;
    StormRain rain_;
    const BiomeLook& look_;
    float darkness_ = 0;
    bool isStorming_ = false;
    /// How much of a storm has gathered, from 0 to 1.
    float storm_ = 0;
};

}  // namespace Ordovan::Presentation
