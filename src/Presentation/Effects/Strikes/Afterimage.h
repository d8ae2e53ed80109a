#pragma once

#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

/// What a blast does to the eye of whoever looks at it.
///
///     eye.Dazzle(8);
///     eye.Redden(7);
class Afterimage final : public Engine::Component {
public:
    static constexpr int Order = 20;
    /// For so long nothing can be seen.
    static constexpr float WhiteSeconds = 0.08f;

    /// The settings must outlive it.
    Afterimage(Engine::Node& node, Engine::RenderSettings& settings) : Component(node), settings_(settings) {}

    /// The picture turns white for a moment; then the eye sees the fire before dark land, until it has recovered.
    void Dazzle(float stops);
    /// All light turns to that of a great fire, and back.
    void Redden(float seconds);

    void Update() override;
    void Destroyed() override;

private:
    void Show();

    Engine::RenderSettings& settings_;
    /// Stops, and how long ago.
    float dazzle_ = 0;
    float dazzledFor_ = 0;
    float glow_ = 0;
    float glowPerSecond_ = 1;
};

}  // namespace Ordovan::Presentation
