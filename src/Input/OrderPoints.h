#pragma once

#include "Core/View/ViewProjection.h"

namespace Ordovan::Input {

enum class BridgeState { None, Intact, Destroyed };

// What an order to a point of the ground finds there. Two units beside a structure still mean it.

/// A building of the landscape that infantry can enter.
bool IsGarrisonPoint(const Core::ViewProjection& view, const Core::WorldPosition& point);
BridgeState BridgePointState(const Core::ViewProjection& view, const Core::WorldPosition& point);

}  // namespace Ordovan::Input
