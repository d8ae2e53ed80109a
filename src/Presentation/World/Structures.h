#pragma once

#include <map>

#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// Nodes by the index of the obstacle that they stand for.
using ObstacleNodes = std::map<int, Engine::Handle<Engine::Node>>;

/// The middle of each cluster of ruins and wrecks.
std::vector<Engine::Vector2> LandmarkPlaces(const Match::MapBlueprint& blueprint);

/// The concrete below each base, and the cracks and stains in it, which any thread can prepare.
GradualOf<std::vector<std::uint8_t>> WearConcrete();
std::vector<Engine::Handle<Engine::Node>> BuildAprons(MapSite& site, std::vector<std::uint8_t> wear);

/// Each with a "Deck", an "Approach" and a hidden "Ruin", which takes the place of the deck when it falls.
ObstacleNodes BuildBridges(MapSite& site);

/// Ruins, wrecks and what else armies have left.
ObstacleNodes BuildLandmarks(MapSite& site);

}  // namespace Ordovan::Presentation
