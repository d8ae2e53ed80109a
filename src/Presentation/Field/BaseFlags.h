#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

/// Flags at the corners of each base that stands, as far as the player knows. They wave, and show friend and foe.
///
///     auto& flags = node.Add<BaseFlags>(map);
///     flags.Present(view);
class BaseFlags : public Engine::Component {
public:
    BaseFlags(Engine::Node& node, std::shared_ptr<const Match::MapBlueprint> map);

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
    std::shared_ptr<const Match::MapBlueprint> map_;
    StandIns flags_;
};

}  // namespace Ordovan::Presentation
