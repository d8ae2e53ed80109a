#pragma once

#include <unordered_set>

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Effects/Kit/BurnRhythm.h"

namespace Ordovan::Presentation {

class EffectKit;
class EntityView;
class EntityVisual;

/// How units and buildings fare, seen from afar: they smoke below half of their health and burn when they are nearly
/// lost; sparks fly where something is built or repaired.
class DamageEffects : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// Both must outlive it.
    DamageEffects(Engine::Node& node, const EntityView& entities, EffectKit& kit);

    void Present(const Match::ViewProjection& view) { support_ = view.OwnSupport; }

    void Update() override;

private:
    void BurnBuilding(const Match::ViewEntity& now, const EntityVisual& building);
    void BurnUnit(const Match::ViewEntity& now, const EntityVisual& unit);
    void Build(const EntityVisual& building);
    void Steam(const EntityVisual& building);
    void Mend();

    const EntityView& entities_;
    EffectKit& kit_;
    SharedList<Match::SupportSnapshot> support_ = EmptyList<Match::SupportSnapshot>();
    std::unordered_set<Match::EntityKey> unfinished_;
    BurnRhythm rhythm_;
};

}  // namespace Ordovan::Presentation
