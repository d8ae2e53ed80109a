#pragma once

#include <map>

#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// What stands for an obstacle of the map. What can fall is there twice, whole and as a ruin, and one of them is shown.
struct Structure {
    Engine::Handle<Engine::Node> Root;
    Engine::Handle<Engine::Node> Whole{};
    Engine::Handle<Engine::Node> Ruin{};

    /// Whether that changes anything.
    bool ShowRuin(bool isRuin) const;
};

/// By the index of the obstacle.
using Structures = std::map<int, Structure>;

/// The middle of each cluster of ruins and wrecks.
std::vector<Engine::Vector2> LandmarkPlaces(const Match::MapBlueprint& blueprint);

/// The concrete below each base, and the cracks and stains in it, which any thread can prepare.
GradualOf<std::vector<std::uint8_t>> WearConcrete();
std::vector<Engine::Handle<Engine::Node>> BuildAprons(MapSite& site, std::vector<std::uint8_t> wear);

Structures BuildBridges(MapSite& site);

/// Ruins, wrecks and what else armies have left.
Structures BuildLandmarks(MapSite& site);

}  // namespace Ordovan::Presentation
