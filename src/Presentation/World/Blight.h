#pragma once

#include "Presentation/World/Ground/ClearGround.h"
#include "Presentation/World/MapDecor.h"
#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// Fields of earth that has burst in the heat.
Gradual PaintCracks(MapSite& site);

/// What tells of the people who lived in a wasteland: a dead power line across the map, cars along its roads and beside
/// its rocks. Sulphur stands in puddles.
void StrewBlight(MapSite& site, MapDecor& decor, ClearGround& ground,
                 const std::vector<std::vector<Engine::Vector2>>& roads);

}  // namespace Ordovan::Presentation
