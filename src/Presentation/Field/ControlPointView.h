#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"
#include "Presentation/Markers/GroundLines.h"

namespace Ordovan::Presentation {

/// Shows the places that teams capture: what stands there in the colour of its owner, and around it how far units have
/// to come and how far they have got. A contested one blinks. All players know them from the start: the fog of war
/// hides none.
class ControlPointView : public Engine::Component {
public:
    explicit ControlPointView(Engine::Node& node);

    void Present(const Match::ViewProjection& view);

    void LateUpdate() override;

private:
    StandIns models_;
    GroundLines lines_;
    SharedList<Match::ControlPointSnapshot> points_ = EmptyList<Match::ControlPointSnapshot>();
    int viewerTeam_ = 0;
};

}  // namespace Ordovan::Presentation
