#pragma once

#include <cstdint>

#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

/// What the player asks for, stored by number.
enum class GraphicsQuality : std::int32_t {
    /// Whatever suits the machine.
    Auto,
    Low,
    Medium,
    High
};
constexpr GraphicsQuality LastOf(GraphicsQuality) {
    return GraphicsQuality::High;
}

/// What is in force. Whoever does more or less work by it asks each time: CurrentTier(GetScene()).
struct GraphicsTier {
    Engine::RenderQuality Effective = Engine::RenderQuality::Medium;
};

inline Engine::RenderQuality CurrentTier(Engine::Scene& scene) {
    return scene.Shared<GraphicsTier>().Effective;
}

}  // namespace Ordovan::Presentation
