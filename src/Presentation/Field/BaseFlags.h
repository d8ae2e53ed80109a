#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

class FogView;
class MapView;

/// Flags inside the corners of the old walls around each base, from when the player has seen the place until they see
/// something built there. They wave, and show friend and foe.
///
///     auto& flags = node.Add<BaseFlags>(blueprint, map, fog);
///     flags.Present(view);
class BaseFlags : public Engine::Component {
public:
    /// `land` and `fog` must outlive the flags.
    BaseFlags(Engine::Node& node, std::shared_ptr<const Match::MapBlueprint> map, const MapView& land,
              const FogView& fog);

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
    bool HasRoom(const Engine::Vector2& at) const;

    std::shared_ptr<const Match::MapBlueprint> map_;
    const MapView& land_;
    const FogView& fog_;
    StandIns flags_;
};

}  // namespace Ordovan::Presentation
