#pragma once

#include "UI/Battle/Base/PlacementTool.h"
#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

/// Confirms or drops what a finger places or aims, since the finger would hide it, and drops other tools. It stands in
/// place of the selection.
class PlaceButtons {
public:
    PlaceButtons(const BattleDesk& desk, const PlacementTool& placement, const TargetTool& target);

    void Update();

private:
    void TellOfPlace();

    const BattleDesk& desk_;
    const PlacementTool& placement_;
    const TargetTool& target_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    PushButton& cancel_;
    PushButton& place_;
    Engine::Image& hint_;
    Phrase& words_;
};

}  // namespace Ordovan::UI
