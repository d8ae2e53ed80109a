#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Effects/Kit/BurnRhythm.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

class EffectKit;
class MapView;

/// Shows how the landscape's own buildings and bridges fare: who holds a building, what smokes, what has fallen.
///
///     auto& structures = node.Add<StructureView>(map, kit);
///     structures.Present(projection);         // of the match that the map is bound to
class StructureView : public Engine::Component {
public:
    static constexpr int Order = 20;

    /// `map` and `kit` must outlive the view.
    StructureView(Engine::Node& node, const MapView& map, EffectKit& kit);

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
    void ShowBuildings();
    void ShowBridges(bool isFirst);
    void RaiseFlag(const Match::GarrisonStructureSnapshot& building);

    const MapView& map_;
    EffectKit& kit_;
    StandIns flags_;
    SharedList<Match::GarrisonStructureSnapshot> buildings_ = EmptyList<Match::GarrisonStructureSnapshot>();
    SharedList<Match::BridgeSnapshot> bridges_ = EmptyList<Match::BridgeSnapshot>();
    int viewerTeam_ = 0;
    BurnRhythm rhythm_;
};

}  // namespace Ordovan::Presentation
