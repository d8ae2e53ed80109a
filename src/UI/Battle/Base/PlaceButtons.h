#pragma once

#include "UI/Battle/Base/PlacementTool.h"

namespace Ordovan::UI {

/// Confirms or drops what a finger places, since the finger would hide it, and drops other tools. It stands in place of
/// the selection.
class PlaceButtons {
public:
    PlaceButtons(const BattleDesk& desk, const PlacementTool& tool);

    void Update();

private:
    const BattleDesk& desk_;
    const PlacementTool& tool_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    PushButton& cancel_;
    PushButton& place_;
    Engine::Image& hint_;
    Phrase& words_;
};

}  // namespace Ordovan::UI
