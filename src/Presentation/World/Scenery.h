#pragma once

#include "Base/Gradual.h"
#include "Presentation/World/Ground/ClearGround.h"
#include "Presentation/World/MapDecor.h"
#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// Heaps of rock in the boxes of the blueprint that stand for them.
void BuildRocks(MapSite& site, MapDecor& decor);

/// The stony ground at the foot of the mountains around the map.
Gradual PaintScree(MapSite& site);

/// Where shells have fallen.
void DigCraters(MapSite& site, const ClearGround& ground, int count);

/// Woods, bushes, grass and stones wherever there is room, thicker around rocks and hills than in the open, and a belt
/// of wilderness around the map.
Gradual PlantDecor(MapSite& site, MapDecor& decor, const ClearGround& ground);

}  // namespace Ordovan::Presentation
