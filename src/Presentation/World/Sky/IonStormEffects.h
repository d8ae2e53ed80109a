#pragma once

#include "Engine/Render/Components/ParticleEmitter.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

/// What an ion storm does to the player's own eyes: a green haze that breathes, and glowing motes that drift past. It
/// goes on while the game is paused.
///
///     ionStorm.SetActive(view.Storm && view.Storm->Active);
class IonStormEffects : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 86;

    IonStormEffects(Engine::Node& node, Engine::RenderSettings& settings);

    void SetActive(bool active) { isActive_ = active; }
    /// How strong it is now, from 0 to 1.
    float Strength() const { return strength_; }

    void LateUpdate() override;
    void Destroyed() override;

private:
    Engine::RenderSettings& settings_;
    Engine::ParticleEmitter& motes_;
    bool isActive_ = false;
    float strength_ = 0;
};

}  // namespace Ordovan::Presentation
