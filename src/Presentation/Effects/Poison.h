#pragma once

#include <vector>

#include "Engine/Math.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Effects/GasCloud.h"

namespace Ordovan::Presentation {

class EffectKit;
class EntityView;

/// Makes dangerous ground look so: vapour above toxic crystal, sparks in the blue kind, and gas over the ground that a
/// poisonous nuke has spoilt. Only what the camera sees from near costs anything.
///
///     auto& poison = node.Add<Poison>(entities, kit, map);
///     poison.Present(picture);
class Poison : public Engine::Component {
public:
    /// `entities`, `kit` and `map` must outlive it.
    Poison(Engine::Node& node, const EntityView& entities, EffectKit& kit, const Match::MapBlueprint& map);

    void Present(const Match::PlayerPicture& picture);

    void Update() override;

private:
    void ShowZones();
    void Breathe();

    const EntityView& entities_;
    EffectKit& kit_;
    float cellSize_;
    std::vector<Match::CellCoordinate> blueCells_;
    SharedList<Match::ResourceCellSnapshot> crystal_ = EmptyList<Match::ResourceCellSnapshot>();
    std::size_t nextCell_ = 0;
    SharedList<Match::ToxicZoneSnapshot> zones_ = EmptyList<Match::ToxicZoneSnapshot>();
    GasCloud& gas_;
    Engine::AssetSet assets_;
    /// The ground of each zone, as far as it reaches.
    Engine::QuadRenderer& spoilt_;
    double nextBreath_ = 0;
};

}  // namespace Ordovan::Presentation
