#pragma once

#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Input {

enum class BridgeState { None, Intact, Destroyed };

// What an order to a point of the ground finds there. Two units beside a structure still mean it.

/// A building of the landscape that infantry can enter.
bool IsGarrisonPoint(const Match::ViewProjection& view, const Match::WorldPosition& point);
BridgeState BridgePointState(const Match::ViewProjection& view, const Match::WorldPosition& point);

}  // namespace Ordovan::Input
