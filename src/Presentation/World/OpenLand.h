#pragma once

#include "Presentation/World/Ground/ClearGround.h"
#include "Presentation/World/MapDecor.h"
#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// Gives the land between bases, rocks and villages something to remember in every view: meadows in bloom, fields,
/// bare slabs of rock, places where tanks have burnt, and the beds of streams that have dried up. Units drive over all
/// of it, so nothing stands high.
Gradual FurnishOpenLand(MapSite& site, MapDecor& decor, ClearGround& ground);

}  // namespace Ordovan::Presentation
