#pragma once

#include <vector>

#include "Presentation/World/Ground/ClearGround.h"
#include "Presentation/World/MapDecor.h"
#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// From the middle of a base to the old walls on each of its sides.
float WallDistanceOf(const Match::BaseSite& base);

/// What armies have built and left on a map: walls around each base, trenches along the roads, stores and litter
/// around ruins. What is solid stands only where no unit can go; elsewhere lie things to drive over. Returns the
/// runways, which need even ground.
GradualOf<std::vector<Lot>> PlaceFieldworks(MapSite& site, MapDecor& decor, ClearGround& ground,
                                            const std::vector<std::vector<Engine::Vector2>>& roads);

}  // namespace Ordovan::Presentation
