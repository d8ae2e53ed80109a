#pragma once

#include "Engine/Render/Resources/Mesh.h"
#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// How far it reaches beyond the shaped ground.
inline constexpr float WildLandReach = 1700;

/// Hills and mountains around the shaped ground, until they are lost in the haze. They join its edge point by point,
/// and grow coarser outward.
std::vector<Engine::MeshData> WildLand(const MapTerrain& terrain);

}  // namespace Ordovan::Presentation
