#pragma once

#include "Engine/Render/Components/LightPools.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

class EntityView;
class EntityVisual;

/// What units carry at night: headlights that run ahead over the ground, tail lights, the lamps of soldiers. The
/// viewer's own stand in a soft light, so that they are never lost in the dark. Aircraft show theirs by day, too, while
/// they fly.
class NightLights : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 90;

    /// `entities` must outlive it.
    NightLights(Engine::Node& node, const EntityView& entities);

    void LateUpdate() override;

private:
    void LightVehicle(const EntityVisual& unit);
    void LightAircraft(const EntityVisual& unit);
    void LightSoldier(const EntityVisual& unit);
    /// What the viewer's own stand in.
    void LightAround(const EntityVisual& unit);
    /// Beams that sweep the sky show from afar where somebody commands.
    void LightSky(const EntityVisual& headquarters);
    /// How far a beam gets, at most `reach`: it ends at the wall of a building.
    float RoomFor(const Engine::Vector3& from, const Engine::Vector3& way, float reach) const;
    /// Along the ground, ahead of a unit.
    void AddBeam(const EntityVisual& unit, float front, float reach, float width, const Engine::Color& tint,
                 float strength);
    /// Around a point, toward the camera.
    void AddHalo(const Engine::Vector3& at, float size, const Engine::Color& tint);
    /// On the ground, from one place to another.
    void AddPool(const Engine::Vector3& from, const Engine::Vector3& to, float radius, const Engine::Color& tint,
                 float strength);

    const EntityView& entities_;
    Engine::AssetSet assets_;
    Engine::QuadRenderer& glows_;
    Engine::QuadRenderer& beams_;
    Engine::LightPools& pools_;
    Engine::Vector3 eye_{0};
    Engine::Vector3 right_{1, 0, 0};
    Engine::Vector3 up_{0, 1, 0};
    /// The middle and half the size of each building's walls.
    std::vector<std::pair<Engine::Vector2, Engine::Vector2>> walls_;
    /// How much of their light they give.
    float share_ = 0;
};

}  // namespace Ordovan::Presentation
