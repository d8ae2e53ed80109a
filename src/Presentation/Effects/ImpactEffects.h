#pragma once

#include <memory>
#include <vector>

#include "Core/View/ViewProjection.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Component.h"
#include "Presentation/Effects/Puffs.h"
#include "Presentation/Effects/WeaponLook.h"

namespace Ordovan::Presentation {

class EntityView;

/// Shows the fighting: muzzle flashes, tracers, rockets and bombs on their way, and what happens where they land.
///
///     auto& effects = node.Add<ImpactEffects>(entityView);
///     effects.Present(projection);            // each new picture once, in the frame in which the units get it
class ImpactEffects : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// `entities` must outlive the effects.
    ImpactEffects(Engine::Node& node, EntityView& entities);

    void Present(const Core::ViewProjection& view);
    void ResetMatchLifecycle();

    /// For all else that burns and smokes, so that it is drawn together.
    Puffs& Smoke() { return puffs_; }

    int FlyingCount() const;
    int PuffCount() const { return puffs_.LiveCount(); }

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
        bool Flies = false;
    };

    void ShowShot(const Core::ProjectedReadoutDto& shot, double matchTime);
    void ShowLoss(const Core::ProjectedReadoutDto& loss);
    void Launch(const WeaponLook& look, const Engine::Vector3& from, const Engine::Vector3& to, double seconds);
    void Fly(Flight& flight, double now);
    void Burst(const Engine::Vector3& at, float size);
    /// A building falls.
    void Collapse(const Engine::Vector3& middle, float radius);
    Flight& FreeFlight();

    EntityView& entities_;
    Puffs puffs_;
    Engine::Material tracer_;
    std::vector<Flight> flights_;
};

}  // namespace Ordovan::Presentation
