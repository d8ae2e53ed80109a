#pragma once

#include <map>

#include "Core/View/ViewProjection.h"
#include "Engine/Scene/Component.h"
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

    void Present(const Core::ViewProjection& view);

    void Update() override;

private:
    void ShowBuildings();
    void ShowBridges();
    void RaiseFlag(const Core::GarrisonStructureSnapshot& building);

    const MapView& map_;
    EffectKit& kit_;
    StandIns flags_;
    SharedList<Core::GarrisonStructureSnapshot> buildings_ = EmptyList<Core::GarrisonStructureSnapshot>();
    SharedList<Core::BridgeSnapshot> bridges_ = EmptyList<Core::BridgeSnapshot>();
    int viewerTeam_ = 0;
    /// What is shown as fallen, by obstacle.
    std::map<int, bool> fallen_;
    double nextPuff_ = 0;
    std::int64_t round_ = 0;
};

}  // namespace Ordovan::Presentation
