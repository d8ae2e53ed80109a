#pragma once

#include "UI/Battle/Base/PlacementTool.h"
#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

/// Says what is being placed or aimed, and lets go of it. A finger would hide the place, so it also confirms it here.
/// It stands in place of the selection.
class PlaceButtons {
public:
    PlaceButtons(const BattleDesk& desk, const PlacementTool& placement, const TargetTool& target);

    void Update();

private:
    void Place();
    void TellOfPlace();
    void TellOfTarget();

    const BattleDesk& desk_;
    const PlacementTool& placement_;
    const TargetTool& target_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    /// Above the buttons for fingers; null where the words stand beside them.
    Engine::Image* hint_;
    Phrase& words_;
    PushButton& cancel_;
    PushButton& place_;
};

}  // namespace Ordovan::UI
