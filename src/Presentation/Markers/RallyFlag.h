#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Markers/GroundLines.h"
#include "Presentation/Markers/PlayerSelection.h"

namespace Ordovan::Presentation {

/// A flag where the units of the selected building will gather, and the way there.
///
///     flag.Present(picture);      // each new one
class RallyFlag final : public Engine::Component {
public:
    RallyFlag(Engine::Node& node, SelectionSource selection);

    void Present(const Match::PlayerPicture& picture);
    void LateUpdate() override;

private:
    struct Way {
        Engine::Vector3 From;
        Engine::Vector3 To;
    };
    /// None unless a building is selected that has a place to send to.
    std::optional<Way> Find() const;

    SelectionSource selection_;
    SharedList<Match::ProductionQueueSnapshot> queues_ = EmptyList<Match::ProductionQueueSnapshot>();
    std::shared_ptr<const Match::ViewProjection> view_;
    GroundLines lines_;
    Engine::Node& flag_;
};

}  // namespace Ordovan::Presentation
