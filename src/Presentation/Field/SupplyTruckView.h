#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

class EntityView;

/// Supply trucks that are not on the road stand on legs under a lamp: it flashes while they unfold or pack up, and
/// glows slowly while they supply.
class SupplyTruckView : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// `entities` must outlive it.
    SupplyTruckView(Engine::Node& node, const EntityView& entities)
        : Component(node), stands_(node), entities_(entities) {}

    void Present(const Match::ViewProjection& view) { trucks_ = view.SupplyTrucks; }

    void Update() override;

private:
    void Flash(Engine::Node& stand, Match::SupplyDeployState state);

    StandIns stands_;
    const EntityView& entities_;
    SharedList<Match::SupplyTruckSnapshot> trucks_ = EmptyList<Match::SupplyTruckSnapshot>();
};

}  // namespace Ordovan::Presentation
