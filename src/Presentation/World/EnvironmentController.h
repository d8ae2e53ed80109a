#pragma once

#include <string_view>

#include "Engine/Render/Light.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Presentation/World/BiomeLook.h"

namespace Ordovan::Presentation {

/// The light and the air over the battlefield.
///
///     auto& environment = node.Add<EnvironmentController>(application.Settings);
///     environment.SetBiome(blueprint.Biome());
class EnvironmentController : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 85;

    EnvironmentController(Engine::Node& node, Engine::RenderSettings& settings);

    void SetBiome(std::string_view biome);

    /// The haze begins beyond what the camera looks at.
    void LateUpdate() override;

private:
    Engine::RenderSettings& settings_;
    Engine::Light& sun_;
};

}  // namespace Ordovan::Presentation
