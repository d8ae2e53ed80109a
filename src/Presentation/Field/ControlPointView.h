#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"
#include "Presentation/Markers/GroundLines.h"

namespace Ordovan::Presentation {

class FogView;

/// Shows the places that teams capture: what stands there in the colour of its owner, and around it how far units have
/// to come and how far they have got. A contested one blinks. All players know them from the start: the fog of war
/// hides none, but for an eye that stands in the land itself.
class ControlPointView : public Engine::Component {
public:
    /// `fog` must outlive the view.
    ControlPointView(Engine::Node& node, const FogView& fog);

    void Present(const Match::ViewProjection& view);

    void LateUpdate() override;

private:
    const FogView& fog_;
    StandIns models_;
    GroundLines lines_;
    SharedList<Match::ControlPointSnapshot> points_ = EmptyList<Match::ControlPointSnapshot>();
    int viewerTeam_ = 0;
};

}  // namespace Ordovan::Presentation
