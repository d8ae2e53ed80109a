#pragma once

#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Input {

// What an order to a point of the ground finds there; null for nothing. Two units beside a structure still mean it.

/// A building of the landscape that infantry can enter.
const Match::GarrisonStructureSnapshot* GarrisonAt(const Match::ViewProjection& view,
                                                   const Match::WorldPosition& point);
const Match::BridgeSnapshot* BridgeAt(const Match::ViewProjection& view, const Match::WorldPosition& point);

}  // namespace Ordovan::Input
