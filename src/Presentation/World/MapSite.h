#pragma once

#include "Engine/Scene/Node.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/MapAssets.h"
#include "Presentation/World/MapGroundPainter.h"
#include "Presentation/World/MapTerrain.h"

namespace Ordovan::Presentation {

/// What each stage of building a map works with.
struct MapSite {
    Engine::Node& Root;
    const MapTerrain& Terrain;
    const BiomeLook& Look;
    MapAssets& Assets;
    MapGroundPainter& Painter;

    const Core::MapBlueprint& Blueprint() const { return Terrain.Blueprint(); }
};

}  // namespace Ordovan::Presentation
