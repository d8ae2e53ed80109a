#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Presentation {

/// An arrow that bobs over the place where the player has to go.
///
///     beacon.Show(anchors->Target);
///     beacon.Show({});                // nowhere
class TrainingBeacon final : public Engine::Component {
public:
    explicit TrainingBeacon(Engine::Node& node);

    void Show(const std::optional<Match::WorldPosition>& place);

private:
    Engine::Node& arrow_;
};

}  // namespace Ordovan::Presentation
