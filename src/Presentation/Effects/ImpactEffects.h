#pragma once

#include <memory>
#include <vector>

#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Effects/WeaponLook.h"

namespace Ordovan::Presentation {

class Crashes;
class EffectKit;
class EntityView;
class Rubble;

/// Shows the fighting: muzzle flashes, tracers, rockets and bombs on their way, what happens where they land, and how
/// the losers go: vehicles burst, aircraft fall, buildings come down.
///
///     auto& effects = node.Add<ImpactEffects>(entityView, kit);
///     effects.Present(projection);            // each new picture once, in the frame in which the units get it
class ImpactEffects : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// Both must outlive the effects.
    ImpactEffects(Engine::Node& node, EntityView& entities, EffectKit& kit);

    void Present(const Match::ViewProjection& view);

    int FlyingCount() const;

    void Update() override;

private:
    /// A missile on its way. They are used again.
    struct Flight {
        Engine::MeshRenderer* Body = nullptr;
        WeaponLook Look{};
        Engine::Vector3 From{0};
        Engine::Vector3 To{0};
        double Start = 0;
        double End = 0;
        /// Where it left its last puff of smoke.
        Engine::Vector3 Trail{0};
        bool Flies = false;
    };

    void FitBody(Flight& flight);
    void ShowShot(const Match::ProjectedReadout& shot, double matchTime);
    void ShowMuzzle(const Match::ProjectedReadout& shot, const WeaponLook& look, const Engine::Vector3& at,
                    const Engine::Vector3& way);
    /// Harm that comes from no weapon.
    void ShowHazard(const Match::ProjectedReadout& hit);
    void ShowLoss(const Match::ProjectedReadout& loss);
    void ShowLoss(const Match::ViewEntity& victim, const Engine::Vector3& at);
    void Launch(const WeaponLook& look, const Engine::Vector3& from, const Engine::Vector3& to, double seconds);
    void Fly(Flight& flight, double now);
    void Land(const WeaponLook& look, const Engine::Vector3& at);
    Flight& FreeFlight();

    EntityView& entities_;
    EffectKit& kit_;
    Rubble& rubble_;
    Crashes& crashes_;
    Engine::Material hull_;
    std::vector<Flight> flights_;
};

}  // namespace Ordovan::Presentation
