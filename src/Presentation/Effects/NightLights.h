#pragma once

#include <vector>

#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

class EntityView;
class EntityVisual;

/// What units carry at night: headlights that run ahead over the ground, tail lights, the lamps of soldiers and
/// aircraft. The viewer's own stand in a soft light, so that they are never lost in the dark. By day it costs nothing.
class NightLights : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 90;

    /// `entities` must outlive it.
    NightLights(Engine::Node& node, const EntityView& entities);

    void LateUpdate() override;

private:
    struct Candidate {
        float Distance;
        Engine::Vector3 At;
        float Range;
    };

    void LightVehicle(const EntityVisual& unit);
    void LightAircraft(const EntityVisual& unit);
    void LightSoldier(const EntityVisual& unit);
    /// Beams that sweep the sky show from afar where somebody commands.
    void LightSky(const EntityVisual& headquarters);
    /// Around a point, toward the camera.
    void AddHalo(const Engine::Vector3& at, float size, const Engine::Color& tint);
    /// On the ground, from one place to another.
    void AddPool(Engine::QuadRenderer& on, const Engine::Vector3& from, const Engine::Vector3& to, float width,
                 const Engine::Color& tint);
    void PlaceLamps();

    const EntityView& entities_;
    Engine::AssetSet assets_;
    Engine::QuadRenderer& glows_;
    Engine::QuadRenderer& beams_;
    std::vector<Candidate> candidates_;
    std::vector<Engine::Light*> lamps_;
    Engine::Vector3 right_{1, 0, 0};
    Engine::Vector3 up_{0, 1, 0};
    /// How much of their light they give.
    float share_ = 0;
};

}  // namespace Ordovan::Presentation
