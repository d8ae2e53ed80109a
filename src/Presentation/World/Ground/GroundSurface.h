#pragma once

#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// The part of the land that the painted picture covers.
Engine::Rectangle PaintedArea(const MapTerrain& terrain);

/// The ground with its painted picture, in pieces of which a camera sees only a few, and the land around it. The last
/// stage of a map: whatever marks the ground has done so.
void BuildGround(MapSite& site);

/// Rivers and lakes, one sheet for all; the banks are painted.
void PaintBanks(MapSite& site);
void BuildWater(MapSite& site);

}  // namespace Ordovan::Presentation
