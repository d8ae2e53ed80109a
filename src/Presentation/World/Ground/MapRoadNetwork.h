#pragma once

#include <functional>
#include <vector>

#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// A centre line, in world units.
using RoadLine = std::vector<Engine::Vector2>;

/// Each corner becomes a bend.
RoadLine Bent(RoadLine line);

/// Stops after `first` units along the road and then every so many as `visit` answers. That is told where it is, and
/// which way the road leads there.
void Walk(const RoadLine& road, float first,
          const std::function<float(const Engine::Vector2& at, const Engine::Vector2& way)>& visit);

/// Tracks that make a map read like a place: from each base to the middle and to crystal nearby, from each crystal
/// field to its nearest base, and from each of `places` to the nearest of all these. They mean nothing to the match.
std::vector<RoadLine> LayRoads(const MapTerrain& terrain, const std::vector<Engine::Vector2>& places);

}  // namespace Ordovan::Presentation
